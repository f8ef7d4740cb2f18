/*
 * Shows who has held the instrument of the open card and records handing it over or its return.
 * The panel asks the server by the card's id, and a row opens the same dialog that the add button
 * uses. An unfinished holding may carry a far-off placeholder date, which is blanked both in the
 * list and in the dialog.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { area, withId } from '../../settings/common.ts'
import { readOnlyWithout } from '../common.ts'
import { measuring } from '../record.ts'

const path = `${measuring}/place`

/** The return date of an instrument that has not come back. */
const notReturned = '2099-12-31'

/**
 * Compares only the start of the text, so a placeholder followed by a time is recognised as well:
 * '2099-12-31 00:00:00' gives empty text, and any other date passes unchanged.
 */
const returnDate = (eplace: unknown) =>
  !eplace || String(eplace).startsWith(notReturned) ? '' : String(eplace)

export const holderFields = [
  field.lookup('dto', 'Ответственное лицо', {
    path: `${path}/hint`,
    input: '',
    required: 'checked',
    tip: 'Место или сотрудник, которому передается СИ под личную ответственность',
  }),
  field.text('comment', 'Комментарий:', { placeholder: 'Комментарий', maxLength: 255 }),
]

/**
 * Opened with 0 it adds a holding, with a holding's id it loads and edits that one. The return
 * date is offered only for a stored record. The list to reload is named through a function, since
 * `holders` is declared below.
 */
const placeForm = dialogForm({
  area,
  id: 'FormAddPlace',
  title: { add: 'Передача средства измерения', edit: 'Редактирование записи' },
  path,
  load: `${path}/inf`,
  // Blanks the placeholder before the form is filled, so the user sees an empty return date
  // instead of one in 2099.
  reads: (record) => withId({ ...record, eplace: returnDate(record.eplace) }),
  fields: [
    field.hidden('mid'),
    field.date('dplace', 'Дата передачи', { width: 6, value: field.today, required: 'checked' }),
    field.date('eplace', 'Дата возврата', { width: 6, only: 'stored' }),
    ...holderFields,
  ],
  ready: (form) => readOnlyWithout(form, `${path}/edit`),
  saved: { reload: () => holders },
})

interface Holding {
  /**
   * The id of this holding, not of the instrument; the edit dialog is opened by it.
   */
  id: number
  /** Handed over, and returned. */
  dplace: string
  eplace?: string | null
  /** The holder's name. */
  dto: string
  comment?: string | null
}

/** Who has had the instrument of the open card. */
export const holders: ListPanel = listPanel<Holding>({
  id: 'MeasPlaces',
  title: 'Место нахождение СИ',
  path: `${path}/info`,
  // Here `params.id` is the instrument, taken from the open card.
  data: ({ params }) => ({ id: params.id }),
  perPage: 5,
  columns: [
    { heading: '№', cell: (_, number) => number },
    { heading: 'Передача', cell: ({ dplace }) => fromDB(dplace) },
    { heading: 'Возврат', cell: ({ eplace }) => fromDB(returnDate(eplace)) || '-' },
    { heading: 'Место', cell: ({ dto, comment }) => (comment ? `${dto} / ${comment}` : dto), main: true },
  ],
  open: ({ id }) => placeForm.open(id),
  add: {
    hint: 'Передать прибор',
    access: `${path}/add`,
    // The hidden `mid` field carries the instrument's id, as a new holding has no record to load
    // it from.
    open: ({ params }) => placeForm.open(0, { presets: { mid: params.id } }),
  },
  empty: 'Прибор еще никому не передавался',
})
