import type { Values } from '../values.ts'
import type { Opening } from './definition.ts'
import type { Dialog } from './dialog.ts'

export interface OpenableForm<R extends object = Values> {
  open: (id?: number | string, opening?: Opening) => Promise<Dialog<R>>
}

const forms = new Map<string, OpenableForm<object>>()
const areas = new Map<string, () => Promise<unknown>>()

const keyOf = (area: string, id: string) => `${area} ${id.replace(/^#/, '')}`

export function registerForm<R extends object>(area: string, id: string, form: OpenableForm<R>): void {
  if (forms.has(keyOf(area, id))) throw new Error(`The dialog ${id} of ${area} is defined twice`)
  forms.set(keyOf(area, id), form as OpenableForm<object>)
}

/** Says where the dialogs of each module area are defined. An area's code is loaded with its first dialog. */
export function findFormsIn(loaders: Record<string, () => Promise<unknown>>): void {
  for (const [area, load] of Object.entries(loaders)) areas.set(area, load)
}

/** Opens a dialog by its area and id, for callers outside its module. */
export async function openForm(
  area: string,
  id: string,
  recordId?: number | string,
  opening?: Opening,
): Promise<Dialog<object>> {
  await areas.get(area)?.()
  const form = forms.get(keyOf(area, id))
  if (!form) throw new Error(`There is no dialog ${id} in ${area}`)
  return form.open(recordId, opening)
}
