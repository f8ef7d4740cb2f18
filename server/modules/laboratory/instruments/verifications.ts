import {
  date,
  entity,
  type Firm,
  number,
  numberOf,
  Refusal,
  reference,
  takes,
  text,
} from '#server/authoring.ts'
import { recordFile } from '../settings/files.ts'
import { sampleVerifications } from './samples.ts'

export const verifications = entity({
  path: 'laboratory/measuring/verif',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  alsoTakes: ['fayear'], // the year of the dialog's search
  engineerMay: ['read'],
  fields: {
    sid: reference('laboratory/measuring'),
    lab: text(), // who verified
    dver: date(), // verified on
    dend: date(), // valid until
    nsvid: text(), // certificate number
    zcode: text(), // verification mark
    arshin: text(), // id in the metrology registry
    in_fgis: number(), // 1 once published in the accreditation registry
    vfile: text(), // stored name of the certificate's scan
    comment: text(),
  },
  caption: ({ nsvid }) => nsvid,
  check({ dver, dend }) {
    if (dend && dend < dver)
      throw new Refusal(400, { mess: 'Срок не может истечь раньше поверки', field: 'dend' })
  },
  saved({ id }, { files: [scan], firm }) {
    if (scan)
      firm.table('laboratory/measuring/verif').change(id, { vfile: firm.files.keep(scan.name, scan.bytes) })
  },
  samples: sampleVerifications,
})

export const scan = takes(['id'], ({ fields, firm }) =>
  recordFile(firm, firm.table(verifications).find(numberOf(fields.id))?.vfile),
)

export const latestVerification = (instrument: number, firm: Firm) =>
  [...firm.table(verifications).pointingAt('sid', instrument)]
    .sort((one, other) => one.dver.localeCompare(other.dver))
    .at(-1)
