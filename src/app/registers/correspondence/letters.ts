/*
 * Builds the grid of letters and the dialog that adds to it from one `Direction`. The grid opens
 * the dialog, and a save that returns an id reloads the grid and leads to the page of the new
 * letter. Field names, labels and the control for the responsible person come from the direction,
 * so a new difference between the two belongs there and not in a condition here.
 */
import { ownOrganisations } from '#lib/data/settings.ts'
import { clearTyped } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { type Direction, responsibleFor } from './directions.ts'

const filterAll = 'Выбрать все'

/** The list of one direction, with the dialog that adds to it. */
export function letters({ path, list, form, day, party, own, ...direction }: Direction): List {
  // `reload` is a function because `journal` is declared after this dialog. For the inbox and a
  // new id of 15, `goes` gives `#/registers/correspondence/inbox/15`, which starts with the same
  // address as the grid's `link`.
  const letter = dialogForm({
    area: 'registers/correspondence',
    id: form,
    title: direction.newLetter,
    icon: 'fas fa-envelope',
    size: 'lg',
    path,
    fields: [
      field.text('num', 'Рег №', { width: 6, focus: true }),
      field.date(day.field, day.label, { width: 6, value: field.today }),
      field.text(party.field, party.label),
      field.area('cinfo', 'Краткое содержание'),
      field.radios('ztp', `${own}:`, ownOrganisations, { inRow: true }),
      direction.responsible,
      field.text('comments', 'Комментарий'),
      field.attachments(),
    ],
    saved: { onlyWithId: true, reload: () => journal, goes: ({ id }) => `#/${path}/${id}` },
    more: { clears: clearTyped },
  })

  // The type is written out because `journal` and `letter` refer to each other and can't both be
  // inferred.
  const journal: List = gridScreen({
    id: list,
    path: `${path}/list`,
    sort: { id: 'desc' },
    select: 'many',
    groupEdit: true,
    columns: [
      column.id(),
      column.text('num', 'Рег №', { width: 100 }),
      column.date(day.field, day.label, { width: 130 }),
      column.text(party.field, party.label, { grows: true, width: 170 }),
      column.text('cinfo', 'Краткое содержание', { grows: true, width: 200 }),
      column.text('whoresponsible', 'Ответственный', { width: 150, text: responsibleFor }),
      column.flag('ufiles', direction.files, { width: 80, filterAll }),
      column.organisation('ztp', own, { width: 160, filterAll }),
      column.text('comments', 'Комментарий', { width: 150 }),
    ],
    add: { label: direction.name, hint: direction.hint, open: () => letter.open() },
    link: `#/${path}/`,
  })
  return journal
}
