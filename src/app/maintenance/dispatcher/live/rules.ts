export interface Stuck {
  /** The request's id and number. */
  id: number | string
  num: number
  /** Whole minutes for which the passengers have been stuck. */
  time: number
  address: string
}

/** The state of the desk as the server pushes it. */
export interface Counters {
  /** Open requests, those of them not passed on, and planned ones. */
  actual: number
  notSend: number
  planner: number
  /** Waiting appeals and staff replies, and for how long they have waited. */
  fromApi: number
  fromApiTime: number
  fromStaff: number
  fromStaffTime: number
  danger: Stuck[]
}

export const noCounters: Counters = {
  actual: 0,
  notSend: 0,
  planner: 0,
  fromApi: 0,
  fromApiTime: 0,
  fromStaff: 0,
  fromStaffTime: 0,
  danger: [],
}

export function stuckTime(minutes: number): string {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return `${hours > 0 ? `${hours} ч. ` : ''}${rest > 0 ? `${rest} мин.` : ''}`
}

export const isSame = (one: Pick<Stuck, 'id'>) => (other: Pick<Stuck, 'id'>) =>
  String(one.id) === String(other.id)

export const newlyStuck = (shown: Stuck[], danger: Stuck[]) =>
  danger.filter((entry) => !shown.some(isSame(entry)))

/** The alarm after a message: rows keep their places, new ones go last, and those no longer listed leave. */
export const alarmRows = (shown: Stuck[], danger: Stuck[]): Stuck[] => [
  ...shown.flatMap((row) => danger.find(isSame(row)) ?? []),
  ...newlyStuck(shown, danger),
]

const maxWait = { appeal: 7, reply: 20 }

export type Sound = 'notification' | 'warning'

/** Waiting appeals and replies sound with every message; the siren is for long waits and newly stuck passengers. */
export function soundsOf(message: Counters, shown: Stuck[]): Sound[] {
  const { fromApi, fromApiTime, fromStaff, fromStaffTime, danger } = message
  const sounds = new Set<Sound>()
  if (fromApi > 0) sounds.add(fromApiTime > maxWait.appeal ? 'warning' : 'notification')
  if (fromStaff > 0) sounds.add(fromStaffTime > maxWait.reply ? 'warning' : 'notification')
  if (newlyStuck(shown, danger).length) sounds.add('warning')
  return [...sounds]
}
