/*
 * Marks invoices as paid from a bank statement, either automatically or by a user's choice, and
 * keeps the settings of the automatic import. An import without an action reads the file, books
 * each payment and stores the outcome under the job's id; the 'result' action fetches it by that
 * id. Any other action records the matches made by hand and leaves a note for each, which book
 * checks first at later imports.
 */
import {
  type Call,
  changeSettings,
  type Firm,
  isoDate,
  isRecord,
  numberOf,
  Refusal,
  recordOf,
  takes,
  textOf,
} from '#server/authoring.ts'
import { invoices } from './documents.ts'
import { linesOf, totalOf } from './lines.ts'

type Payment = { num: string; date: string; sum: number; cname: string; inn: string; purpose: string }

function decoded(bytes: Buffer): string {
  const text = bytes.toString()
  // Bytes that are not valid UTF-8 decode to the replacement character, and then the file is read
  // again as windows-1251.
  return text.includes('\uFFFD') ? new TextDecoder('windows-1251').decode(bytes) : text
}

/** A statement is lines of `name=value`, with a section for each payment order. */
function paymentsIn(bytes: Buffer): Payment[] {
  // What precedes the first marker is the file's head; every later piece is one payment order.
  const [head = '', ...sections] = decoded(bytes).split('СекцияДокумент=')
  if (!head.includes('1CClientBankExchange'))
    throw new Refusal(200, { title: 'Файл не принят', mess: 'Это не выписка банка в формате 1С' })
  return sections.map((section) => {
    // The equals sign keeps 'Плательщик' from matching the line of 'ПлательщикИНН'. A missing name
    // gives an empty string.
    const value = (name: string) => new RegExp(`^${name}=(.*)`, 'm').exec(section)?.[1]?.trim() ?? ''
    return {
      num: value('Номер'),
      date: value('Дата'),
      sum: numberOf(value('Сумма')),
      cname: value('Плательщик'),
      inn: value('ПлательщикИНН'),
      purpose: value('НазначениеПлатежа'),
    }
  })
}

/** A payment that was matched by hand is recognised at the next import. */
const matchNote = (num: string, date: string) => `payment ${num} ${date}`

/** A payment settles the invoice that it names, if it is the payer's and the sum is complete. */
function book(firm: Firm, { num, date, sum, inn, purpose }: Payment): 'new' | 'old' | 'error' {
  if (firm.note(matchNote(num, date))) return 'old'
  // Takes the word after the mention of an invoice: 'Оплата по счету № 15, без НДС' gives '15',
  // since a space or comma ends it.
  const named = /сч[её]т\S*\s*№?\s*([^\s,]+)/i.exec(purpose)?.[1]
  const invoice = [...firm.table(invoices)].find(
    (one) =>
      one.i_num === named &&
      firm.table('customers').find(one.cid)?.inn === inn &&
      totalOf(linesOf(one)) === sum,
  )
  if (!invoice) return 'error'
  // An invoice that is already paid keeps its first payment date.
  if (invoice.paid) return 'old'
  firm.table(invoices).change(invoice.id, { paid: isoDate(date) })
  return 'new'
}

function startImport({ files: [file], firm, job }: Pick<Call, 'files' | 'firm' | 'job'>) {
  if (!file) throw new Refusal(200, { title: 'Ошибка', mess: 'Файл не пришёл' })
  const result: Record<ReturnType<typeof book>, { info: Payment }[]> = { new: [], old: [], error: [] }
  for (const info of paymentsIn(file.bytes)) result[book(firm, info)].push({ info })
  // The payments are booked by now; the job only stores the outcome and reports its progress.
  return job({
    reply: (id) => ({ id }),
    reports(id) {
      // The note has to be written before 'finish' is reported, because the client then asks for
      // the result by this id.
      firm.writeNote(`bank import ${id}`, result)
      return ['work', 'finish'].map((status) => ({
        cmd: 'customers_invoice_importBank',
        data: { status, id },
      }))
    },
  })
}

export const importBank = takes(['id', 'action', 'invoice', 'num', 'date'], (call) => {
  const { fields, firm } = call
  if (!fields.action) return startImport(call)
  if (fields.action === 'result') {
    const result = firm.note(`bank import ${fields.id}`)
    if (!result) throw new Refusal(404, { title: 'Ошибка', mess: 'Импорт не найден' })
    return result
  }
  // Rows of invoice, num and date share the key n. A payment with no invoice chosen has no
  // positive id and is skipped.
  const chosen = Object.entries(recordOf(fields.invoice)).filter(([, id]) => numberOf(id) > 0)
  if (!chosen.length)
    throw new Refusal(400, { title: 'Ошибка', mess: 'Выберите счет хотя бы для одного платежа' })
  for (const [n, id] of chosen) {
    const [num, date] = [textOf(recordOf(fields.num)[n]), textOf(recordOf(fields.date)[n])]
    firm.table(invoices).change(numberOf(id), { paid: isoDate(date) })
    firm.writeNote(matchNote(num, date), numberOf(id))
  }
  return { ok: true, mess: `Отмечено счетов: ${chosen.length}` }
})

/**
 * A type that is absent here, such as 0, needs no source.
 */
const sourceNeeds: Record<string, 'mailbox' | 'folder'> = { 1: 'mailbox', 2: 'folder' }

export const autoImportActions = {
  importBank_params: takes(['action'], ({ firm }) => {
    const stored = firm.note('automatic import')
    return isRecord(stored) ? stored : { type: 0 }
  }),
  importBank_save: takes(['action', 'type', 'mailbox', 'sender', 'folder', 'notify'], ({ fields, firm }) => {
    const [type, notify] = [numberOf(fields.type), numberOf(fields.notify)]
    const needed = sourceNeeds[type]
    if (needed && !fields[needed])
      throw new Refusal(400, { mess: 'Укажите, откуда брать выписки', field: needed })
    firm.writeNote('automatic import', {
      type,
      mailbox: textOf(fields.mailbox),
      sender: textOf(fields.sender),
      folder: textOf(fields.folder),
      notify: notify || '',
      notify_txt: firm.captionOf('system/users', notify),
    })
    // The module setting mirrors the stored type: 0 turns the automatic import off.
    changeSettings(firm, 'customers', { autoImportBankReport: type !== 0 })
    return { ok: true }
  }),
}
