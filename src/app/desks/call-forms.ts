import type { CallerDetails } from '#layout/module-actions.ts'
import { returnTo } from '#lib/dialog/container.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'

/**
 * Opens one form for each call: another click on the call's card returns to it. A call without an id is recognised by
 * its details.
 */
export function formPerCall<D extends AnyDialog>(open: (known: CallerDetails) => Promise<D>) {
  const forms = new Map<unknown, Promise<D>>()
  return async (known: CallerDetails = {}): Promise<D> => {
    const call = known.call ?? JSON.stringify(known)
    const earlier = forms.get(call)
    if (earlier && returnTo((await earlier).element)) return earlier
    const opening = open(known)
    forms.set(call, opening)
    const form = await opening
    form.visit.onEnd(() => forms.delete(call))
    return form
  }
}
