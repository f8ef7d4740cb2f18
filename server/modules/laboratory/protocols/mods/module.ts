import { defineModule, takes } from '../../../../authoring.ts'
import { saveDocument } from '../editing.ts'
import { path } from '../protocols.ts'
import { siplace } from './placed-instruments.ts'
import { ndlist } from './requirement-lists.ts'

const lists = { [`${path}/mods/ndlist`]: ndlist, 'dashboard/data/siplace': siplace }

export default defineModule({
  handlers: { ...lists, [`${path}/editactafteradd`]: takes(['id', 'pdata'], saveDocument) },
  everybodyMay: Object.keys(lists),
})
