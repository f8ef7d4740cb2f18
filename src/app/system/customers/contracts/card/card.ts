/*
 * Draws the page of one contract. `read` turns the server's reply into a record or rejects it, and
 * that record then feeds the title, status, action buttons, warning and panels. The left column
 * shows the main facts, the ticks and the files; the right one shows the conditions and the
 * agreements. Panels that change data on the server also receive `card`, and the editor is given
 * `card.reload`, so a saved change leads to a fresh reading of the contract.
 */
import { html } from 'lit-html'
import { data } from '#lib/data/settings.ts'
import * as field from '#lib/form/fields.ts'
import { isRecord } from '#lib/form/values.ts'
import { columns, panel } from '#lib/page/panel.ts'
import { type Fact, facts, statusBadge } from '#lib/record/fact-list.ts'
import * as fact from '#lib/record/facts.ts'
import { recordFields } from '#lib/record/fields.ts'
import { type Card, recordPage } from '#lib/record/record-page.ts'
import { covers } from '#lib/session/session.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { exchangeButton } from '../../billing/on-contract.ts'
import { followOnCard } from '../../exchange/state.ts'
import { exchangeStatuses } from '../../exchange-statuses.ts'
import { ticked } from '../../flags.ts'
import { cardCrumbs, counterpartyPage } from '../../links.ts'
import { agreementList } from '../agreements/list.ts'
import { type Contract, contractsPath, flags, is, Kind, kindName, statuses } from '../contract.ts'
import { generateDocument } from '../documents/generation.ts'
import { editContract } from '../editor.ts'
import { conditionsPanel } from './conditions-panel.ts'
import './contract.css'
import { phrase } from '#lib/text/phrase.ts'
import { filesPanel } from './files-panel.ts'
import { bindingEntries, bindsLifts, requestEntries } from './menus.ts'

/**
 * Accepts an id that is a positive number or a text holding one. A record without an id gives NaN,
 * which fails the comparison just as 0 does.
 */
const isContract = (res: unknown): res is Contract => isRecord(res) && Number(res.id) > 0

/**
 * `quan` and `edo_status` may come as texts, so both are converted before the test: '0', null and
 * undefined hide the row. A status code that `exchangeStatuses` lacks is shown as the bare code.
 */
const mainFacts: Fact<Contract>[] = [
  fact.reference('cid', 'Контрагент', { text: 'cname', link: counterpartyPage('') }),
  fact.phone('phone', 'Телефон', { optional: true }),
  fact.custom('orgInf', 'Агент', ({ mc }) => data.sets.orgs?.[String(mc)]),
  fact.custom('tp', 'Вид договора', ({ tp }) => kindName(tp)),
  fact.date('dsing', 'Дата подписания'),
  fact.date('dstart', 'Действует с'),
  fact.date('dend', 'Действует по'),
  fact.number('quan', 'Кол-во лифтов', { shown: ({ quan }) => Number(quan) > 0 }),
  fact.custom(
    'edoStatus',
    'Статус в ЭДО: ',
    ({ edo_status }) => statusBadge(exchangeStatuses.get(edo_status) ?? { label: String(edo_status) }),
    { shown: ({ edo_status }) => Boolean(Number(edo_status)) },
  ),
  fact.text('comment', 'Комментарий', { optional: true }),
]

/**
 * The ticks are built from `flags`, the same list that `read` hands to `ticked`, so an entry added
 * there needs no change here. Without the right to edit contracts they are not enabled.
 */
const marks = (card: Card<Contract>) =>
  recordFields(card, {
    id: 'tpcust',
    path: `${contractsPath}/edit`,
    ticksAsNumbers: true,
    reportsFailure: true,
    parts: flags.map(([name, label]) =>
      field.tick(name, label, { width: 6, enabled: () => covers(`${contractsPath}/edit`) }),
    ),
  })

/**
 * The contract names the lift count of a request `sum`, while `requestEntries` reads `cnt`, hence
 * the renaming: a request with `sum` 3 is listed as "3 шт. от …". The 0 stands for the contract
 * itself, not one of its agreements.
 */
const requestsMenu = (contract: Contract) =>
  menuButton(
    { label: 'Заявки', icon: 'far fa-file-lines' },
    requestEntries(
      contract,
      0,
      (contract.requests || []).map(({ sum, ...request }) => ({ ...request, cnt: sum })),
    ),
  )

export default recordPage<Contract>({
  path: `${contractsPath}/info`,
  // `ticked` is spread last, so its values replace the raw ones of the same name.
  read: ({ res }) => (isContract(res) ? { ...res, ...ticked(res, flags) } : undefined),
  missing: { text: 'Договор не найден', stay: true },
  id: 'ContrInfo',
  name: 'Договор',
  icon: 'fas fa-file-contract',
  crumbs: cardCrumbs,
  parents: ({ cid, cname }) => (cname ? [{ a: counterpartyPage(cid), n: cname }] : []),
  title: ({ cnum }) => phrase`Договор № ${cnum}`,
  crumb: ({ cnum }) => phrase`№ ${cnum}` || 'Договор',
  description: ({ fullcname }) => fullcname,
  status: ({ sts }) => statuses.get(sts),
  // A condition that fails leaves `false` in the list in place of a button. Kind '30' gets both
  // menus, '10' only the requests, and '199' neither.
  actions: (contract, card) => [
    bindsLifts(contract) &&
      menuButton({ label: 'Привязанное оборудование' }, bindingEntries(contract, 0, 'in')),
    !is(contract.tp, Kind.supply) && requestsMenu(contract),
    exchangeButton(contract),
    html`<button type="button" class="btn btn-secondary" gac="${contractsPath}/samples/info" @click=${() => generateDocument(contract, card)}>
        <i class="far fa-file-word" aria-hidden="true"></i> Сформировать
      </button>
      <button type="button" id="contEdit" class="btn btn-primary" gac="${contractsPath}/edit" @click=${() => editContract(contract.id, card.reload)}>
        <i class="fas fa-pencil" aria-hidden="true"></i> Редактировать
      </button>`,
  ],
  opened: (_contract, card) => followOnCard(card),
  warnings: ({ phone }) => [!phone && 'Не указан контактный номер телефона!'],
  content: (contract, card) =>
    columns(
      [panel('', facts(contract, mainFacts), html`<hr />`, marks(card)), filesPanel(contract, card)],
      [conditionsPanel(contract, card), card.embed(agreementList(card))],
    ),
})
