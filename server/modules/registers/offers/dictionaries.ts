/*
 * Holds the small dictionaries behind commercial proposals: services, payment terms, statuses and
 * channels, along with the mail settings. They share one caption and one name check but are saved
 * by different routes: services and terms have paths of their own, while statuses and channels go
 * through a common pair that picks the table by `tp`. A single `get` handler returns the lot,
 * keyed by id.
 */
import {
  addEndpoint,
  attached,
  attachedFiles,
  changeSettings,
  type Endpoint,
  type Entity,
  editEndpoint,
  entity,
  type Firm,
  number,
  numberOf,
  Refusal,
  settingsOf,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'

export const offersPath = 'registers/offers'

/**
 * The empty `actions` stay in force for statuses and channels; services and terms override them by
 * spreading `savedAs` afterwards.
 */
const dictionary = {
  actions: {},
  caption: ({ iname }: { iname: string }) => iname,
  check({ iname }: { iname: string }) {
    // A name of spaces alone is refused too. Trimming serves the test and does not alter the
    // record.
    if (!iname.trim()) throw new Refusal(400, { mess: 'Укажите название', field: 'iname' })
  },
}

/**
 * `savedAs('pay')` gives `registers/offers/pay_add` and `registers/offers/pay_edit`.
 */
const savedAs = (name: string): Pick<Entity, 'actions' | 'paths'> => ({
  actions: { add: true, edit: 'form' },
  paths: { add: `${offersPath}/${name}_add`, edit: `${offersPath}/${name}_edit` },
})

const named = (...names: string[]) => names.map((iname) => ({ iname }))

/**
 * The files share one day, so in the samples their order in the list, not their date, tells which
 * is newer.
 */
const files = (...names: string[]) => names.map((name) => attached(name, sampleDay(-400)))

export const services = entity({
  ...dictionary,
  ...savedAs('item'),
  path: `${offersPath}/services`,
  fields: {
    iname: text(),
    nds: number(), // VAT in per cent
    tp: number(), // kind of assessment under which a contract takes the price
  },
  attachments: true,
  samples: [
    {
      iname: 'Периодическое освидетельствование лифтов',
      tp: 1,
      ufiles: files('КП на периодическое освидетельствование.docx', 'Аттестат аккредитации.pdf'),
    },
    {
      iname: 'Частичное освидетельствование лифтов',
      tp: 2,
      ufiles: files('КП на частичное освидетельствование.docx'),
    },
    {
      iname: 'Полное освидетельствование лифтов',
      tp: 3,
      nds: 20,
      ufiles: files('КП на полное освидетельствование.docx'),
    },
    {
      iname: 'Обследование лифтов',
      tp: 4,
      nds: 20,
      ufiles: files('КП на обследование.docx', 'Область аккредитации.pdf'),
    },
    { iname: 'Консультация специалиста', nds: 20 },
  ],
})

/** The newest Word file of a service is its template; the others go with mails. */
export function filesOfService(firm: Firm, id: number) {
  const service = firm.table(services.path).find(id)
  const all = service ? attachedFiles(service) : []
  // Takes the last match, so it relies on attachments being listed oldest first. The ending is
  // compared in lower case on the stored name. An older `.docx` goes to `others`; an unknown
  // service gives an empty template and no files.
  const template = all.findLast(({ file }) => file.endsWith('.docx'))?.file ?? ''
  return { template, others: all.filter(({ file }) => file !== template) }
}

export const paymentTerms = entity({
  ...dictionary,
  ...savedAs('pay'),
  path: `${offersPath}/terms`,
  fields: { iname: text() },
  samples: named(
    'Предоплата 100%',
    'Аванс 30%, остаток после подписания акта',
    'Оплата в течение 10 дней после акта',
  ),
})

/**
 * These codes are written into the samples below, where two statuses share `inForce`, so a code
 * does not identify a status.
 */
export const ListStatus = { notYetInForce: 0, inForce: 5, cancelled: 9 } as const

export const statuses = entity({
  ...dictionary,
  path: `${offersPath}/statuses`,
  fields: { iname: text(), code: number() }, // `code` is how the list shows it
  alsoTakes: ['tp'],
  // A newly added status starts with code 5.
  initially: () => ({ code: ListStatus.inForce }),
  samples: [
    { iname: 'Готовится', code: ListStatus.notYetInForce },
    { iname: 'Отправлено', code: ListStatus.inForce },
    { iname: 'Принято', code: ListStatus.inForce },
    { iname: 'Отказ', code: ListStatus.cancelled },
  ],
})

export const channels = entity({
  ...dictionary,
  path: `${offersPath}/channels`,
  fields: { iname: text() },
  alsoTakes: ['tp'],
  samples: named('Звонок', 'Сайт', 'Рекомендация', 'Тендер'),
})

/** Statuses and channels are saved by the same paths; `tp` says which is meant. */
const statusOrChannel = (endpointOf: (entity: Entity) => Endpoint): Endpoint => ({
  unknown: endpointOf(channels).unknown,
  handle(call) {
    const { tp } = call.fields
    // Refuses before choosing, because the choice below would otherwise treat a missing or
    // misspelt `tp` as a channel.
    if (tp !== 'status' && tp !== 'channel') throw new Refusal(400, { mess: 'Не указан справочник' })
    return endpointOf(tp === 'status' ? statuses : channels).handle(call)
  },
})

const firstMailSettings = {
  srv: 1,
  html: '<p>Здравствуйте!</p><p>Направляем наше коммерческое предложение. Будем рады ответить на Ваши вопросы.</p>',
}

/**
 * Read through this function so that the defaults apply wherever the settings are needed, both in
 * `get` and when a mail is sent.
 */
export const mailSettings = (firm: Firm) => settingsOf(firm, offersPath, { values: firstMailSettings })

/**
 * Objects with whole-number keys list them in ascending order, so the order of the records is not
 * kept.
 */
const byId = <R extends { id: number }>(records: Iterable<R>) =>
  Object.fromEntries([...records].map((record) => [record.id, record]))

export const dictionaryHandlers = {
  [`${offersPath}/get`]: takes([], ({ firm }) => ({
    list: byId(
      [...firm.table(services)].map((one) => ({ ...one, template: filesOfService(firm, one.id).template })),
    ),
    pay: byId(firm.table(paymentTerms)),
    status: byId(firm.table(statuses)),
    channel: byId(firm.table(channels)),
    smtp: mailSettings(firm),
  })),
  [`${offersPath}/more_add`]: statusOrChannel(addEndpoint),
  [`${offersPath}/more_edit`]: statusOrChannel(editEndpoint),
  [`${offersPath}/smtp_sett`]: takes(['srv', 'html'], ({ fields: { srv, html }, firm }) => {
    // Each setting is changed only if it was sent, so saving the server leaves the text alone. An
    // empty `html` still counts as sent and replaces the text.
    if (srv !== undefined) changeSettings(firm, offersPath, { srv: numberOf(srv) })
    if (html !== undefined) changeSettings(firm, offersPath, { html: textOf(html) })
    return { ok: true }
  }),
}
