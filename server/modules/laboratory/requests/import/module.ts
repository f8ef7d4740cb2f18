/*
 * Takes a workbook into a request in steps that share one stored procedure. The upload keeps the
 * file and returns the procedure's id, the check stores the column mapping and lists problems, and
 * the start reads the file again with that mapping and adds the lifts. The report of rejected rows
 * is then fetched by the id of the job. Rows are parsed anew in each step, so a check reserves
 * nothing.
 */
import {
  defineModule,
  entity,
  type Feed,
  type Firm,
  number,
  numberOf,
  Refusal,
  record,
  recordOf,
  reference,
  type Sent,
  type SentRecord,
  sheet,
  storedFile,
  takes,
  text,
} from '#server/authoring.ts'
import { fromJson } from '#server/http/fields.ts'
import { addressIdOf } from '../../../addresses/resolve.ts'
import { counterpartiesAs } from '../../../customers/counterparties.ts'
import { presentStaff } from '../../../staff/users.ts'
import { appendLifts } from '../adding.ts'
import { requestOf } from '../requests.ts'
import { sheetsOf } from '../workbook.ts'
import { faultsOf, mappingFields, type ReadRow, readRows } from './reading.ts'

const path = 'laboratory/requests/import'

const employeesOfFirm: Feed = {
  of: 'customers/users',
  takes: ['cid'],
  where: ({ cid, status }, asked) => cid === numberOf(asked.cid) && status === 0,
}

/** One uploaded workbook on its way into a request. */
const procedures = entity({
  path,
  actions: { helper: true },
  fields: {
    zid: reference('laboratory/requests'),
    file: text(),
    mapping: record(), // as the last check was sent it
    job: number(),
    report: text(), // the file that lists the rejected rows
  },
  feeds: {
    scid: counterpartiesAs('tp_sc'),
    owner: counterpartiesAs('tp_ow'),
    sip: presentStaff,
    prorab: employeesOfFirm,
    uowner: employeesOfFirm,
  },
})

const upload = takes(['cid'], async ({ fields, files: [file], firm }) => {
  const { id: zid } = requestOf(firm, fields.cid)
  if (!file) throw new Refusal(400, { title: 'Ошибка', mess: 'Файл не пришёл' })
  const sheets = await sheetsOf(file)
  // The request is stored with the file, so later steps take it from the procedure and not from
  // what is sent.
  const { id } = firm.table(procedures).add({ zid, file: firm.files.keep(file.name, file.bytes) })
  return { rid: id, list: { ...sheets } }
})

function procedureOf(firm: Firm, id: Sent | undefined) {
  // A missing procedure and a missing file end in the same refusal, since a new upload mends both.
  const procedure = firm.table(procedures).find(numberOf(id))
  const workbook = procedure && firm.files.read(procedure.file)
  if (!workbook) throw new Refusal(200, { title: 'Ошибка', mess: 'Файл не найден, загрузите его ещё раз' })
  return { ...procedure, workbook }
}

async function rowsOf(firm: Firm, { zid, workbook }: ReturnType<typeof procedureOf>, mapping: SentRecord) {
  // `elist` is the index of the chosen sheet; one that doesn't exist counts as having no rows.
  const { row = [] } = (await sheetsOf(workbook))[numberOf(mapping.elist)] ?? {}
  return readRows(firm, requestOf(firm, String(zid)), row, mapping)
}

/**
 * The notes of a rejected row are left out, as nothing of that row is imported.
 */
const problemsOf = ({ rejection, notes }: ReadRow) =>
  rejection ? [`${rejection}, строка будет пропущена`] : notes

const check = takes(mappingFields, async ({ fields, firm }) => {
  const mapping = recordOf(fromJson(fields))
  const procedure = procedureOf(firm, mapping.procedure)
  // Stored even when the check finds faults, because the start reads this mapping and tests it
  // again.
  firm.table(procedures).change(procedure.id, { mapping })
  const rows = await rowsOf(firm, procedure, mapping)
  const crit = rows.length ? faultsOf(mapping) : ['Под заголовком нет ни одной строки']
  // Faults of the mapping suppress the messages about rows, which would mostly follow from them.
  const errors = crit.length
    ? []
    : rows.flatMap((row) => problemsOf(row).map((text) => `Строка ${row.number}: ${text}`))
  // `errors` and `crit` are sent together when either holds something; otherwise the reply has
  // just the id and the count.
  return { rid: procedure.id, count: rows.length, ...((crit.length || errors.length) && { errors, crit }) }
})

/**
 * The order of the tests matters: nothing taken is an error, some rows skipped is a danger, and
 * only when all rows are taken do unread cells give a warning. With 7 of 10 rows taken the status
 * is 'danger', whatever the notes say.
 */
function outcomeOf(rows: ReadRow[], taken: ReadRow[]) {
  const imported = `Загружено лифтов: ${taken.length} из ${rows.length}.`
  if (!taken.length) return { status: 'error', mess: 'В файле нет ни одного лифта, который можно загрузить' }
  if (taken.length < rows.length)
    return { status: 'danger', mess: `${imported} Пропущенные строки перечислены в отчете.` }
  if (!taken.some(({ notes }) => notes.length)) return { status: 'finish' }
  return { status: 'warning', mess: `${imported} Нераспознанные значения остались пустыми.` }
}

const progressReports = 10

const start = takes(['rid', 'nr'], async ({ fields, firm, job }) => {
  const procedure = procedureOf(firm, fields.rid)
  const mapping = recordOf(fromJson(procedure.mapping))
  // Refuses a procedure of another request, and one that was never checked, as its mapping names
  // no columns.
  if (procedure.zid !== numberOf(fields.nr) || faultsOf(mapping).length)
    throw new Refusal(200, { title: 'Ошибка', mess: 'Файл не прошёл проверку для этой заявки' })
  const rows = await rowsOf(firm, procedure, mapping)
  const taken = rows.filter(({ rejection }) => !rejection)
  const added = taken.map(({ lift, address }) => ({ ...lift, address: addressIdOf(firm, address) }))
  // Must follow the reading of the rows, which rejects numbers already in the request. For the
  // same reason a second start finds these lifts there and rejects them.
  appendLifts(firm, procedure.zid, added)
  const rejected = rows.flatMap(({ number, address, rejection }) =>
    rejection ? [[number, address, rejection]] : [],
  )
  const report = firm.files.keep('Ошибки.xlsx', sheet([['Строка', 'Адрес', 'Причина'], ...rejected]))
  // Picks evenly spaced rows, ten at most: 95 rows give a step of 10 and ten reports, 12 rows a
  // step of 2 and six.
  const reported = rows.filter((_, place) => place % Math.ceil(rows.length / progressReports) === 0)
  // The lifts are already added at this point; the job's messages only tell of it.
  return job({
    pace: 150,
    reply(id) {
      // Ties the report to the job, whose id is all that the request for the report sends.
      firm.table(procedures).change(procedure.id, { job: id, report })
      return { ok: true, statusID: id }
    },
    reports: (id) =>
      [
        ...reported.map(({ number }) => ({ status: 'processing', count: number })),
        outcomeOf(rows, taken),
      ].map((message) => ({ cmd: 'lab_request_import', id, ...message })),
  })
})

const errors = takes(['id'], (call) => {
  const [{ report = '' } = {}] = call.firm.table(procedures).pointingAt('job', numberOf(call.fields.id))
  return storedFile(call.firm, report)
})

export default defineModule({
  entities: [procedures],
  handlers: {
    [`${path}/upload`]: upload,
    [`${path}/pre`]: check,
    [`${path}/go`]: start,
    [`${path}/errors`]: errors,
  },
})
