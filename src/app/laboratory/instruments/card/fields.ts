/*
 * Defines the forms on the instrument's card: main data, kinds of test, statement data and
 * conditions of storage and use. `cardFields` turns an id and a list of parts into a function of
 * the card, so the forms share one save path, one source of hints and one check of the right to
 * edit. Saved values that the header shows go back to the card, which keeps title and status in
 * step with the form.
 */
import { html, nothing, render } from 'lit-html'
import { type Part, withStart } from '#lib/form/fields/part.ts'
import { drawParts, type Parts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { recordFields } from '#lib/record/fields.ts'
import type { Card } from '#lib/record/record-page.ts'
import { covers } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { registryPage } from '../../links.ts'
import { hint, inventoryField } from '../common.ts'
import { type Instrument, measuring } from '../record.ts'
import { testKinds } from './test-kinds.ts'

const [countries, equipmentStates] = [{ list: 1 }, { list: 3 }]

/**
 * The fields that the card's title, description and status are worked out from.
 */
const inHeader = ['invn', 'title', 'model', 'status']

/**
 * Takes the form's id and parts first and the card later, so each form is defined once and bound
 * to whichever card is open. The single section around the parts enables or disables them together
 * by the right to edit.
 */
const cardFields = (id: string, parts: Parts) => (card: Card<Instrument>) =>
  recordFields(card, {
    id,
    path: `${measuring}/edit`,
    helper: hint,
    parts: [field.section(`${id}-all`, { parts, enabled: () => covers(`${measuring}/edit`) })],
    // Changes the card's record only for header fields. Saving `model` updates the description at
    // once, while saving `price` leaves the card's record as it was.
    saved: ({ name, value }) => inHeader.includes(name) && card.change({ [name]: value }),
  })

/** What a field of the main form holds now, saved or not. */
export const typedOnCard = (name: 'invn' | 'znum' | 'grsi'): string =>
  document.querySelector<HTMLInputElement>(`#FundsEditForm [name="${name}"]`)?.value ?? ''

/**
 * Without an `href` it gives an empty template, which can be rendered over an earlier link to
 * remove it. `nothing` leaves out the `id` attribute when no id was passed.
 */
const linkBeside = (href: string | undefined, title: string, look: string, id?: string) =>
  href
    ? html`<a
        class="btn btn-secondary"
        id=${id ?? nothing}
        href=${href}
        target="_blank"
        rel="noopener"
        title=${title}
        aria-label=${title}
      >${icon(look)}</a>`
    : html``

/** The id in the accreditation registry, with a link to its page there. */
const registryId = withStart(field.text('fgisid', 'Номер ФГИС:', { width: 4, after: html`` }), (form) => {
  // Runs again on each change, so the link follows the text typed, saved or not. Both an empty
  // field and '0' convert to 0 and give no link; '125' gives one ending in that id. Repeated
  // renders into the same parent update one link instead of adding more.
  const showLink = () => {
    const id = form.text('fgisid')
    const href =
      Number(id) === 0 ? undefined : registryPage('accreditationRegistry', 'equipments/details/', id)
    const link = linkBeside(href, 'Открыть во ФГИС', 'fas fa-arrow-up-right-from-square', 'LinkFGIS')
    render(link, form.field('fgisid')!.parentElement!)
  }
  // 'filled' covers values put in by the form, 'input' those typed by the user. Without the first,
  // a stored id would have no link until someone edited it.
  for (const type of ['filled', 'input']) form.visit.on(form.element, type, showLink)
})

/**
 * `typedOnCard` looks its fields up by this form id, so the two must stay the same.
 */
export const mainFields = cardFields('FundsEditForm', [
  inventoryField(6),
  field.text('grsi', '№ СИ в ГРСИ:', {
    width: 6,
    after: linkBeside(
      registryPage('metrologyRegistry', 'fundmetrology/registry/4'),
      'Номер прибора в ГРСИ',
      'far fa-circle-question',
    ),
  }),
  field.lookup('tp', 'Тип оборудования', { width: 6 }),
  field.select('status', 'Статус оборудования', equipmentStates, { width: 6 }),
  field.typeAhead('title', 'Наименование и тип СИ:', { path: hint, width: 8 }),
  field.typeAhead('model', 'Модель:', { path: hint, width: 4 }),
  field.text('znum', 'Заводской номер:', { width: 4 }),
  field.number('yissue', 'Год выпуска:', { width: 4, min: 1980, max: 2070 }),
  registryId,
  field.typeAhead('fabname', 'Завод изготовитель:', { path: hint, width: 6 }),
  field.select('fabcountry', 'Страна изготовитель:', countries, { width: 6 }),
  field.date('dbuy', 'Дата приемки:', { width: 6 }),
  field.date('commissioning', 'Ввод в эксплуатацию:', { width: 6 }),
  field.text('soft_name', 'Встроенное ПО:', { width: 6, maxLength: 50 }),
  field.text('soft_vers', 'Версия ПО:', { width: 6, maxLength: 50 }),
  field.typeAhead('supplier', 'Поставщик:', { path: hint, maxLength: 50 }),
  field.text('buydoc', 'Документ:', { width: 8, maxLength: 100 }),
  field.number('price', 'Стоимость:', { width: 4 }),
  field.typeAhead('comment', 'Комментарий:', { path: hint, maxLength: 250 }),
])

export const testKindFields = cardFields('MeasuringProductParams', [
  field.select('product_params', '', testKinds, {
    multiple: true,
    tip: 'Виды испытаний',
    placeholder: 'Выберите виды испытаний',
  }),
])

export const statementFields = cardFields('FundsParamsForm', [
  field.area('fparams', 'Измеряемый параметр:', { width: 4 }),
  field.area('franges', 'Диапазон измерений:', { width: 4 }),
  field.area('faccuracies', 'Точность измерений:', { width: 4 }),
])

/**
 * `min` and `max` bound what may be entered in either field of a pair. Pressure has none, so its
 * fields get no bounds.
 */
const quantities = [
  { name: 'temp', title: 'Температура (°C)', min: -100, max: 100 },
  { name: 'hum', title: 'Влажность (%)', min: 0, max: 100 },
  { name: 'press', title: 'Давление (кПа)' },
]

/**
 * Field names are joined from the use, the quantity and the end of the range: 'storage' with 'hum'
 * gives `storagehummin` and `storagehummax`, each limited to 0 to 100. These names are what gets
 * saved, so renaming a quantity changes the stored fields. Nothing here compares the minimum with
 * the maximum.
 */
const limits = (of: 'storage' | 'use'): Parts =>
  quantities.map(({ name, title, ...bounds }): Part => {
    const pair = [
      field.number(`${of}${name}min`, 'мин.:', { width: 6, ...bounds }),
      field.number(`${of}${name}max`, 'макс.:', { width: 6, ...bounds }),
    ]
    // A part that wraps others has to pass on both steps. Drawing the pair without starting it
    // would leave the fields without their behaviour.
    return {
      draw: (place) => html`<fieldset class="col-md-4 limits">
        <legend class="form-label form-rows-label">${title}</legend>${drawParts(pair, place)}
      </fieldset>`,
      start: (form, place) => startParts(pair, form, place),
    }
  })

/**
 * The same quantities appear twice in one form, and the 'storage' and 'use' prefixes keep their
 * names apart.
 */
export const conditionFields = cardFields('MeasuringControlForm', [
  field.section('StorageLimits', { title: 'Условия хранения', parts: limits('storage') }),
  field.section('UseLimits', { title: 'Условия эксплуатации', parts: limits('use') }),
  field.section('OtherLimits', {
    title: 'Дополнительные условия',
    parts: [field.text('storageinf', 'Доп. условия хранения:')],
  }),
])
