import { blockUI } from '../../dialog/overlay.ts'
import { tell } from '../../dialog/question.ts'
import { pageInit } from '../../marked.ts'
import { post, type Reply, RequestFailure, recordOf } from '../../server/request.ts'
import type { FormContext } from '../fields/part.ts'
import { startParts } from '../fields/section.ts'
import { addOnSending, carry } from '../sending/body.ts'
import { sendBy } from '../sending/submission.ts'
import type { Values } from '../values.ts'
import { followSave } from './after-save.ts'
import type { DialogForm, Opening } from './definition.ts'
import { type AnyDialog, Dialog } from './dialog.ts'
import { anotherBox, drawDialog, drawOnPage } from './look.ts'
import { type OpenableForm, registerForm } from './registry.ts'

/**
 * Defines a dialog, and registers it by area and id. `open` shows it for a new record, or for the one with the given
 * id; its promise resolves once the dialog can be used.
 */
export function dialogForm<R extends object = Values>(form: DialogForm<R>): OpenableForm<R> {
  const openable = {
    open: (id?: number | string, opening?: Opening) => openFor(form, Number(id ?? 0), opening),
  }
  registerForm(form.area, form.id, openable)
  return openable
}

export async function openFor<R extends object>(
  form: DialogForm<R>,
  id: number,
  opening: Opening = {},
): Promise<Dialog<R>> {
  const dialog = new Dialog(form, id, opening)
  bring(dialog)
  if (opening.loads || (!dialog.isNew && (form.load ?? form.path))) await load(dialog)
  else if (dialog.isNew && form.initial) dialog.fill(form.initial(dialog))
  if (opening.presets) dialog.fill(opening.presets)
  if (opening.locked) dialog.lock(opening.locked)
  if (!dialog.visit.alive) return dialog
  firstField(dialog)?.focus()
  const readied = form.ready?.(dialog)
  if (opening.isWork) dialog.markChanged()
  else dialog.markUnchanged()
  await readied
  return dialog
}

const canType = 'input:not([type=hidden]), textarea'

/** The field that gets the focus. By default it is the first one of a new record, but none on a phone. */
const firstField = ({ element, isNew }: AnyDialog) =>
  element.querySelector<HTMLElement>('.focus') ??
  (isNew && matchMedia('(pointer: fine)').matches
    ? element.querySelector<HTMLElement>(`:is(${canType}):not(:disabled, .boxed-select)`)
    : undefined)

/** Shows the dialog before its record has arrived. */
function bring(dialog: AnyDialog): void {
  const { form, element, isNew, opening } = dialog
  const { path = '', fields = [], helper = `${path}/helper` } = form
  const context: FormContext = { id: form.id, isNew, helper, files: `${path}/download`, recordId: dialog.id }
  if (opening.page) drawOnPage(dialog, context)
  else drawDialog(dialog, context)
  dialog.show()
  startParts(fields, dialog, context)
  pageInit(element)
  if (!(element instanceof HTMLFormElement)) return
  if (form.submitted)
    dialog.visit.on(element, 'submit', (event) => {
      event.preventDefault()
      form.submitted?.(dialog)
    })
  else prepareSending(dialog, element)
}

/** The form is sent like forms in markup, by its `action`. */
function prepareSending(dialog: AnyDialog, element: HTMLFormElement): void {
  const { form, isNew } = dialog
  const { path = '' } = form
  const action = isNew ? (form.add ?? `${path}/add`) : (form.edit ?? `${path}/edit`)
  element.setAttribute('action', action)
  sendBy(element, form)
  if (form.carries) carry(element, form.carries())
  if (form.adds) addOnSending(element, async () => form.adds?.(dialog))
  element.addEventListener('saved', ({ detail }) =>
    followSave(dialog, detail, (ticked) => openAnother(dialog, ticked)),
  )
}

/** Presets that were work, such as the details of a call, belong to the saved record only. */
async function openAnother({ form, opening }: AnyDialog, isTicked: boolean): Promise<void> {
  const next = await openFor(form, 0, opening.isWork ? { ...opening, presets: {}, isWork: false } : opening)
  if (isTicked && form.more) next.set(anotherBox(form.more), 1)
}

const fetchRecord = async ({ form, id, visit }: AnyDialog): Promise<object> =>
  recordOf(
    await post<Reply>(form.load ?? `${form.path}/info`, form.params?.(id) ?? { id }, {
      visit,
      method: form.loadMethod,
      refused: form.missing ?? notFoundText,
    }),
  )

/** Loads the record into the dialog. Without its record the dialog closes: saving it would empty the record. */
async function load<R extends object>(dialog: Dialog<R>): Promise<void> {
  const { form, opening, visit, element } = dialog
  const unblock = blockUI(element)
  try {
    const loaded = (await visit.keep(opening.loads?.() ?? fetchRecord(dialog))) as R
    const record = form.reads ? form.reads(loaded) : loaded
    if (!record || !Object.keys(record).length) return notFound(dialog)
    dialog.record = record
    dialog.fill(record)
  } catch (failure) {
    dialog.close()
    if (failure instanceof RequestFailure) form.failed?.(failure)
    throw failure
  } finally {
    unblock()
  }
}

const notFoundText = 'Информация не найдена'

function notFound(dialog: AnyDialog): void {
  dialog.close()
  tell('error', 'Ошибка!', dialog.form.missing ?? notFoundText)
}
