/*
 * Edits the instrument's metrological characteristics, which are stored as JSON text in `spec`.
 * The view draws an empty container, and on entry `start` parses the text, draws the table into it
 * and fills it. Typing raises an edit counter that guards against losing work on leaving, on a
 * reload of the card, and during a save still under way.
 */
import { html, render } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { drawParts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { Form } from '#lib/form/form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import type { Card } from '#lib/record/record-page.ts'
import { covers } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { holds } from '#lib/unsaved.ts'
import { unreadable } from '../common.ts'
import { type Instrument, measuring, saveInstrument } from '../record.ts'
import { readList } from '../stored-texts.ts'

/**
 * Serves both as the id of the drawn container and as the selector that finds it again on entry.
 */
const id = 'SpecTab'

const parts = [
  field.rows('spec', '', {
    add: 'Добавить',
    fields: (cell) => [
      field.text(cell('name'), 'Наименование характеристики', { width: 4 }),
      field.text(cell('range'), 'Диапазон измерений', { width: 4 }),
      field.text(cell('accuracy'), 'Класс точности (разряд), погрешность', { width: 4 }),
    ],
  }),
]

/** The table of metrological characteristics; only its button saves it. */
export const characteristics = (instrument: Instrument, card: Card<Instrument>): Embeddable => ({
  id,
  view: () => html`<div id=${id}></div>`,
  enter: (visit, element) => start(new Form(element.querySelector(`#${id}`)!, visit), instrument, card),
})

function start(form: Form, instrument: Instrument, card: Card<Instrument>): void {
  const { element, visit } = form
  const spec = readList(instrument.spec)
  // Stops before any table or button is drawn: saving an empty table here would replace text that
  // could not be parsed.
  if (!spec) return void render(unreadable(instrument.spec), element)
  let edits = 0

  // Rows with a blank name are dropped, even if the range or accuracy is filled in. If the request
  // fails, the button works again but the counter stays, so the edits still count as unsaved.
  async function save(button: HTMLButtonElement): Promise<void> {
    const rows = field.rowsOf(form, 'spec').filter(({ name }) => String(name).trim())
    const editsSent = edits
    button.disabled = true
    try {
      await saveInstrument(instrument.id, { spec: JSON.stringify(rows) })
    } finally {
      button.disabled = false
    }
    // The user may have left while the request ran; the form is then gone and needs no message.
    if (!visit.alive) return
    // Typing during the request keeps the form as it is. With 3 edits sent and 4 counted at the
    // reply, the table is not refilled and the page stays unsaved; with 3 and 3 it takes the
    // cleaned rows.
    if (edits === editsSent) {
      edits = 0
      form.fill({ spec: rows })
    }
    tell('success', 'Записано!')
  }

  // The button is read right here, since the browser clears `currentTarget` once the event has
  // been dispatched and `save` goes on after that.
  const clicked = (event: Event & { currentTarget: HTMLButtonElement }) => save(event.currentTarget)
  const context = { id, isNew: false }
  render(
    html`<fieldset ?disabled=${!covers(`${measuring}/edit`)}>${drawParts(parts, context)}</fieldset>
      <div class="form-page-buttons">
        <span class="me-auto text-body-secondary" title="Знаки для копирования">± °C М² М³ %</span>
        <button type="button" class="btn btn-primary" gac="${measuring}/edit" @click=${clicked}>
          ${icon('fas fa-save')} Сохранить
        </button>
      </div>`,
    element,
  )
  // The parts need the elements just rendered, and the values go in once the parts have started.
  startParts(parts, form, context)
  pageInit(element)
  form.fill({ spec })
  holds(visit, () => edits > 0)
  // A reloaded record refreshes the table only while nothing is unsaved and its text can be
  // parsed; otherwise the typed rows stay.
  card.reloaded.on(({ record }) => {
    const rows = readList(record.spec)
    if (rows && !edits) form.fill({ spec: rows })
  }, visit)
  visit.on(element, 'input', () => {
    edits++
  })
}
