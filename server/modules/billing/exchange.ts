/*
 * Plays the operator for electronic document exchange. Connecting an account writes a note and
 * turns on the `sbis` setting, without which `operator` refuses to work. A customer also needs an
 * exchange id, chosen through `changeParticipant`, before documents can go to it. `send` then
 * marks a document as draft or sent, and a later status request turns sent into signed. Changed
 * documents go back as fresh rows of their list.
 */
import { randomUUID } from 'node:crypto'
import {
  changedSettings,
  changeSettings,
  type Endpoint,
  type Firm,
  isRecord,
  isTicked,
  numberOf,
  pdf,
  Refusal,
  type Row,
  type Sent,
  storedFile,
  takes,
  textOf,
  today,
} from '#server/authoring.ts'
import { namesBesides } from '#server/engine/definition/takes.ts'
import { detailsOf } from '../customers/changes.ts'
import { invoices, rowsOf } from './documents.ts'
import { idsIn } from './issuing.ts'
import { printed } from './printing.ts'

const Exchange = { draft: 1, sent: 2, signed: 5 }

const paths: Record<string, string> = {
  act: 'customers/acts',
  invoice: 'customers/invoice',
  contract: 'customers/contracts',
}

const refusal = (mess: string, field?: string) => new Refusal(400, { title: 'Ошибка ЭДО', mess, field })

/**
 * Gives undefined when no account is connected, which callers test for.
 */
function accountOf(firm: Firm) {
  const account = firm.note('exchange account')
  return isRecord(account) ? account : undefined
}

/** The stand-in's operator takes any login with a password, and keeps no password. */
export const accountActions = {
  sbis_settings: takes(['action'], ({ firm }) => {
    const account = accountOf(firm)
    // `pwd: true` only tells that a password was given; the password itself isn't in the note.
    return account ? { ...account, pwd: true, account: firm.captionOf('system/sys/orgs', 1) } : { login: '' }
  }),
  sbis_connect: takes(['action', 'login', 'pwd'], ({ fields, firm }) => {
    if (!fields.login) throw refusal('Укажите логин', 'login')
    if (!fields.pwd) throw refusal('Укажите пароль', 'pwd')
    firm.writeNote('exchange account', { login: textOf(fields.login) })
    // The note and this setting belong together: `operator` looks at the setting, `send` at the
    // note.
    changeSettings(firm, 'customers', { sbis: true })
    return { ok: true }
  }),
  sbis_change: takes(['action', 'pwd', 'responsible', 'asDraft'], ({ fields, firm }) => {
    const responsible = numberOf(fields.responsible)
    // The old note is spread first, since writing replaces it and the login would be lost.
    firm.writeNote('exchange account', {
      ...accountOf(firm),
      responsible: responsible || '',
      responsible_txt: firm.captionOf('system/users', responsible),
      asDraft: isTicked(fields.asDraft),
    })
    return { ok: true, wasEdit: true }
  }),
  sbis_remove: takes(['action'], ({ firm }) => {
    firm.writeNote('exchange account', undefined)
    changeSettings(firm, 'customers', { sbis: false })
    return { ok: true }
  }),
}

function found(firm: Firm, path: string | undefined, id: Sent | undefined): Row {
  // An unknown document type arrives as an empty path and is refused before a table is looked up.
  const record = path && firm.table(path).find(numberOf(id))
  if (!record) throw refusal('Запись не найдена')
  return record
}

function participantsOf({ inn, kpp, edo_id }: Row) {
  const entry = (prefix: string, operator: string, state: string, isMain: boolean, comment = '') => ({
    ИдентификаторУчастника: `${prefix}-${inn}-${kpp || '000000000'}`,
    Оператор: { Название: operator },
    СостояниеПодключения: { Код: state },
    Комментарий: comment,
    Основной: isMain ? 'Да' : 'Нет',
    Роуминг: isMain ? 'Нет' : 'Да',
  })
  const entries = [
    entry('2XX', 'ООО «Документ-Онлайн»', '0', true),
    entry('2YY', 'АО «Деловая почта»', '1', false, 'Договор с оператором расторгнут'),
  ]
  // The participant ids are built from the INN, so a customer without one has no entries to choose
  // from.
  return { Идентификатор: inn ? entries : [], edo: edo_id }
}

function send(firm: Firm, path: string, { id, cid, edo }: Row) {
  if (!firm.table('customers').find(Number(cid))?.edo_id) throw refusal('ЭДО с контрагентом не настроен')
  // With `asDraft` the document stops at draft, and a status request won't sign it.
  const edo_status = accountOf(firm)?.asDraft ? Exchange.draft : Exchange.sent
  // Sending again keeps the exchange id from the first time, so it goes on naming the same
  // document.
  firm.table(path).change(id, { edo_status, edo: edo || randomUUID() })
}

/** An act's invoice, or an invoice's act, unless it is signed already. */
function sendPaired(firm: Firm, type: Sent | undefined, document: Row) {
  const path = paths[type === 'act' ? 'invoice' : 'act']!
  // The link is stored only on the invoice, in `act`. From an act it has to be searched backwards,
  // and the first invoice found is taken.
  const id = type === 'act' ? firm.table(invoices).pointingAt('act', document.id)[0]?.id : document.act
  const paired = firm.table(path).find(Number(id))
  // Sending a signed document would set it back to sent, so it is skipped.
  if (paired && paired.edo_status !== Exchange.signed) send(firm, path, paired)
}

export const operator = takes(
  ['action', 'id', 'type', 'double', 'row', 'list', 'file'],
  ({ fields, firm }) => {
    const { action, id, type, file } = fields
    if (!changedSettings(firm, 'customers').sbis) throw refusal('Оператор ЭДО не подключен')
    // Here `id` is a customer's, not a document's, so this must come before the lookup by type.
    if (action === 'listEDO') return participantsOf(found(firm, 'customers', id))
    if (file) return storedFile(firm, textOf(file))
    const path = paths[textOf(type)] ?? ''
    if (action === 'download') {
      const name = 'Документы ЭДО.pdf'
      // The printed documents are stored as one file, and the caller gets its key to fetch it with
      // `file` in another request.
      return { file: firm.files.keep(name, pdf(printed(firm, path, idsIn(fields.list)))), name }
    }
    const document = found(firm, path, id)
    if (action === 'sendDocument') {
      send(firm, path, document)
      if (isTicked(fields.double)) sendPaired(firm, type, document)
    } else if (action !== 'statusDocument') throw refusal('Неизвестное действие')
    // By the next request for the status, the counterparty has signed everything it was sent.
    else if (document.edo_status === Exchange.sent)
      firm
        .table(path)
        .change(document.id, { edo_status: Exchange.signed, ...(type === 'act' && { signed: 1 }) })
    // The row is read again after the change, so it shows the new status.
    return { rows: rowsOf(firm, path, [document.id]) }
  },
)

/** Adds the choice to the counterparty's history. */
export const changeParticipant: Endpoint = {
  // The form sends numbered fields and the number chosen: with `edo_num` 2, `edo_id_2` and
  // `edo_name_2` are used. With 0 and no fields of that number, the exchange id is emptied, and
  // `send` refuses this customer from then on.
  handle({ fields, firm }) {
    const counterparty = found(firm, 'customers', fields.id)
    const cid = counterparty.id
    const chosen = numberOf(fields.edo_num)
    const edo_operator = textOf(fields[`edo_name_${chosen}`])
    firm.table('customers').change(cid, { edo_id: textOf(fields[`edo_id_${chosen}`]), edo_operator })
    // The history entry holds the customer's details along with the choice; `cid`, date and
    // comment come last, so they win over details of the same name.
    const { id } = firm.table('customers/changes').add({
      ...detailsOf(counterparty),
      cid,
      dchange: today(),
      comment: chosen ? `ЭДО: ${edo_operator}` : 'ЭДО отключен',
    })
    return { ok: true, id, rows: rowsOf(firm, 'customers/changes', [id]) }
  },
  // The numbered names can't be listed beforehand, so they are matched by pattern: `edo_id_3`
  // passes, `edo_id_x` is reported.
  unknown: ({ fields }) =>
    namesBesides(['id', 'edo_num'], fields)
      .filter((name) => !/^edo_(id|name)_\d+$/.test(name))
      .map((name) => `field "${name}" of the participant choice`),
}
