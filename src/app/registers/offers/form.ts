/*
 * Defines the offer form: recipient, representative, terms and a sum that follows quantity and
 * price. A picked suggestion fills the visible fields and also leaves the service's record in the
 * object that carriedBy gives for the form element. takeParty and takeName write that data, while
 * forgetParty and forgetOtherName drop it once the user types something else, so that carried
 * records match the visible text. The listeners that notice such typing are set up in `ready`,
 * when the fields exist.
 */
import { html, nothing, render } from 'lit-html'
import { nameFields, type Party, type PersonName, partySummary } from '#app/system/customers/public.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { carriedBy } from '#lib/form/sending/body.ts'
import { DaDataAdd } from '#lib/text/address-text.ts'
import { choicesOf, type Kind, noChoice } from './dictionaries.ts'
import { isStored, type Offer, offersPath } from './offer.ts'
import { postText, sumText, validUntil } from './rules.ts'

/**
 * The choices are passed as a function, so they are read from the dictionaries when needed and not
 * while this module loads, when nothing may have been fetched yet.
 */
const firstOf = (name: string, label: string, kind: Kind, options: field.SelectOptions) =>
  field.select(name, label, () => choicesOf(kind), {
    ...options,
    // Preselects the first entry, or an empty value while the dictionary has none. It stands after
    // the spread, so a `value` among the options has no effect.
    value: () => choicesOf(kind)[0]?.value ?? '',
  })

/**
 * Differs from firstOf in putting noChoice first and selecting it, so a status or channel can be
 * left unset.
 */
const noneOr = (name: string, label: string, kind: Kind, options: field.SelectOptions) =>
  field.select(name, label, () => [noChoice, ...choicesOf(kind)], { ...options, value: noChoice.value })

const named = (name: string, label: string, width: number) => field.text(name, label, { id: name, width })

export const offerForm: DialogForm<Offer> = {
  area: offersPath,
  id: 'OfferForm',
  title: 'Коммерческое предложение',
  path: offersPath,
  // A record whose id is not above zero counts as absent; `page.ts` then shows its failure state
  // if an id was asked for.
  reads: (offer) => (isStored(offer) ? offer : undefined),
  missing: 'Запись не найдена!',
  carries: () => ({}),
  submit: 'Сохранить',
  fields: [
    field.suggested<Party>('cname', 'Кому', {
      kind: 'party',
      count: 10,
      width: 9,
      required: true,
      placeholder: 'Название или ИНН',
      picked: (form, { data }) => takeParty(form, data),
      // The INN is cleared only if a picked party was dropped. A number typed by hand, with no
      // party picked, survives changes of the name.
      dropped: (form) => forgetParty(form) && form.set('inn', ''),
    }),
    field.text('inn', 'ИНН', { id: 'cust_inn_in', width: 3 }),
    { draw: () => html`<div class="col-12 CustInf" hidden></div>` },
    field.section('OfferRepresentative', {
      title: 'Представитель',
      parts: [
        field.suggested<PersonName>('rep_fio', 'ФИО', {
          id: 'rep_fio',
          kind: 'name',
          count: 5,
          preselects: true,
          takesMatch: true,
          width: 6,
          picked: (form, { data }) => takeName(form, data),
        }),
        named('rep_post', 'Должность', 6),
        named('rep_fname', 'Фамилия', 3),
        named('rep_rname', 'Имя', 3),
        named('rep_oname', 'Отчество', 3),
        field.gender('rep_gender', { id: 'rep_gender', width: 3 }),
        field.phone('phone', 'Телефон', { width: 6 }),
        field.text('email', 'Email', { width: 6 }),
      ],
    }),
    field.section('OfferTerms', {
      title: 'Предложение',
      parts: [
        firstOf('item', 'Услуга', 'list', { id: 'ServiceItm', width: 6 }),
        firstOf('pay', 'Условия оплаты', 'pay', { id: 'PayVers', width: 6 }),
        field.number('quan', 'Количество', { id: 'quan', width: 3, min: 0 }),
        field.number('uprice', 'Цена', { id: 'uprice', width: 3, min: 0, after: 'руб.' }),
        {
          // Shown for reading only: the output has no name, so the sum is not submitted as a form
          // value.
          draw: () => html`<div class="form-group col-md-6">
            <label class="form-label" for="OfferSum">Сумма</label>
            <div class="fs-5 fw-semibold"><output id="OfferSum"></output> руб.</div>
          </div>`,
        },
        field.suggested('address', 'Адрес', {
          kind: 'address',
          count: 10,
          picked: (form, { value }) => form.set('address', DaDataAdd(value)),
        }),
        field.text('onum', 'Номер', { width: 4 }),
        field.date('offer_date', 'От', { width: 4, value: field.today }),
        field.date('offer_period', 'Действует до', { width: 4, value: validUntil }),
        noneOr('estatus', 'Статус', 'status', { id: 'EStatus', width: 6 }),
        noneOr('channel', 'Канал привлечения', 'channel', { id: 'EChannel', width: 6 }),
        field.text('dop1', 'Доп. 1', { width: 6 }),
        field.text('dop2', 'Доп. 2', { width: 6 }),
        field.area('comments', 'Комментарий'),
      ],
    }),
    field.attachments(),
  ],
  // Runs on the finished form, since the lookups with `!` need the output and the named fields to
  // be there.
  ready(form) {
    const showSum = () => {
      form.element.querySelector('#OfferSum')!.textContent = sumText(form.text('quan'), form.text('uprice'))
    }
    // Shows the sum of the values already in the form, before anyone types. With 3 and 1500.5 it
    // reads 4 501,5.
    showSum()
    for (const name of ['quan', 'uprice']) form.visit.on(form.field(name)!, 'input', showSum)
    // Editing the INN drops the party's record but keeps the typed number, unlike a change of the
    // company name.
    form.visit.on(form.field('inn')!, 'input', () => forgetParty(form))
    form.visit.on(form.field('rep_fio')!, 'input', () => forgetOtherName(form))
  },
  saved: { stays: true },
}

/**
 * Replaces the carried data as a whole, including an empty `dd-fio`, so the name record of an
 * earlier representative is not sent with the new party.
 */
function takeParty(form: Form, party: Party): void {
  const head = party.management?.name
  Object.assign(carriedBy(form.element), {
    'dd-compinf': party,
    'dd-address': party.address?.data,
    'dd-fio': {},
  })
  showParty(form, party)
  form.set('inn', party.inn ?? '')
  form.set('rep_post', postText(party.management?.post ?? ''))
  form.focus('rep_fio')
  // A party without a named head ends here, with the focus left in the name field for typing one.
  if (!head) return
  form.set('rep_fio', head)
  // Clears the parts of the previous name at once, so they do not stand beside the new full name
  // while the service is answering.
  takeName(form, {})
  // As if typed: the service offers the parts of this name.
  form.field('rep_fio')!.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Drops the picked firm's record after a change of the name or the INN. False when none was picked. */
function forgetParty(form: Form): boolean {
  const carried = carriedBy(form.element)
  // Must be asked before the deletes, after which the key is gone. The answer decides whether the
  // `cname` field also clears the INN.
  const wasPicked = 'dd-compinf' in carried
  delete carried['dd-compinf']
  delete carried['dd-address']
  showParty(form)
  return wasPicked
}

/**
 * Without a party the block is both hidden and emptied, so no details of the former one stay in
 * the page.
 */
function showParty({ element }: Form, party?: Party): void {
  const place = element.querySelector<HTMLElement>('.CustInf')!
  place.hidden = !party
  render(party ? partyBlock(party) : nothing, place)
}

const partyIds = {
  ogrn: 'cust_ogrn',
  inn: 'cust_inn_view',
  kpp: 'cust_',
  address: 'cust_address',
  state: 'cust_status',
  check: 'ZCBLink',
}

/**
 * Details missing from the service's record come out as undefined, which lit-html draws as
 * nothing.
 */
const partyBlock = (party: Party) =>
  html`<div id="cust_fullcname" class="fw-semibold">${party.name?.full_with_opf}</div>
    <div class="mb-2">
      <span id="cust_post">${postText(party.management?.post ?? '')}</span>
      <span id="cust_ceo">${party.management?.name}</span>
    </div>
    ${partySummary(party, { ids: partyIds })}`

/** Empties the parts of a name that was typed over. */
function forgetOtherName(form: Form): void {
  // Joins the filled parts in the order surname, name, patronymic. Parts "А" and "Б" with no third
  // give "А Б", so a full name of " А Б " keeps them after trimming, while "А В" clears them.
  const parts = ['rep_fname', 'rep_rname', 'rep_oname'].map((part) => form.text(part)).filter(Boolean)
  if (parts.join(' ') !== form.text('rep_fio').trim()) takeName(form, {})
}

/**
 * Keeps the carried record and the visible parts in step. An empty object resets both, which is
 * how the other functions forget a name.
 */
function takeName(form: Form, name: PersonName): void {
  carriedBy(form.element)['dd-fio'] = name
  for (const [part, value] of Object.entries(nameFields(name))) form.set(`rep_${part}`, value)
}
