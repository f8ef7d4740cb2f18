/*
 * Lists verifications of instruments and edits them in a dialog, on a screen of their own and on
 * an instrument's card. The card's list is derived from the same grid with `within`, narrowed to
 * one instrument. Both take their row opening and menu from `opening`, but the card passes its own
 * edit function, which presets the instrument and may start the registry search. Saving reloads
 * the list and refreshes the register.
 */
import { html, render } from 'lit-html'
import { clearFields } from '#lib/form/clear.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Card } from '#lib/record/record-page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import type { Row } from '#lib/server/request.ts'
import { covers } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { area, withId } from '../../settings/common.ts'
import { readOnlyWithout } from '../common.ts'
import { type Instrument, measuring } from '../record.ts'
import { register } from '../register.ts'
import { lookupPlace, resultPage, startLookup } from './lookup.ts'

/**
 * Begins the server addresses as well as the access names: `/list` and `/download` are requested,
 * `/add` and `/edit` are checked as rights.
 */
const path = `${measuring}/verif`

/**
 * The form and the grid refer to each other. `saved.reload` is a function so that `verifications`,
 * declared further down, is read only when it is needed.
 */
const verificationForm = dialogForm({
  area,
  id: 'FormVerifEdit',
  title: { add: 'Добавление сведений', edit: 'Редактирование сведений' },
  size: 'lg',
  path,
  reads: withId,
  fields: [
    field.hidden('sid'),
    field.text('lab', 'Кто поверил', { width: 6 }),
    field.date('dver', 'Дата поверки', { width: 3, required: 'checked' }),
    field.date('dend', 'Срок до', { width: 3 }),
    field.text('nsvid', 'Номер свидетельства', { width: 6 }),
    field.text('zcode', 'Знак поверки', { width: 3 }),
    field.text('arshin', 'Номер в АРШИН', { width: 3 }),
    field.file('vfile', 'Скан', { width: 6 }),
    field.text('comment', 'Комментарий', { width: 6 }),
    {
      only: 'stored',
      // Drawn empty; `showLinks` fills it from the record when the dialog is ready.
      draw: () => html`<div class="col-12 d-flex flex-wrap gap-2 verification-links"></div>`,
    },
    lookupPlace,
  ],
  ready(dialog) {
    showLinks(dialog)
    readOnlyWithout(dialog, `${path}/edit`)
  },
  saved: { reload: () => verifications, after: () => register.refresh() },
  more: {
    // `fayear` is not among the fields above: it is the year of the registry search, which is
    // drawn inside this same dialog.
    clears: ({ element }) => clearFields(element, ({ name }) => ['sid', 'fayear', 'addmore'].includes(name)),
  },
})

const arshinPage = (address: unknown) =>
  html`<a class="btn btn-sm btn-secondary" href=${address} target="_blank" rel="noopener">
    ${icon('fas fa-arrow-up-right-from-square')} Открыть во ФГИС АРШИН
  </a>`

function showLinks({ id, record, element }: Dialog): void {
  // A new verification has no record, and its dialog lacks the place for the links, so the query
  // at the end would find nothing.
  if (!record) return
  const { vfile, arshin } = record
  // No link is drawn for an empty `arshin`, nor where the registry's address is not configured.
  const page = arshin && resultPage(arshin)
  // The download's extension is whatever follows the last point of `vfile`: `scan.2.pdf` is saved
  // as `Поверка.pdf`.
  const fetchScan = () =>
    download(withQuery(`${path}/download`, { id }), { name: `Поверка.${String(vfile).split('.').at(-1)}` })
  const scan = html`<button type="button" class="btn btn-sm btn-secondary" @click=${fetchScan}>
    ${icon('fas fa-paperclip')} Скачать документ
  </button>`
  render(
    html`${vfile ? scan : ''} ${page ? arshinPage(page) : ''}`,
    element.querySelector<HTMLElement>('.verification-links')!,
  )
}

/**
 * Spread into a grid's options, it sets `open` and `menu` together, so both lead to the same edit
 * function. Without a row the menu is empty.
 */
const opening = (edit: (id: Row['id']) => unknown) => ({
  open: ({ id }: Row) => edit(id),
  menu: (row: Row | undefined) =>
    row
      ? [{ name: 'Открыть', icon: 'fas fa-circle-info', action: () => edit(row.id) }, 'separator' as const]
      : [],
})

/**
 * Here the form opens without presets and without the registry search, which needs the values of a
 * card.
 */
export const verifications: List = gridScreen({
  id: 'TTabFundVerifs',
  path: `${path}/list`,
  sort: { dend: 'desc' },
  columns: [
    column.position(),
    column.id(),
    column.flag('in_fgis', 'ФГИС ИЛ', {
      offers: [1, 0],
      on: { label: 'Опубликовано во ФГИС ИЛ', icon: 'fas fa-check', color: 'text-success' },
      off: { label: 'Не опубликовано во ФГИС ИЛ', icon: 'fas fa-minus', color: 'text-danger' },
    }),
    column.text('lab', 'Кто поверил', { width: 180 }),
    column.date('dend', 'Срок до'),
    column.date('dver', 'Дата поверки'),
    column.text('nsvid', 'Номер свидетельства', { width: 220 }),
    column.text('zcode', 'Знак поверки'),
    column.text('vfile', 'Скан'),
    column.text('comment', 'Комментарий', { grows: true }),
  ],
  ...opening((id) => verificationForm.open(id)),
})

/** On its card an instrument's verifications can also be added, and looked up in the metrology registry. */
export function verificationsOnCard(card: Card<Instrument>): List {
  async function edit(id: Row['id']): Promise<void> {
    const dialog = await verificationForm.open(id, { presets: { sid: card.record?.id } })
    // A new verification needs no edit right at this point, because the add button below has its
    // own `add` access. For a stored one the search is offered only to those who may edit it.
    const maySave = dialog.isNew || covers(`${path}/edit`)
    // Opening is awaited, so the dialog may be gone by now; `visit.alive` keeps the search from
    // starting in it.
    if (card.record && dialog.visit.alive && maySave) startLookup(dialog, card.record)
  }
  // `opening(edit)` has to be given again here, or rows would open through the handlers of
  // `verifications`, without the preset and the search.
  return verifications.within({
    data: ({ params }) => ({ sid: params.id }),
    height: 400,
    add: { hint: 'Добавить поверку', access: `${path}/add`, open: () => edit(0) },
    ...opening(edit),
  })
}
