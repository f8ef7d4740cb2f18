/*
 * Describes the counterparty's card: the reply is checked and its role flags prepared, and the
 * resulting record then feeds the title, facts, side panel and tabs. Edits reach the card by
 * different routes. The marks are fields bound to the record, the change dialog announces a save
 * through `changeSaved`, and the Korvim dialog calls the card's reload directly. A link with an
 * `action` in its query also starts a new contract or request once the card is open.
 */
import { html, nothing } from 'lit-html'
import { addRequest, requestsOfCounterparty } from '#app/laboratory/requests/public.ts'
import { data, isOn } from '#lib/data/settings.ts'
import * as field from '#lib/form/fields.ts'
import { isRecord, isTickBox } from '#lib/form/values.ts'
import { panel } from '#lib/page/panel.ts'
import { type Fact, facts } from '#lib/record/fact-list.ts'
import * as fact from '#lib/record/facts.ts'
import { recordFields } from '#lib/record/fields.ts'
import { type Card, listTab, recordPage } from '#lib/record/record-page.ts'
import { dropQuery } from '#lib/routes.ts'
import { covers } from '#lib/session/session.ts'
import { bankDetails } from '../bank/details.ts'
import { acts } from '../billing/acts.ts'
import { invoices } from '../billing/invoices.ts'
import { ofCounterparty } from '../billing/list.ts'
import { addContract } from '../contracts/editor.ts'
import { contractsOfCounterparty } from '../contracts/register.ts'
import { EditDeclination } from '../employees/declension.ts'
import { employees } from '../employees/list.ts'
import { changeEdo } from '../exchange/participant.ts'
import { syncParams } from '../exchange/sync-params.ts'
import { ticked } from '../flags.ts'
import { cardCrumbs, registerPage } from '../links.ts'
import { fullNameOf } from '../suggestions/fields.ts'
import { checkButton } from '../suggestions/party-summary.ts'
import { changeSaved, changesedit, history } from './changes.ts'
import { type Counterparty, codeLabels, roles, roleTicks } from './counterparty.ts'

export default recordPage<Counterparty>({
  path: 'customers/info',
  // A reply without a usable id becomes undefined, the case that `missing` describes. The prepared
  // role flags are spread last so that they replace the raw ones.
  read: ({ res }) => (isCounterparty(res) ? { ...res, ...ticked(res, roles) } : undefined),
  missing: { text: 'Контрагент не найден', goTo: registerPage },
  id: 'list-tinfo',
  name: 'Контрагент',
  icon: 'fas fa-briefcase',
  crumbs: cardCrumbs,
  title: ({ cname }) => cname,
  description: ({ fullcname }) => fullcname,
  // `changesedit` gets no entry id here, so it falls back to 0 and opens a new entry instead of a
  // stored one.
  actions: (firm) =>
    html`${checkButton(firm)}
      <button type="button" class="btn btn-primary" gac="customers/changes/add" @click=${() => changesedit(firm.id)}>
        <i class="fas fa-pencil" aria-hidden="true"></i> Изменить данные
      </button>`,
  // `test` may be null or absent; both give an empty list and therefore no mark.
  warnings: ({ test }) => [changeMark(Object.keys(test || {}))],
  facts: [
    fact.text('inn', 'ИНН'),
    fact.text('kpp', 'КПП', { optional: true }),
    fact.text('ogrn', 'ОГРН'),
    fact.custom('ceo', 'Руководитель', head),
    fact.text('address', 'Юр.Адрес'),
    fact.text('faddress', 'Фактический адрес', { shown: ({ address, faddress }) => faddress !== address }),
    fact.phone('phone', 'Телефон'),
    fact.email('email', 'Email'),
    fact.text('comment', 'Комментарий', { optional: true }),
  ],
  aside: (firm, opened) =>
    panel({ id: 'tpcust' }, marks(opened), html`<hr />`, facts(firm, connections(opened))),
  // Requests, acts and invoices are bound to this id here, while the contracts list takes the id
  // from the page's params by itself.
  tabs: ({ id }, opened) => [
    listTab('Договоры', contractsOfCounterparty, opened, {
      param: 'contracts',
      access: 'customers/contracts/list',
    }),
    listTab('Сотрудники', employees, opened, { param: 'users', access: 'customers/users/list' }),
    listTab('Заявки', requestsOfCounterparty(id), opened, {
      param: 'requests',
      access: 'laboratory/requests/list',
    }),
    listTab('Акты', ofCounterparty(acts, id), opened, { param: 'acts', access: 'customers/acts/list' }),
    listTab('Счета', ofCounterparty(invoices, id), opened, {
      id: 'list-invoice',
      param: 'invoices',
      access: 'customers/invoice/list',
    }),
    listTab('Банковские реквизиты', bankDetails, opened, {
      param: 'bank',
      access: 'customers/banks_details/list',
    }),
    listTab('История изменений', history, opened, { param: 'changes', access: 'customers/changes/list' }),
  ],
  // The reload is subscribed together with the visit it belongs to. The query is dropped before a
  // dialog opens, so that loading the address again does not repeat the action; `addContract`
  // still receives the params, which carry the proposal's values.
  opened({ id }, { visit, reload }) {
    changeSaved.on(reload, visit)
    const { params } = visit
    if (params.action) dropQuery()
    if (params.action === 'addAgree') addContract(id, params)
    if (params.action === 'addRequest') addRequest({ cid: id })
  },
})

/**
 * `Number` lets the id be a number or a numeric string. Zero, negative and missing ids fail, the
 * last because NaN is not above 0.
 */
const isCounterparty = (res: unknown): res is Counterparty => isRecord(res) && Number(res.id) > 0

/**
 * Adds the head and the name to the statistical codes. A changed field without a label here is not
 * named in the mark.
 */
const changeLabels = new Map(
  Object.entries({ ceo: 'руководитель', cname: 'название организации', ...codeLabels }),
)

/**
 * For `ceo`, `okpo` and `kpp` the text reads «руководитель, ОКПО», as `kpp` has no label and
 * `flatMap` drops it. With `kpp` alone the mark still appears, but without the colon and names. An
 * empty list gives false.
 */
function changeMark(changed: string[]) {
  const names = changed.flatMap((name) => changeLabels.get(name) ?? []).join(', ')
  return (
    changed.length > 0 &&
    html`<b class="newChange" title=${names}>У контрагента есть изменения</b>${names && `: ${names}`}`
  )
}

/**
 * The name becomes a button for its declension only when there is an employee id above 0 to open;
 * otherwise it stays plain text. With neither name nor position the result is falsy, so there is
 * no markup to show.
 */
function head(firm: Counterparty) {
  const { ceo, funct } = firm
  const name = fullNameOf(firm)
  const declension = html`<button
    type="button"
    class="pardon btn btn-link p-0 border-0 text-start"
    title="Склонение по падежам"
    @click=${() => EditDeclination(Number(ceo))}
  >${name}</button>`
  return (
    (name || funct) &&
    html`${name && Number(ceo) > 0 ? declension : name}${funct ? html`<div class="text-secondary">${funct}</div>` : nothing}`
  )
}

const sharedWithKorvim = [
  { value: '1', label: 'Закрыт' },
  { value: '2', label: 'Протоколы' },
  { value: '3', label: 'Все документы' },
]

const marks = (opened: Card<Counterparty>) =>
  recordFields(opened, {
    id: 'CounterpartyMarks',
    path: 'customers/edit',
    ticksAsNumbers: true,
    reportsFailure: true,
    parts: [
      field.section('CounterpartyRoles', {
        // The access is asked for in a function, so it is looked up when the section needs it and
        // not when the module loads.
        enabled: () => covers('customers/edit'),
        parts: [
          ...roleTicks(6),
          field.tick('track', 'Контроль'),
          field.radios('kv_ac', 'Доступ контрагента через Korvim', sharedWithKorvim, { inRow: true }),
        ],
      }),
    ],
    // The tick is taken back only if the reply blames `track` and that is the control that failed.
    // Other failures leave the control as it is. `isTickBox` also narrows the type so that
    // `checked` exists.
    failed(control, reply) {
      if (reply?.fields === 'track' && control.name === 'track' && isTickBox(control)) control.checked = false
    },
  })

/**
 * `opacity-100` keeps the green or red readable, because Bootstrap fades disabled buttons. Passing
 * `nothing` leaves the `title` attribute out altogether when there is no tip.
 */
const connection = (isConnected: boolean, label: string, access: string, open: () => unknown, tip?: string) =>
  html`<button
    type="button"
    class="btn btn-link p-0 border-0 text-start align-baseline opacity-100 ${isConnected ? 'text-success' : 'text-danger'}"
    title=${tip ?? nothing}
    ?disabled=${!covers(access)}
    @click=${open}
  >${label}</button>`

/**
 * Takes the opened card because both dialogs started from these facts have to act on it after a
 * change.
 */
const connections = (opened: Card<Counterparty>): Fact<Counterparty>[] => [
  fact.custom(
    'korVimSync',
    'Организация',
    ({ id, sync_tp }) => {
      // Accepts 1 as a number or as a string. A null counts as not connected and is still shown,
      // whereas an undefined `sync_tp` hides the fact.
      const isConnected = Number(sync_tp) === 1
      const open = () => syncParams.open(id, { onSaved: opened.reload })
      return isConnected
        ? connection(true, 'подключена к Korvim', 'customers/sync', open)
        : html`${connection(false, 'не подключена', 'customers/sync', open)} <span class="text-danger fw-medium">к Korvim</span>`
    },
    { shown: ({ sync_tp }) => sync_tp !== undefined },
  ),
  fact.custom(
    'edo',
    'ЭДО',
    ({ id, edo_id, edo_operator }) =>
      html`<span class="edo">${connection(
        Boolean(edo_id),
        edo_id ? `подключен к ${edo_operator}` : 'не подключен',
        'customers/sbis',
        () => changeEdo(id, opened),
        edo_id ? `Идентификатор участника ЭДО: ${edo_id}` : undefined,
      )}</span>`,
    { shown: () => isOn(data.sets.customers?.sbis) },
  ),
]
