import { anyOpen } from '#lib/dialog/layer.ts'
import { hasUnsaved } from '#lib/dialog/unsaved.ts'
import { openLinkFunc } from '#lib/routes.ts'

/** Goes to the form's page and opens it there. Where unsaved work would be lost by that, the form opens over it. */
export function openAt(route: string, open: () => unknown): void {
  if (anyOpen() || hasUnsaved()) open()
  else openLinkFunc(route, {}, open)
}
