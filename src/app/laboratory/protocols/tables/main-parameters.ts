/*
 * Shows the lift's main parameters as lines of a panel and edits them one at a time. `edit` opens
 * either a choice from a fixed list or an input for a date or number. After a value is saved,
 * `findNext` opens the next parameter without one, so the user is led through the gaps until none
 * is left, a dialog is cancelled near the end, or the page is being left.
 */
import { html } from 'lit-html'
import { askFields } from '#lib/form/ask.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { panel } from '#lib/page/panel.ts'
import { isNavigating } from '#lib/routes.ts'
import { fromDB } from '#lib/text/dates.ts'
import { demo } from '../auto-fill.ts'
import { chooseParameter, type MainParameters, mainvals, switches } from '../document/main-parameters.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { item, notGiven } from '../page/header/lines.ts'
import { withComma } from './measurements/readings.ts'
import { table } from './table.ts'

const titles = {
  shaft: 'Тип шахты',
  control: 'Управление',
  mr: 'Машинное помещение',
  ...switches,
  startDate: 'Дата ввода в эксплуатацию',
  heightf: 'Высота подъема',
}

/**
 * The keys of `titles` are also the parameters' keys in the stored document, so `Key` follows that
 * object.
 */
type Key = keyof typeof titles

interface MainParametersParams {
  fresh: MainParameters
  /** In their order on the main tab. */
  shown: Key[]
}

/** The lift's data that are kept in the document, as a panel of the main tab. */
export default (protocol: OpenProtocol, { fresh, shown }: MainParametersParams) => {
  // A parameter with an entry in `mainvals` has fixed values to choose from; the others are typed
  // in.
  const edit = (main: MainParameters, key: Key) => (mainvals[key] ? choose(main, key) : mainInp(main, key))

  // Starts at the top by default, so it can go back to an earlier gap. With shaft, control and mr
  // shown and only control filled, saving control leads to shaft, while cancelling it starts at
  // index 2 and leads to mr. The edited key is skipped, so a field saved empty doesn't reopen at
  // once.
  function findNext(main: MainParameters, edited: Key, from = 0): void {
    const next = shown.slice(from).find((key) => key !== edited && !main[key])
    // Leaving the page has closed the dialog, too.
    if (next && !isNavigating()) edit(main, next)
  }

  async function choose(main: MainParameters, key: Key): Promise<void> {
    const choices = Object.entries(mainvals[key] ?? {}).map(([value, label]) => ({ value, label }))
    const dialog = await openFor(
      {
        area: 'laboratory/protocols',
        id: 'FormLabProtMainSelEdit',
        title: titles[key],
        fields: [
          field.select(key, '', choices, {
            id: 'SelEditProtMainX',
            tip: titles[key],
            value: choices[0]?.value,
          }),
        ],
        submit: 'Сохранить',
        // The dialog closes before `findNext`, which may open another one with the same form id.
        submitted(dialog) {
          const value = Number(dialog.text(key))
          protocol.change((document) => chooseParameter(document, key, value, demo('auto_controltab')))
          dialog.close()
          findNext(main, key)
        },
      },
      0,
    )
    dialog.open(key)
  }

  async function mainInp(main: MainParameters, key: Key): Promise<void> {
    const options = { tip: titles[key] }
    // Apart from the date, typed parameters are numbers in metres.
    const input =
      key === 'startDate' ? field.date(key, '', options) : field.number(key, '', { ...options, after: '(м)' })
    const question = {
      title: `${titles[key]}:`,
      fields: [input],
      presets: { [key]: main[key] },
      yes: 'Записать',
    }
    const answer = await protocol.visit.keep(askFields(question))
    // Only fields further down follow a cancel, or two empty ones would open in turn for ever.
    if (!answer) return findNext(main, key, shown.indexOf(key) + 1)
    // Stored as text, with an empty string for a field left blank, which `findNext` then treats as
    // a gap.
    protocol.change(() => Object.assign(main, { [key]: String(answer[key] ?? '') }))
    findNext(main, key)
  }

  function line(main: MainParameters, key: Key) {
    const value = main[key]
    // Coded values show their label. A value without one is taken as a number and written with a
    // comma.
    const text =
      key === 'startDate'
        ? fromDB(main.startDate)
        : (mainvals[key]?.[Number(value)] ?? withComma(value ?? ''))
    // Both 0 and '0' are shown as not given, although `findNext` passes over the text '0' because
    // it is truthy.
    return html`<li>
      <span class="line-icon"><i class="fas fa-fw fa-sliders" aria-hidden="true"></i></span>
      ${item(key, `${titles[key]}: `, value && String(value) !== '0' ? text : notGiven(), () => edit(main, key))}
    </li>`
  }

  return table(protocol, {
    key: 'main',
    // A copy, so that edits to one document don't change the defaults passed in.
    fresh: () => ({ ...fresh }),
    // `Reflect.get` accepts any row name and gives undefined for one that has no title.
    rowName: (row) => Reflect.get(titles, row),
    codeName: (code, key) => mainvals[key as Key]?.[code],
    main: (main) => ({
      panels: panel(
        'Основные параметры',
        html`<ul class="header-lines">${shown.map((key) => line(main, key))}</ul>`,
      ),
    }),
  })
}
