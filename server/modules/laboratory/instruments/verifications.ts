import { date, entity, type Firm, number, reference, text } from '../../../authoring.ts'
import { sampleVerifications } from './samples.ts'

export const verifications = entity({
  path: 'laboratory/measuring/verif',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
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
  samples: sampleVerifications,
})

export const latestVerification = (instrument: number, firm: Firm) =>
  [...firm.table(verifications).pointingAt('sid', instrument)]
    .sort((one, other) => one.dver.localeCompare(other.dver))
    .at(-1)
