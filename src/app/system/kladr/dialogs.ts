/*
 * Defines three dialogs for directory entries and exports a function to open each: one takes an
 * address from the suggestions, one lets its parts be corrected for an unregistered house, and one
 * edits the separate `uni_address`. The first two share `entryForm` and send the picked record as
 * `address`. In the second, a pick in the full address fills the part inputs and stores their
 * places, and each place limits the search in the next part. That state is kept per form in weak
 * collections, so it doesn't outlive the form.
 */
import { html } from 'lit-html'
import type { Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { carriedBy } from '#lib/form/sending/body.ts'
import type { Suggestion } from '#lib/widgets/suggest/suggestions.ts'
import {
  type Address,
  type AddressData,
  type AddressPart,
  directoryPath,
  placeOf,
  typedParts,
} from './address.ts'

const update = html`<i class="fas fa-rotate" aria-hidden="true"></i> Обновить`

const entryForm = {
  area: 'system',
  path: directoryPath,
  load: '',
  submit: { add: 'Добавить', edit: update },
  // The same key that `sendAlong` sets; an empty text stands for no picked record.
  carries: () => ({ address: '' }),
}

const standard = dialogForm({
  ...entryForm,
  id: 'FormAddToKLADR',
  title: { add: 'Добавить адрес', edit: 'Редактировать адрес' },
  fields: [
    field.address('fulladdress', 'Адрес', {
      sends: 'address',
      preselects: true,
      count: 5,
      focus: true,
      placeholder: 'Начните вводить и выберите дом из списка',
    }),
  ],
})

/** For each part of an open dialog, the place that was chosen there; it narrows the next part's suggestions. */
const chosenPlaces = new WeakMap<Form, Partial<Record<AddressPart, Record<string, string>>>>()

/** Dialogs that send the house that was picked in its own field; a neighbour's record stays when its number is corrected. */
const withOwnHouse = new WeakSet<Form>()

/**
 * Replaces the place of this part and keeps the others. Without data `placeOf` finds no id and
 * undefined is stored, so the next part's search is no longer limited by it.
 */
function choose(form: Form, part: AddressPart, data: AddressData = {}): void {
  chosenPlaces.set(form, { ...chosenPlaces.get(form), [part]: placeOf(part, data) })
}

/**
 * Changes the carried record and the text under the full address together. Without a suggestion
 * both are emptied; one without a house, such as a street, is carried but shows no text. The form
 * must contain the `tp=fulladdress` element, or the lookup fails.
 */
function sendAlong(form: Form, suggestion?: Suggestion<AddressData>): void {
  carriedBy(form.element).address = suggestion ? field.addressRecord(suggestion.data) : ''
  form.element.querySelector('[tp=fulladdress]')!.textContent = suggestion?.data.house
    ? suggestion.unrestricted_value
    : ''
}

const partInput = (
  part: AddressPart,
  label: string,
  bounds: [string, string],
  { inside, width }: { inside?: AddressPart; width: number },
) =>
  field.suggested<AddressData>(part, label, {
    kind: 'address',
    bounds,
    width,
    preselects: part !== 'house',
    // Gives one place or an empty list. For `house` that is the chosen street, as `{
    // street_fias_id: … }`; `region` has no `inside` and is searched without a limit.
    within: (form) => [inside && chosenPlaces.get(form)?.[inside]].filter((place) => place !== undefined),
    picked(form, suggestion) {
      choose(form, part, suggestion.data)
      // A pick without a house only narrows later searches and leaves the carried record
      // untouched.
      if (!suggestion.data.house) return
      sendAlong(form, suggestion)
      withOwnHouse.add(form)
    },
    dropped(form) {
      choose(form, part)
      // `delete` removes the mark and also reports whether it was there, so the record is cleared
      // only when it came from a part input.
      if (part === 'house' && withOwnHouse.delete(form)) sendAlong(form)
    },
  })

const unregistered = dialogForm({
  ...entryForm,
  id: 'BigFormAddToKLADR',
  title: { add: 'Адрес, которого нет в ФИАС', edit: 'Редактировать адрес' },
  size: 'lg',
  fields: [
    field.suggested<AddressData>('fulladdress', 'Адрес', {
      kind: 'address',
      preselects: true,
      placeholder: 'Найдите улицу или соседний дом, затем исправьте части адреса',
      hint: html`<span tp="fulladdress"></span>`,
      picked(form, suggestion) {
        sendAlong(form, suggestion)
        // The carried record now comes from the full address, so a later change of the house
        // number must not clear it.
        withOwnHouse.delete(form)
        form.fill(typedParts(suggestion.data))
        // `house` is left out because no other part is searched inside it, and `placeIds` has no
        // ids for it.
        for (const part of ['region', 'city', 'street'] as const) choose(form, part, suggestion.data)
      },
      dropped: (form) => sendAlong(form),
    }),
    partInput('region', 'Регион, район', ['region', 'area'], { width: 6 }),
    partInput('city', 'Город, населенный пункт', ['city', 'settlement'], { inside: 'region', width: 6 }),
    partInput('street', 'Улица', ['street', 'street'], { inside: 'city', width: 8 }),
    partInput('house', 'Дом', ['house', 'house'], { inside: 'street', width: 4 }),
  ],
})

const unique = dialogForm({
  area: 'system',
  id: 'FormUniqueKLADR',
  title: 'Уникальный (строительный) адрес',
  edit: `${directoryPath}/edit`,
  submit: update,
  fields: [
    field.text('uni_address', 'Адрес', { focus: true, hint: 'Показывается в протоколе под адресом лифта' }),
  ],
})

/** With an id the picked address replaces that entry. */
export const add = (id = 0, opening?: Opening) => standard.open(id, opening)

/** The same for a house that the federal register doesn't have. */
export const bigAdd = (id = 0, opening?: Opening) => unregistered.open(id, opening)

/**
 * Opens nothing when the entry came without `uni_address`, whereas null is accepted. `opening` is
 * spread last, so `presets` of its own would replace the one given here as a whole.
 */
export const uni = ({ id, uni_address }: Address, opening?: Opening) =>
  uni_address === undefined ? undefined : unique.open(id, { presets: { uni_address }, ...opening })
