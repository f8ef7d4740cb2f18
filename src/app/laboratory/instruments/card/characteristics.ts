import { html, render } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { tell } from '#lib/dialog/question.ts'
import { agreesToReplace } from '#lib/form/dialog/replacing.ts'
import { drawParts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { Form } from '#lib/form/form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import type { Card } from '#lib/record/record-page.ts'
import { quietly } from '#lib/server/request.ts'
import { covers } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { unreadable } from '../common.ts'
import { type Instrument, measuring, saveInstrument, storedInstrument } from '../record.ts'
import { readList } from '../stored-texts.ts'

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

const isSame = (one: Instrument['spec'], other: Instrument['spec']) =>
  JSON.stringify(readList(one)) === JSON.stringify(readList(other))

function start(form: Form, instrument: Instrument, card: Card<Instrument>): void {
  const { element, visit } = form
  const spec = readList(instrument.spec)
  if (!spec) return void render(unreadable(instrument.spec), element)
  let edits = 0
  /** What the user has seen stored or has sent himself; anything else is a colleague's. */
  const known = [instrument.spec]

  async function mayReplace(text: string): Promise<boolean> {
    const stored = await quietly(storedInstrument(instrument.id))
    if (stored && !known.some((one) => isSame(one, stored.spec)) && !(await agreesToReplace())) return false
    known.push(stored?.spec, text)
    return true
  }

  async function save(button: HTMLButtonElement): Promise<void> {
    const typed = field.rowsOf(form, 'spec')
    const rows = typed.filter(({ name }) => String(name).trim())
    const text = JSON.stringify(rows)
    const editsSent = edits
    button.disabled = true
    try {
      if (!(await mayReplace(text))) return
      await saveInstrument(instrument.id, { spec: text })
    } finally {
      button.disabled = false
    }
    if (!visit.alive) return
    // A row without a name isn't stored: it stays on the page, unsaved, until it has one or is removed.
    if (rows.length < typed.length)
      return void tell(
        'warning',
        'Записано не всё',
        'Строки без наименования не записаны. Укажите его и сохраните.',
      )
    if (edits === editsSent) {
      edits = 0
      form.fill({ spec: rows })
      GConf.ConfBack = false
    }
    tell('success', 'Записано!')
  }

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
  startParts(parts, form, context)
  pageInit(element)
  form.fill({ spec })
  card.reloaded.on(({ record }) => {
    const rows = readList(record.spec)
    if (edits || !rows) return
    known.push(record.spec)
    form.fill({ spec: rows })
  }, visit)
  visit.on(element, 'input', () => {
    edits++
    GConf.ConfBack = true
  })
}
