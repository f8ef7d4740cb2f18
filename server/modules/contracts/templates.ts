/*
 * Keeps a firm's contract templates and turns one of them, together with the figures typed in a
 * form, into a Word file. The entity looks after the records; the handlers list them, hand out a
 * template's file, collect what the generating dialog needs and build the contract. Generation
 * reads the stored contract and template, takes the other values from the request and keeps the
 * result among the firm's files. The exchange status is all it writes back to the contract.
 */
import {
  attachmentFields,
  entity,
  type Fact,
  FileReply,
  isTicked,
  keptFile,
  listOf,
  number,
  numberOf,
  Refusal,
  russianDate,
  sampleFile,
  takes,
  text,
  textOf,
  word,
} from '#server/authoring.ts'
import { bankDetails } from '../customers/bank-details.ts'
import { counterparties } from '../customers/counterparties.ts'
import { contracts } from './contracts.ts'

export const templates = entity({
  path: 'customers/contracts/samples',
  actions: { add: true, edit: 'form' },
  alsoTakes: attachmentFields,
  fields: {
    iname: text(),
    tp: number(), // kind of assessment
    nds: number(), // VAT in per cent
    prepay: number(), // proposed advance in per cent
    extime: number(), // proposed term in days
    template: text(), // the stored file
  },
  // An upload arrives in `tmpFile` and not in `template`, so the number of files has to be checked
  // on the sent fields. Sending no file passes.
  check({ iname }, { fields }) {
    if (!iname.trim()) throw new Refusal(400, { mess: 'Укажите название шаблона', field: 'iname' })
    if (listOf(fields.tmpFile).length > 1) throw new Refusal(400, { mess: 'Шаблон состоит из одного файла' })
  },
  // Without an upload the record isn't touched, so editing a name or a percentage leaves the
  // earlier file in place.
  saved({ id }, { fields, firm }) {
    const [template] = listOf(fields.tmpFile)
    if (template) firm.table('customers/contracts/samples').change(id, { template })
  },
  samples: [
    {
      iname: 'Периодическое освидетельствование',
      tp: 1,
      nds: 0,
      prepay: 30,
      extime: 30,
      template: 'periodic.docx',
    },
    {
      iname: 'Частичное освидетельствование',
      tp: 2,
      nds: 0,
      prepay: 50,
      extime: 10,
      template: 'partial.docx',
    },
    { iname: 'Полное освидетельствование', tp: 3, nds: 20, prepay: 100, extime: 15, template: 'full.docx' },
    { iname: 'Обследование лифтов', tp: 4, nds: 20, prepay: 50, extime: 20, template: 'examination.docx' },
  ],
})

const draftInExchange = 1

const generate = takes(
  ['id', 'tp', 'RequestId', 'cname', 'fullcname', 'quan', 'price', 'avans', 'time', 'sendEdo'],
  ({ fields, firm }) => {
    const contract = firm.table(contracts).find(numberOf(fields.id))
    const template = firm.table(templates).find(numberOf(fields.tp))
    // Both records are needed: the number and date come from the contract, the service and the VAT
    // rate from the template.
    if (!contract || !template) throw new Refusal(400, { mess: 'Запись не найдена' })
    if (!template.template) throw new Refusal(400, { mess: 'У шаблона нет файла', field: 'tp' })
    // The figures are those of the request, not the template's proposals. With 3 lifts at 5000 the
    // total is 15000; a template with `nds` 20 only names the tax as included and adds nothing to
    // the sum.
    const [quan, price] = [numberOf(fields.quan), numberOf(fields.price)]
    // An empty caption drops the request's row below instead of leaving it blank.
    const request = firm.captionOf('laboratory/requests', numberOf(fields.RequestId))
    const document = word([
      { heading: `Договор № ${contract.cnum} от ${russianDate(contract.dsing)}`, level: 1 },
      ['Услуга', template.iname],
      ['Заказчик', `${textOf(fields.fullcname)} (${textOf(fields.cname)})`],
      ...(request ? [['Заявка', request] satisfies Fact] : []),
      ['Лифтов', String(quan)],
      ['Цена за лифт', `${price} руб.`],
      ['Всего', `${quan * price} руб., ${template.nds ? `в том числе НДС ${template.nds}%` : 'без НДС'}`],
      ['Аванс', `${numberOf(fields.avans)}%`],
      ['Срок выполнения', `${numberOf(fields.time)} дн.`],
    ])
    const sendEdo = isTicked(fields.sendEdo)
    // Comes after the document is built, so a refusal above leaves the contract's status as it
    // was.
    if (sendEdo) firm.table(contracts).change(contract.id, { edo_status: draftInExchange })
    return { ok: true, file: firm.files.keep('Договор.docx', document), sendEdo }
  },
)

export const templateHandlers = {
  'customers/contracts/samples/get': takes([], ({ firm }) => ({
    list: Object.fromEntries([...firm.table(templates)].map((template) => [template.id, template])),
  })),
  'customers/contracts/samples/getSample': takes(['id'], ({ fields, firm }) => {
    // An unknown id and a template with an empty `template` end in the same refusal.
    const file = firm.table(templates).find(numberOf(fields.id))?.template
    if (!file) throw new Refusal(404, { title: 'Файл не найден' })
    // When the firm's store has nothing under this name, the reply is made by `sampleFile` from
    // the name alone.
    return firm.files.read(file) ?? new FileReply(file, sampleFile(file))
  }),
  'customers/contracts/samples/info': takes(['id'], ({ fields, firm }) => {
    const contract = firm.table(contracts).shown(numberOf(fields.id))
    if (!contract) throw new Refusal(404, { mess: 'Договор не найден' })
    const cid = Number(contract.cid)
    // A contract whose counterparty isn't found still gets an answer, with the four client fields
    // undefined.
    const { cname, fullcname, phone, edo_id } = firm.table(counterparties).find(cid) ?? {}
    const bank = firm.table(bankDetails).pointingAt('cid', cid).length > 0
    return {
      samples: [...firm.table(templates)],
      contract,
      client: { cname, fullcname, phone, edo_id },
      bank,
    }
  }),
  'customers/contracts/samples/generate': generate,
  'customers/contracts/samples/download': keptFile(),
}
