import { badgeChange } from '#lib/data/badges.ts'
import { changeIndicator } from '#lib/data/informer.ts'

interface CountMessage {
  /** The count. */
  c?: number | string
}

/** How many protocols wait for the user's signature. */
export function ProtForSign({ c }: CountMessage): void {
  const count = Number(c) || 0
  badgeChange('req_protocols', count)
  changeIndicator('for_sign', count)
}

/** How many lifts have no planned date. */
export function NullPlan({ c }: CountMessage): void {
  const count = Number(c) || 0
  badgeChange('req_task', count)
  changeIndicator('nullplan', count)
}
