import { date, entity, type Firm, number, Refusal, reference, text, type Values } from '#server/authoring.ts'
import { settingOf } from '../settings/module.ts'
import { notReturned, sampleIssues, samplePlaces } from './samples.ts'

/** Where an instrument can be when nobody has it. */
export const places = entity({
  path: 'laboratory/measuring/places',
  actions: {},
  fields: { title: text() },
  samples: samplePlaces,
})

export const holderName = (dto: number, firm: Firm) =>
  firm.captionOf(places.path, dto) || firm.captionOf('system/users', dto)

type Issue = { mid: number; dto: number; dplace: string; eplace: string }

const isOpen = ({ eplace }: Issue) => !eplace || eplace === notReturned

export const covers = (issue: Issue, day: string) =>
  issue.dplace <= day && (isOpen(issue) || day <= issue.eplace)

export function checkIssue({ mid, dto, dplace, eplace }: Issue): void {
  if (!mid) throw new Refusal(400, { mess: 'Укажите средство измерения', field: 'mid' })
  if (!dto) throw new Refusal(400, { mess: 'Укажите ответственное лицо', field: 'dto' })
  if (eplace && eplace < dplace)
    throw new Refusal(400, { mess: 'Возврат не может быть раньше передачи', field: 'eplace' })
}

const isPlace = (dto: number, firm: Firm) => firm.table(places).find(dto) !== undefined

/** A new holder ends the earlier one's time, unless the laboratory lets its staff share an instrument. */
export function withdrawFromOthers(issue: Issue & { id: number }, firm: Firm): void {
  if (!isOpen(issue)) return
  const isShared = settingOf(firm, 'mes_many_user') && !isPlace(issue.dto, firm)
  const table = firm.table(issues)
  for (const other of table.pointingAt('mid', issue.mid)) {
    const stays =
      other.id === issue.id || other.dplace > issue.dplace || (isShared && !isPlace(other.dto, firm))
    if (isOpen(other) && !stays) table.change(other.id, { eplace: issue.dplace })
  }
}

/** Whether none of the staff has the instrument on a day. */
export function isFreeOn(instrument: number, day: string, firm: Firm): boolean {
  const held = firm.table(issues).pointingAt('mid', instrument)
  return held.every((issue) => isPlace(issue.dto, firm) || !covers(issue, day))
}

/** An instrument was handed to a place or to one of the staff. */
export const issues = entity({
  path: 'laboratory/measuring/replace',
  actions: { list: 'rows', info: 'bare', add: true, edit: 'form', helper: true },
  paths: { helper: 'laboratory/measuring/place/hint' },
  engineerMay: ['read'],
  fields: {
    mid: reference('laboratory/measuring'),
    dto: number(), // the holder: the id of a place or of an employee
    dplace: date(), // handed over on
    eplace: date(), // returned on; empty or 2099-12-31 until then
    comment: text(),
  },
  joins({ mid, dto }, firm) {
    const instrument: Values = firm.table('laboratory/measuring').find(mid) ?? {}
    const { invn = '', tp, title = '', model = '', znum = '' } = instrument
    const name = firm.captionOf('laboratory/measuring/types', Number(tp))
    const place = holderName(dto, firm)
    return { invn, name, title, model, znum, place, dto_txt: place }
  },
  // The select of holders sends no `input`.
  feeds: { '': { of: [places.path, 'system/users'] } },
  check: checkIssue,
  saved: (issue, { firm }, before) => before ?? withdrawFromOthers(issue, firm),
  samples: sampleIssues,
})

/** Who has an instrument now; there may be several. */
export const holderOf = (instrument: number, firm: Firm) =>
  firm
    .table(issues)
    .pointingAt('mid', instrument)
    .filter(isOpen)
    .map(({ dto }) => holderName(dto, firm))
    .join(', ')
