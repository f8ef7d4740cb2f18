/*
 * Adds and edits contracts in one dialog. Which fields are shown, and what a change does to the
 * others, is decided by the functions of `rules.ts`; this code ties them to the form through
 * `when` and `followChanges`. A new contract also gets two hints from the server, whether its
 * number is taken and which numbers the chosen organisation used last. Both requests go through
 * `dialog.visit.latest`, each under its own key.
 */
import { type Choice, data, ownOrganisations } from '#lib/data/settings.ts'
import type { Opening } from '#lib/form/dialog/definition.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Values } from '#lib/form/values.ts'
import { post, quietly } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { phrase } from '#lib/text/phrase.ts'
import { contractPage } from '../links.ts'
import { setFields } from '../suggestions/fields.ts'
import { liftCount, priceSection } from './conditions.ts'
import { Counted, contractsPath, Kind, kindName, offeredKinds, Pay, Unit } from './contract.ts'
import {
  afterChange,
  isCountedInDays,
  isOneOff,
  isPartlyPrepaid,
  mayCountFromPayment,
  proposalPresets,
} from './rules.ts'

/**
 * Object keys become texts, so the form's values compare directly with codes such as
 * `Kind.assessment`. Whole-number keys are listed in ascending order whatever their order in the
 * literal: `countings` gives 0, 1, 5.
 */
const choices = (labels: Record<string, string>): Choice[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }))

const schemes = choices({
  0: ' - не указано - ',
  [Pay.inAdvance]: 'Предоплата 100%',
  [Pay.partlyInAdvance]: 'Частичная предоплата',
  [Pay.afterwards]: 'Постоплата',
})
const units = choices({ [Unit.none]: '-', [Unit.percent]: '%', [Unit.roubles]: 'руб.' })
const types = choices({ 0: 'Периодический', 1: 'Разовый' })
const countings = choices({
  [Counted.workingDays]: 'В рабочих днях',
  [Counted.calendarDays]: 'В календарных днях',
  [Counted.fixedDate]: 'До даты',
})

/**
 * A function, so that the settings are read when the form needs them and not when the module
 * loads. While `data.sets` is empty it offers a single default choice with the value 0. The field
 * `mc` uses it twice, for its options and for its initial value, which is the first of them.
 */
const organisations = () =>
  Object.keys(data.sets).length ? ownOrganisations() : choices({ 0: 'По-умолчанию' })

/**
 * Adapts a rule on plain values to the `shown` option, which is called with the form.
 */
const when = (rule: (values: Values) => boolean) => (form: Form) => rule(form.values)

const editor = dialogForm({
  area: 'system/customers',
  id: 'FormContractEditor',
  title: { add: 'Новый договор', edit: 'Редактирование договора' },
  size: 'lg',
  path: contractsPath,
  helper: 'customers/helper',
  fields: [
    field.hidden('cid'),
    field.text('cnum', '№ Договора', { width: 3, required: true }),
    field.date('dsing', 'Дата подписания', { width: 3, required: true }),
    field.date('dstart', 'Действует с', { width: 3 }),
    field.date('dend', 'Действует по', { width: 3 }),
    field.select('tp', 'Вид договора', offeredKinds, { width: 5, value: Kind.assessment }),
    field.select('mc', 'Агент', organisations, { width: 4, value: () => organisations()[0]?.value ?? '' }),
    liftCount,
    field.lookup('signed', 'Подписант', {
      width: 5,
      input: 'users',
      by: { id: 'cid' },
      d: { status: 0 },
      clearable: true,
    }),
    field.text('signed_info', 'На основании', { width: 4 }),
    field.text('kp', '№ КП', { width: 3, tip: 'Коммерческое предложение' }),
    priceSection({ shown: (form) => form.text('tp') === Kind.assessment }),
    field.section('ContractTerms', {
      title: 'Оплата и срок',
      parts: [
        field.select('ctp', 'Контракт', types, { width: 3, value: '0' }),
        field.select('pay', 'Оплата', schemes, { width: 4, value: '0' }),
        field.number('prepay', 'Предоплата', { width: 3, min: 0, shown: when(isPartlyPrepaid) }),
        field.select('pay_tp', 'Единица', units, {
          width: 2,
          value: Unit.none,
          shown: when(isPartlyPrepaid),
        }),
      ],
    }),
    field.section('CTP_Params', {
      shown: when(isOneOff),
      parts: [
        field.select('cntp', 'Срок исполнения', countings, { width: 4, value: Counted.workingDays }),
        field.number('cndd', 'Дней', { width: 3, min: 0, shown: when(isCountedInDays) }),
        field.date('cndat', 'Контрольная дата', { width: 3 }),
        field.tick('cnpay', 'С момента оплаты', { shown: when(mayCountFromPayment) }),
      ],
    }),
    field.area('comment', 'Комментарий'),
    field.tick('notctrl', 'Не контролировать'),
  ],
  initial: () => ({ notctrl: data.sets.customers?.cust_cont_d_notcontr === true }),
  // A reply without an id gives undefined instead of a half-filled contract. A signer of 0, '0' or
  // null becomes an empty text, so the lookup starts blank and does not hold 0 as a chosen person.
  reads: (contract) =>
    contract.id
      ? {
          ...contract,
          tp_txt: kindName(contract.tp),
          mc_txt: '-',
          pay_txt: '-',
          signed: Number(contract.signed) || '',
        }
      : undefined,
  // Changes are followed in new and stored contracts alike; the number check and the latest
  // numbers serve new ones only. `lasts` is also called once directly, so that the hint for the
  // initial organisation appears before anyone touches the field.
  ready(dialog) {
    followChanges(dialog)
    if (!dialog.isNew) return
    dialog.on('cnum', () => checkNumber(dialog))
    dialog.on('mc', () => lasts(dialog))
    lasts(dialog)
  },
  saved: { goes: ({ id, action }) => id && action === 'add' && contractPage(id) },
})

/**
 * Keeps the prepayment's limit and the dependent fields in step with the form. The limit is set
 * once before any change, since a stored contract may already hold a percentage. The names to
 * follow are taken from the values at that moment, so a field missing from them then is not
 * followed later.
 */
function followChanges(dialog: Dialog): void {
  const limitPrepayment = () => {
    // In per cent the prepayment may not exceed 100. An empty `max` lifts the limit, so 5000 is
    // accepted in roubles.
    dialog.field<HTMLInputElement>('prepay')!.max = dialog.text('pay_tp') === Unit.percent ? '100' : ''
  }
  limitPrepayment()
  // Makes the field check its stored value against the limit.
  dialog.fill({})
  dialog.on(Object.keys(dialog.values), ({ name }) => {
    limitPrepayment()
    setFields(dialog, afterChange(name, dialog.values))
  })
}

/** Shows whether the number is taken; it can be saved even so. */
async function checkNumber(dialog: Dialog): Promise<void> {
  const uniqueContract = dialog.text('cnum').trim()
  dialog.sign('cnum', uniqueContract ? 'checking' : undefined, 'Проверка на уникальность')
  // An empty number sends no request but still passes through `latest` under the same key, and its
  // undefined reply clears the mark. With any other reply, an id means that the number is taken,
  // and a reply without one that it is free.
  const asking = uniqueContract
    ? quietly(post('customers/helper', { uniqueContract }))
    : Promise.resolve(undefined)
  const reply = await dialog.visit.latest('number', asking)
  if (reply === undefined) dialog.sign('cnum')
  else if (Number(reply?.id)) dialog.sign('cnum', 'bad', 'Номер уже есть')
  else dialog.sign('cnum', 'good', 'Номер уникальный')
}

/** Shows the latest contracts of the chosen organisation, from which the next number follows. */
async function lasts(dialog: Dialog): Promise<void> {
  // The old hint goes before the request starts, so the numbers of the previous organisation don't
  // stand beside the new one. It stays cleared if the new organisation has no contracts.
  dialog.sign('mc')
  const asking = post<{ res?: { cnum: string; dsing: string }[] }>(`${contractsPath}/lasts`, {
    mc: dialog.text('mc'),
  })
  const { res } = await dialog.visit.latest('lasts', asking)
  const lines = (res || []).map(({ cnum, dsing }) => phrase`${cnum} от ${fromDB(dsing)}`)
  if (lines.length) dialog.sign('mc', 'info', lines.join('\n'))
}

/** `params` are those of the page's address, which may come from a commercial proposal. */
export const addContract = (cid: number, params: Values) =>
  editor.open(0, { presets: { ...proposalPresets(params), cid } })

/**
 * The caller decides what follows a save; the contract's card passes its own reload.
 */
export const editContract = (id: number, onSaved: Opening['onSaved']) => editor.open(id, { onSaved })
