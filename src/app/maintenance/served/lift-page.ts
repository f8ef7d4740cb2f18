/*
 * Shows one lift as a page of its own. The loaded record goes to the heading callbacks and to the
 * two embedded parts: a form with the lift's characteristics, opened inside the page, and the grid
 * of lifts at the same address. That grid is a narrowed view of the shared `lifts` list. After a
 * save the form stays open and asks the same list to fetch the saved row by its id.
 */
import { html } from 'lit-html'
import { addressLink } from '#app/desks/links.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { isGivenUp, type Lift } from './lift-columns.ts'
import { addressCrumbs, lifts, liftsAt } from './lifts.ts'

/**
 * Extends the list's row type, so `isGivenUp` takes a card as readily as a grid row.
 */
type LiftCard = Lift & {
  /** The address, short and full. */
  address_txt: string
  address_txt_full: string
}

/**
 * `name` is the form field and `input` goes to the share helper. They are passed apart because
 * their spelling can differ in case, as in `controlsystem` and `controlSystem`.
 */
const characteristic = (name: string, label: string, input: string) =>
  field.lookup(name, label, { path: 'maintenance/share_helper', input, d: { null: 'Не указан' }, width: 3 })

// Without the fields that the grid below edits: a save of the form would undo those edits.
const form = dialogForm({
  area: 'maintenance',
  id: 'ElevatorInfo',
  title: 'Характеристики лифта',
  edit: 'maintenance/elevators/edit',
  fields: [
    characteristic('controlsystem', 'Система управления', 'controlSystem'),
    characteristic('motortype', 'Тип двигателя', 'motorType'),
    characteristic('electricmotor', 'Электродвигатель', 'electricMotor'),
    characteristic('geartype', 'Тип редуктора', 'gearType'),
    characteristic('cabsuspension', 'Подвеска кабины', 'cabSuspension'),
    characteristic('typecwsuspens', 'Подвеска противовеса', 'typecwsuspens'),
    characteristic('manufacturer', 'Изготовитель', 'manufacturer'),
    field.section('paperFile', {
      parts: [
        field.text('arch1', 'Архив: полка', { width: 3 }),
        field.text('arch2', 'Архив: номер', { width: 3 }),
        field.text('comment', 'Комментарий', { width: 6, maxLength: 255 }),
      ],
    }),
  ],
  saved: { stays: true, after: (_reply, { id }) => lifts.fetchRow(id) },
})

/**
 * `loads` resolves to a shallow copy of the record the page already has, so replacing a field of
 * the copy leaves the `lift` behind the title and status unchanged.
 */
const characteristics = (lift: LiftCard): Embeddable => ({
  id: 'characteristics',
  // Empty on purpose: `enter` receives the element and opens the form in it.
  view: () => html``,
  enter: (visit, element) =>
    form.open(lift.id, { page: { element, visit }, loads: async () => ({ ...lift }) }),
})

/**
 * Both ids go through `Number` because a strict comparison of '12' with 12 would be false, and the
 * current lift would then not be marked in the grid.
 */
const neighbours = ({ id, address_id, address_txt }: LiftCard) =>
  liftsAt({ id: address_id, name: address_txt }).within({
    rowClasses: { 'row-unserved': isGivenUp, 'row-current': (lift) => Number(lift.id) === Number(id) },
    height: 380,
  })

export default recordPage<LiftCard>({
  path: 'maintenance/elevators/info',
  quiet: true,
  missing: { text: 'Лифт не найден', stay: true },
  name: 'Лифт',
  icon: 'fas fa-elevator',
  crumbs: addressCrumbs,
  // The crumb carries the short address, while the description below links the full one to the
  // same place.
  parents: ({ address_id, address_txt }) => [{ a: addressLink('maintenance', address_id), n: address_txt }],
  title: ({ id }) => `Лифт №${id}`,
  crumb: ({ id }) => `Лифт ${id}`,
  description: ({ address_id, address_txt_full }) =>
    html`Адрес установки: <a href=${addressLink('maintenance', address_id)}>${address_txt_full}</a>`,
  // A lift that is still served gets `undefined`, so there is no status to show for it.
  status: (lift) => (isGivenUp(lift) ? { label: 'Не обслуживается', color: 'text-danger' } : undefined),
  content: (lift, card) => [card.embed(characteristics(lift)), card.embed(neighbours(lift))],
})
