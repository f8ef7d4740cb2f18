import { anyOpen } from '../../lib/dialog/layer.ts'
import { hasUnsaved } from '../../lib/dialog/unsaved.ts'
import { openLinkFunc } from '../../lib/routes.ts'

/** Opens a caller's form on its own page, or over work in progress, which leaving the page would cost. */
export function openAt(route: string, open: () => unknown): void {
  if (anyOpen() || hasUnsaved()) open()
  else openLinkFunc(route, {}, open)
}
