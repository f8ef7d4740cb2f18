import { date, entity, type Firm, number, reference, text, type Values } from '../../../authoring.ts'
import { notReturned, sampleIssues, samplePlaces } from './samples.ts'

/** Where an instrument can be when nobody has it. */
export const places = entity({
  path: 'laboratory/measuring/places',
  actions: {},
  fields: { title: text() },
  samples: samplePlaces,
})

const holderName = (dto: number, firm: Firm) =>
  firm.captionOf(places.path, dto) || firm.captionOf('system/users', dto)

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
  samples: sampleIssues,
})

/** Who has an instrument now; there may be several. */
export const holderOf = (instrument: number, firm: Firm) =>
  firm
    .table(issues)
    .pointingAt('mid', instrument)
    .filter(({ eplace }) => !eplace || eplace === notReturned)
    .map(({ dto }) => holderName(dto, firm))
    .join(', ')
