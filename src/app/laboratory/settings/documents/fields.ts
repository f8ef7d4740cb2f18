/*
 * Describes the fields of a normative document, shared by the dialog that adds one and by the card
 * that edits it. The work types are packed from tick boxes into the single field `srv` and
 * unpacked again on `filled`.
 */
import { html } from 'lit-html'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import { allFamilies, families, workTypes } from './codes.ts'

/** Tick boxes that stand for the digits of one field. */
const workTypeBoxes: Part = {
  // The boxes have no name, so the hidden `srv` alone is sent.
  draw: () => html`<fieldset class="col-12 form-group choices work-types">
    <legend class="form-label">Типы работ</legend>
    <input type="hidden" name="srv" />
    ${workTypes.codes.map(
      (digit) => html`<label class="form-check form-check-inline">
        <input class="form-check-input" type="checkbox" value=${digit} /> ${workTypes.get(digit)!.label}
      </label>`,
    )}
    <div class="form-text">Если ничего не отмечено, документ подходит для всех работ</div>
  </fieldset>`,
  start(form) {
    const boxes = [...form.element.querySelectorAll<HTMLInputElement>('.work-types [type=checkbox]')]
    // Joins the ticked digits in the order of the boxes: the first and third give '02', none gives
    // an empty text.
    const digits = () => boxes.map(({ checked, value }) => (checked ? value : '')).join('')
    for (const box of boxes) form.visit.on(box, 'change', () => form.pick('srv', digits()))
    // Each digit is one character, so `includes` is enough and separators do no harm: '3,1' ticks
    // 1 and 3.
    form.visit.on(form.element, 'filled', () => {
      for (const box of boxes) box.checked = form.text('srv').includes(box.value)
    })
  },
}

export const documentFields = [
  field.text('name', 'Наименование', { required: 'checked' }),
  field.text('title', 'Название документа'),
  field.date('dsing', 'Дата введения', { width: 6 }),
  field.select('gost', 'ГОСТ', families, { width: 6, value: allFamilies }),
  workTypeBoxes,
  field.text('comment', 'Комментарий'),
]
