/*
 * Joins proposals and their dictionaries into one module and adds the steps that work on a saved
 * proposal: printing it, mailing it, fetching its files and turning it into a client. Those that
 * start from a proposal load it through `stored`, which refuses an unknown id, and take the rest
 * from the service it refers to.
 */
import {
  attachedFiles,
  type Block,
  defineModule,
  type Fact,
  FileReply,
  type Firm,
  numberOf,
  pdf,
  type RecordOf,
  Refusal,
  russianDate,
  type Sent,
  sampleFile,
  takes,
  textOf,
  word,
} from '#server/authoring.ts'
import { counterparties } from '../../customers/counterparties.ts'
import { headOf } from '../../customers/employees.ts'
import { importOne } from '../../customers/import.ts'
import { noAccess } from '../../customers/samples.ts'
import {
  channels,
  dictionaryHandlers,
  filesOfService,
  mailSettings,
  offersPath,
  paymentTerms,
  services,
  statuses,
} from './dictionaries.ts'
import { offers, titleOf } from './offers.ts'

/**
 * Callers can use the result without a test for absence, since a missing proposal ends the request
 * with 404.
 */
function stored(firm: Firm, id: Sent | undefined) {
  const offer = firm.table(offers).find(numberOf(id))
  if (!offer) throw new Refusal(404, { title: 'Ошибка', mess: 'Запись не найдена' })
  return offer
}

const getFile = takes(['id', 'type'], ({ fields: { id, type }, firm }) => {
  const offer = stored(firm, id)
  const { cname, item, address, quan, uprice, pay, offer_period } = offer
  if (type !== 'pdf' && type !== 'docx') throw new Refusal(400, { mess: 'Неизвестный вид документа' })
  // The template only has to exist: the document is built from the facts below, not from its
  // content.
  if (!filesOfService(firm, item).template) throw new Refusal(404, { mess: 'У услуги нет шаблона' })
  const nds = firm.table(services).find(item)?.nds
  // The sum is rounded to kopecks and the unary plus drops trailing zeros: 3 x 1500.5 prints as
  // 4501.5, not 4501.50. A service with no rate or a rate of 0 prints as `без НДС`.
  const facts: Fact[] = [
    ['Кому', cname],
    ['Услуга', firm.captionOf(services.path, item)],
    ['Адрес', address],
    ['Количество и цена', `${quan} x ${uprice} руб.`],
    ['Сумма', `${+(quan * uprice).toFixed(2)} руб., ${nds ? `в том числе НДС ${nds}%` : 'без НДС'}`],
    ['Условия оплаты', firm.captionOf(paymentTerms.path, pay)],
    ['Действует до', russianDate(offer_period)],
  ]
  // Rows with an empty value, such as a missing address, are left out of the document.
  const lines: Block[] = [{ heading: titleOf(offer), level: 1 }, ...facts.filter(([, value]) => value)]
  return new FileReply(`КП.${type}`, type === 'pdf' ? pdf(lines) : word(lines))
})

/** Proposals and services share the path, so a file is found by its stored name alone. */
const download = takes(['id', 'file', 'mini'], ({ fields, firm }) => {
  const found = [...firm.table(offersPath), ...firm.table(services.path)]
    .flatMap(attachedFiles)
    .find(({ file }) => file === textOf(fields.file))
  if (!found) throw new Refusal(404, { title: 'Файл не найден' })
  // A listed file whose bytes are not stored is answered with a sample made for its name.
  return new FileReply(found.name, firm.files.read(found.file)?.bytes ?? sampleFile(found.file))
})

/** Nothing is really sent: a mail counts as sent if it has an address and a mail server. */
const sendMail = takes(
  ['id', 'email', 'subject', 'message', 'add_word', 'add_pdf', 'ufiles', 'sysfiles'],
  ({ fields, firm }) => {
    // Called for its refusal alone; the proposal itself is not used further.
    stored(firm, fields.id)
    if (!textOf(fields.email).includes('@'))
      throw new Refusal(400, { mess: 'Укажите адрес получателя', field: 'email' })
    // An unknown mail server gives `ok: false` rather than an error.
    return { ok: Boolean(firm.table('system/sys/smtp').find(Number(mailSettings(firm).srv))) }
  },
)

/** The counterparty for the recipient: a known one, one from the state register, or one made from the proposal. */
function recipientOf(firm: Firm, offer: RecordOf<typeof offers.fields>): number {
  const { cname, inn, phone, email } = offer
  const table = firm.table(counterparties)
  // A function and not a value, because it runs again after the import, which may have added the
  // counterparty. With an `inn` the name is ignored; without one the trimmed name must match
  // exactly.
  const find = () => [...table].find((one) => (inn ? one.inn === inn : one.cname === cname.trim()))?.id
  if (inn && !find()) importOne(firm, inn, { tp_zk: 1, phone, email })
  const known = find()
  if (known) return known
  const name = cname.trim()
  // Reached when there is no `inn` and no namesake, or when the import left nothing to find.
  const { id } = table.add({ cname: name, fullcname: name, inn, phone, email, tp_zk: 1, kv_ac: noAccess })
  const { rep_fio: ceo, rep_fname: fname, rep_rname: rname, rep_oname: oname, rep_post: funct } = offer
  // The head is written in a second step because `headOf` needs the id that `add` has just given.
  table.change(id, headOf(firm, id, { ceo, fname, rname, oname, funct, gender: String(offer.rep_gender) }))
  return id
}

const addClient = takes(['id'], ({ fields, firm }) => {
  const offer = stored(firm, fields.id)
  // A service without a kind of assessment, like the sample consultation, yields neither `tp` nor
  // `price`, as spreading a falsy value adds nothing. The quantity and the proposal's id are
  // returned regardless.
  const tp = firm.table(services).find(offer.item)?.tp
  return {
    cid: recipientOf(firm, offer),
    ...(tp && { tp, price: offer.uprice }),
    quan: offer.quan,
    kp: offer.id,
  }
})

/**
 * Mailing and `add_client` are absent from `engineerMay`, which names just reading the
 * dictionaries, printing and downloading.
 */
export default defineModule({
  entities: [offers, services, paymentTerms, statuses, channels],
  handlers: {
    ...dictionaryHandlers,
    [`${offersPath}/getFile`]: getFile,
    [`${offersPath}/download`]: download,
    [`${offersPath}/sendMail`]: sendMail,
    [`${offersPath}/add_client`]: addClient,
  },
  engineerMay: { [`${offersPath}/get`]: [], [`${offersPath}/getFile`]: [], [`${offersPath}/download`]: [] },
})
