/*
 * Asks for a list of corrective measures in a dialog whose inputs are made on the fly. The view is
 * an empty list; opening fills it with the known measures and some blank inputs, and a button adds
 * more. Submitting sends nothing to the server: the values go to the `done` callback of that
 * opening.
 */
import { html, render } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'
import { type ComplaintDesk, formsArea } from '../complaint.ts'

const id = 'FormComplaintWorked'
const minInputs = 5

/** Returns the function that asks for the corrective measures in a dialog above the answer. */
export function measuresDialog(desk: ComplaintDesk) {
  const form = dialogForm({
    area: formsArea(desk),
    id,
    title: 'Корректирующие мероприятия:',
    container: 'MDWindow',
    view: () => html`<ol class="complaint-measures"></ol>`,
    buttons: (dialog) =>
      html`<button type="button" class="btn btn-secondary me-auto" @click=${() => dialog.focus(correctAdd(dialog))}>${icon('fas fa-plus')} Добавить</button>`,
    cancel: 'Отмена',
    submit: 'Готово',
    submitted(dialog) {
      dialog.close()
      dialog.opening.onSaved?.(dialog.values)
    },
  })

  /** Adds the next input and returns its name. */
  function correctAdd(dialog: Form): string {
    // The number comes from the items already drawn, so names run `cor_1`, `cor_2` and so on
    // without a counter.
    const list = dialog.element.querySelector('.complaint-measures')!
    const number = list.children.length + 1
    const name = `cor_${number}`
    const input = field.typeAhead(name, '', { path: desk.place.helper, dt: 'correction' })
    const context = { id, isNew: true }
    // The item is attached to the list while drawing, since `start` and `dialog.field` need the
    // input to be in the dialog.
    render(input.draw(context), list.appendChild(document.createElement('li')))
    input.start?.(dialog, context)
    dialog.field(name)!.ariaLabel = `Мероприятие ${number}`
    return name
  }

  return async (known: string[], done: (measures: string[]) => void): Promise<void> => {
    const dialog = await form.open(0, { onSaved: (typed) => done(Object.values(typed).map(String)) })
    // There is at least one blank input after the known ones: 2 measures give max(5, 3) = 5 inputs
    // with the focus on `cor_3`, and 7 give max(5, 8) = 8 with the focus on `cor_8`.
    for (let place = 0; place < Math.max(minInputs, known.length + 1); place++)
      dialog.set(correctAdd(dialog), known[place] ?? '')
    dialog.focus(`cor_${known.length + 1}`)
  }
}
