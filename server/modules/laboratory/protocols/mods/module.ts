/*
 * Binds the handlers for filling in a protocol to their paths and states who may call them, with
 * one set of rights for the lookup lists and another for the analysis.
 */
import { defineModule, takes } from '#server/authoring.ts'
import { saveDocument } from '../editing.ts'
import { path } from '../protocols.ts'
import { analysis } from './analysis.ts'
import { fsaCertificates } from './certificates.ts'
import { morphos } from './declension.ts'
import { siplace } from './placed-instruments.ts'
import { nd, ndlist } from './requirement-lists.ts'

/**
 * Whatever is added here becomes open to everybody, because the keys also fill `everybodyMay`.
 */
const lists = {
  [`${path}/mods/nd`]: nd,
  [`${path}/mods/fsaCertificates`]: fsaCertificates,
  'system/morphos': morphos,
  [`${path}/mods/ndlist`]: ndlist,
  'dashboard/data/siplace': siplace,
}

const analysisPath = `${path}/mods/obsled1/analysis`

export default defineModule({
  handlers: {
    ...lists,
    [analysisPath]: analysis,
    [`${path}/editactafteradd`]: takes(['id', 'pdata'], saveDocument),
  },
  everybodyMay: Object.keys(lists),
  engineerMay: { [analysisPath]: [] },
})
