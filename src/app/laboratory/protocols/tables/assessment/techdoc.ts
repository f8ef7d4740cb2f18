/*
 * Shows the papers of an examined lift as lines of a panel, with three icons for presence,
 * condition and conformity. A click on a line opens `view`, whose form replaces the stored entry
 * of that paper through `protocol.change`. Missing entries are filled in by `complete` before
 * editing, and the lift's drive decides which of the two scheme papers is listed.
 */
import { html } from 'lit-html'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { panel } from '#lib/page/panel.ts'
import { demo } from '../../auto-fill.ts'
import type { Marks } from '../../document/marks.ts'
import { isHydraulic } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { item, notGiven } from '../../page/header/lines.ts'
import { table } from '../table.ts'

/**
 * The order here is the order of the lines. Of `elschema` and `gidschema` one is left out when
 * drawing, so four of the five papers are seen.
 */
const papers = [
  ['passport', 'Паспорт лифта'],
  ['drawing', 'Установочный (монтажный) чертеж'],
  ['elschema', 'Принципиальная эл.схема'],
  ['instruction', 'Руководство по эксплуатации лифта'],
  ['gidschema', 'Гидравлическая схема'],
] as const

/**
 * Derived from `papers`, so a paper added there becomes a valid key here and in the stored
 * document.
 */
type PaperKey = (typeof papers)[number][0]

/**
 * An entry is stored as a whole: saving the form writes these three values together.
 */
interface Paper {
  /** 1 when it was presented, and when it is in a satisfactory condition. */
  presence: number
  condition: number
  conformity: string
}

type Papers = Partial<Record<PaperKey, Paper>>

declare module '../../document/document.ts' {
  interface TestDocument {
    /** The lift's documentation: the marks of a list of requirements in a full inspection, five papers in an examination. */
    techdoc?: Marks & Papers
  }
}

const absent: Paper = { presence: 0, condition: 0, conformity: 'Не соответствует' }
const sound: Paper = { presence: 1, condition: 1, conformity: 'Соответствует' }

const presences = [
  { value: '1', label: 'Имеется' },
  { value: '0', label: 'Отсутствует' },
]

const conditions = [
  { value: '1', label: 'Удовлетворительное' },
  { value: '0', label: 'Не удовлетворительное' },
]

/**
 * The last two end in a space, so that typing can go on directly after the inserted text.
 */
const usualTexts = ['Соответствует', 'Частично не соответствует ГОСТ ', 'Не соответствует ГОСТ ']

const star = 'fa-star text-success'

/**
 * Spaces and case are dropped before comparing. "Частично не соответствует ГОСТ" becomes
 * "частичнонесоответствуетгост", which contains "несоответствует" as well, so the partial case has
 * to be tested first. A text that fits none of the three gets the question mark.
 */
function conformityIcon(conformity: string): string {
  const text = conformity.replaceAll(' ', '').toLowerCase()
  if (text === 'соответствует') return star
  if (text.includes('частично')) return 'fa-star-half-stroke text-warning'
  return text.includes('несоответствует') ? 'fa-xmark text-danger' : 'fa-question text-danger'
}

const mark = (icon: string, hint: string) =>
  html`<i class="fas fa-fw ${icon}" role="img" title=${hint} aria-label=${hint}></i>`

/**
 * Relies on the order of the choice lists, with the favourable option first. `Number` lets a
 * stored '1' count like 1.
 */
const choiceMark = (value: number, [yes, no]: typeof presences) =>
  Number(value) === 1 ? mark(star, yes!.label) : mark('fa-xmark text-warning', no!.label)

const marks = ({ presence, condition, conformity }: Paper) =>
  html`${choiceMark(presence, presences)}${choiceMark(condition, conditions)}${mark(conformityIcon(conformity ?? ''), conformity)}`

/** Buttons that put a usual text into the field, to be completed there. */
const usualTextButtons: field.Parts[number] = {
  draw: () => html`<div class="col-12 d-flex flex-wrap gap-2 mt-2">
    ${usualTexts.map((text) => html`<button type="button" class="btn btn-sm btn-secondary" data-text=${text}>${text}</button>`)}
  </div>`,
  start: (form: Form) =>
    form.visit.on(form.element, 'click', ({ target }) => {
      // The listener sits on the whole form, so clicks on anything but a button with `data-text`
      // are passed over.
      if (!(target instanceof HTMLElement) || !target.dataset.text) return
      form.pick('conformity', target.dataset.text)
      form.focus('conformity')
    }),
}

/** The technical documentation of an examined lift, as a panel of the main tab. */
export default (protocol: OpenProtocol) => {
  async function view(stored: Papers, key: PaperKey, title: string): Promise<void> {
    const dialog = await openFor(
      {
        area: 'laboratory/mods/techdoc',
        id: 'FormLabProtMainSelEdit',
        title,
        fields: [
          field.hidden('id', key),
          field.select('presence', 'Наличие:', presences, { id: 'SelSetPresence' }),
          field.select('condition', 'Состояние:', conditions, { id: 'SelSetCondition' }),
          field.text('conformity', 'Соответствие нормативным требованиям:', { id: 'SetConformity' }),
          usualTextButtons,
        ],
        submit: 'Сохранить',
        submitted(form) {
          // The selects return text, while a paper keeps numbers.
          const [presence, condition] = [Number(form.text('presence')), Number(form.text('condition'))]
          protocol.change(() =>
            Object.assign(stored, { [key]: { presence, condition, conformity: form.text('conformity') } }),
          )
          form.close()
        },
      },
      0,
      { presets: { ...stored[key] } },
    )
    // The dialog would otherwise outlive the page visit whose protocol it edits.
    protocol.visit.onEnd(dialog.close)
    // Choosing '0' for presence fills the form from `absent`, so a missing paper also gets
    // condition 0 and "Не соответствует". With '1' the left side is true and the other fields stay
    // as they are.
    dialog.on('presence', ({ value }) => Number(value) > 0 || dialog.fill(absent))
    dialog.open('presence')
  }

  function lines(stored: Papers) {
    // This is the key to hide: a hydraulic lift doesn't list the electrical scheme, and other
    // lifts don't list the hydraulic one.
    const otherScheme = isHydraulic(protocol.record) ? 'elschema' : 'gidschema'
    return papers
      .filter(([key]) => key !== otherScheme)
      .map(
        ([key, title]) => html`<li>
          <span class="line-icon"><i class="fas fa-fw fa-file-lines" aria-hidden="true"></i></span>
          ${item(key, `${title}: `, stored[key] ? marks(stored[key]) : notGiven(), () => view(stored, key, title))}
        </li>`,
      )
  }

  return table(protocol, {
    key: 'techdoc',
    fresh: () => ({}),
    complete(stored) {
      // The paper that isn't listed gets an entry too. The spread gives each paper an object of
      // its own instead of the shared constant.
      for (const [key] of papers) stored[key] ??= { ...(demo('auto_controltab') ? sound : absent) }
    },
    main: (stored) => ({
      panels: panel(
        { id: 'techDoc', title: 'Тех. документация', icon: 'fas fa-folder-open' },
        html`<ul class="header-lines">${lines(stored)}</ul>`,
      ),
    }),
  })
}
