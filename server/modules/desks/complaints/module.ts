/*
 * Runs the complaint register for both desks. One factory builds the entity and its endpoints for
 * a desk, and the module merges the two results. Endpoints that work on an existing complaint
 * mostly load it through a shared lookup that refuses unknown ids and attaches the company's
 * settings. Registering, closing or reopening a complaint pushes a fresh open count to the
 * clients.
 */
import {
  type Block,
  type Call,
  defineModule,
  type Endpoint,
  entity,
  FileReply,
  type Firm,
  isAdministrator,
  isTicked,
  noRight,
  now,
  numberOf,
  pdf,
  Refusal,
  russianDate,
  type Sent,
  takes,
  textOf,
  word,
} from '#server/authoring.ts'
import type { DeskName } from '../codes.ts'
import { staff } from '../served/houses.ts'
import { complaintCard, complaintFields, paragraphsOf, placeOf, shortAnswer, unitsPath } from './card.ts'
import { companySettings } from './companies.ts'
import { sampleComplaints } from './samples.ts'

/**
 * Compared with `agtp`; with this value the complainant's details come from the customer fields of
 * the form.
 */
const fromCustomer = 2

/**
 * Counts the maintenance desk alone, whichever desk asks. An empty `enddat` is what makes a
 * complaint open.
 */
const openCount = (firm: Firm) =>
  [...firm.table('maintenance/complaints')].filter(({ enddat }) => !enddat).length

/**
 * Called after the table has been changed, so that the count includes the change.
 */
const announce = ({ firm, push }: Pick<Call, 'firm' | 'push'>) =>
  push({ cmd: 'complaints_info', actual: openCount(firm) })

const invalid = (field: string, mess: string) => new Refusal(400, { field, mess })

function complaintsOf(desk: DeskName) {
  const companies = companySettings(desk)

  // The `alsoTakes` names are form inputs that aren't columns; some of them are read in `saved`.
  // The `Open` tab keeps complaints without an end date, and any other tab lets everything
  // through.
  const complaints = entity({
    path: `${desk}/complaints`,
    actions: { list: 'rows', add: true },
    fields: complaintFields(desk),
    alsoTakes: [
      'ClientEmail',
      'ClientPhone',
      'ClientID',
      'agname_o',
      'phone_o',
      'tocont',
      'portalAgane',
      'add_more',
    ],
    scopes: { tab: ({ enddat }, tab) => tab !== 'Open' || !enddat },
    search: ['num', 'address_id', 'complaint', 'agname', 'phone'],
    // These columns are computed from the address at reading time, so a change of foreman there
    // shows on old complaints too. `whoresponsible`, by contrast, is stored once at registration.
    joins(complaint, firm) {
      const { citydist, short_address, foreman, mechanic } = placeOf(desk, firm, complaint)
      return { citydist, address_txt: short_address, foreman, mechanic, answercut: shortAnswer(complaint) }
    },
    joinedAs: { foreman: staff(), mechanic: staff() },
    check({ address_id, begindat }) {
      if (!address_id) throw invalid('address_id', 'Укажите адрес')
      if (!begindat) throw invalid('begindat', 'Укажите дату поступления')
    },
    saved(complaint, call) {
      const { firm, fields } = call
      const table = firm.table(`${desk}/complaints`)
      const customer = firm.captionOf('customers', numberOf(fields.ClientID))
      // The number is one above the desk's highest: with samples numbered 301 to 340 the next
      // complaint gets 341. The address's foreman becomes responsible. For a customer's complaint,
      // a typed name or phone wins over the customer's caption and `ClientPhone`.
      table.change(complaint.id, {
        num: Math.max(...[...table].map(({ num }) => Number(num))) + 1,
        whoresponsible: placeOf(desk, firm, complaint).foreman,
        ...(complaint.agtp === fromCustomer && {
          agname: textOf(fields.agname_o) || customer,
          phone: textOf(fields.phone_o) || textOf(fields.ClientPhone),
        }),
      })
      announce(call)
    },
    savedReply: ({ num }) => ({ title: `Жалоба №${num} зарегистрирована` }),
    samples: () => sampleComplaints(desk),
  })

  // Gives the complaint with its company's settings added, or refuses with 404. The company id
  // comes from the unit's `mc`; a missing unit, a missing value or 0 falls back to company 1.
  function demand(firm: Firm, id: Sent | undefined) {
    const complaint = firm.table(complaints).find(numberOf(id))
    if (!complaint) throw new Refusal(404, { title: 'Жалоба не найдена' })
    const company = Number(firm.table(unitsPath(desk)).find(complaint.lift)?.mc) || 1
    return { ...complaint, company: companies.of(firm, company) }
  }

  const answer = takes(
    [
      'id',
      'answer',
      'controlDataCH',
      'controlData',
      'newAnswerDataCH',
      'newAnswerData',
      'closeComplaint',
      'back',
    ],
    (call) => {
      const { fields, firm, uid } = call
      const { id, resptime } = demand(firm, fields.id)
      if (fields.back && !isAdministrator(firm, uid))
        throw noRight('Вернуть жалобу в работу может только администратор')
      // Closing and reopening return early, so an answer text sent along isn't stored. If both
      // flags are sent, `back` wins and the end date is cleared.
      if (fields.back || fields.closeComplaint) {
        firm.table(complaints).change(id, { enddat: fields.back ? '' : now() })
        announce(call)
        return { ok: true }
      }
      // An unticked box gives an empty string, even when a date was sent; a ticked one without a
      // date is refused.
      const dateIfTicked = (name: 'controlData' | 'newAnswerData') => {
        if (!isTicked(fields[`${name}CH`])) return ''
        if (!fields[name]) throw invalid(name, 'Укажите дату')
        return textOf(fields[name])
      }
      // Both dates are worked out before `change` is called, so a refusal leaves the record
      // untouched. Unticking the control date clears it, while an unticked new answer date keeps
      // the stored `resptime`.
      firm.table(complaints).change(id, {
        answer: textOf(fields.answer),
        controldat: dateIfTicked('controlData'),
        resptime: dateIfTicked('newAnswerData') || resptime,
      })
      return { ok: true, title: 'Ответ записан' }
    },
  )

  const sendAnswer = takes(['id', 'email'], ({ fields, firm }) => {
    const { id, answer } = demand(firm, fields.id)
    if (!textOf(fields.email).includes('@')) throw invalid('email', 'Укажите адрес почты')
    if (!answer) throw new Refusal(200, { title: 'Ошибка', mess: 'Ответ еще не подготовлен' })
    firm
      .table(complaints)
      .change(id, { comment: `Ответ отправлен ${russianDate(now())} на ${textOf(fields.email)}` })
    return { ok: true, title: 'Ответ отправлен' }
  })

  const download = takes(['id', 'type'], ({ fields, firm }) => {
    const { num, answer, company } = demand(firm, fields.id)
    // The company's closing markup and phone follow the answer, so the document takes on the
    // settings of the company serving the unit.
    const lines: Block[] = [
      { heading: `Ответ на жалобу №${num}`, level: 1 },
      ...paragraphsOf(answer),
      ...paragraphsOf(company.html),
      company.phone,
    ]
    // Any type other than `DOCX` gives a PDF.
    return fields.type === 'DOCX'
      ? new FileReply('answer.docx', word(lines))
      : new FileReply('answer.pdf', pdf(lines))
  })

  const info = takes(['id'], ({ fields, firm }) => {
    // Looks the record up directly instead of through `demand`, because an unknown id is answered
    // with an empty object here, not a 404.
    const complaint = firm.table(complaints).find(numberOf(fields.id))
    return complaint ? complaintCard(desk, firm, complaint) : {}
  })

  // The keys become the last part of each path, as in `maintenance/complaints/info`, so renaming
  // one changes the address clients call.
  const endpoints = { info, answer, sendAnswer, download, params: companies.params }
  return {
    entities: [complaints, companies.settings],
    handlers: Object.entries(endpoints).map(([name, endpoint]): [string, Endpoint] => [
      `${complaints.path}/${name}`,
      endpoint,
    ]),
  }
}

const desks = [complaintsOf('maintenance'), complaintsOf('intercom')]

export default defineModule({
  entities: desks.flatMap(({ entities }) => entities),
  handlers: Object.fromEntries(desks.flatMap(({ handlers }) => handlers)),
  // Uses the same count as the push, so the badge at sign-in and later updates agree.
  session: ({ firm }) => ({ sets: { badges: { mt_complaints: openCount(firm) } } }),
  pushesFor: { 'maintenance/complaints/list': ['complaints_info'] },
})
