/*
 * Joins the instrument entities and handlers into one module. Entities answer under their own
 * paths; work beyond their actions, such as handing over several instruments, serving files and
 * drawing a QR code, is bound here to full request paths.
 */
import { defineModule } from '#server/authoring.ts'
import { files, qr, sharedFile } from './documents.ts'
import { issues, places } from './holders.ts'
import { instruments, instrumentTypes } from './instruments.ts'
import { placing } from './placing.ts'
import { maintenance, repairs } from './upkeep.ts'
import { scan, verifications } from './verifications.ts'

export default defineModule({
  entities: [instruments, instrumentTypes, verifications, issues, places, maintenance, repairs],
  handlers: {
    ...placing,
    'laboratory/measuring/verif/download': scan,
    'laboratory/measuring/files': files,
    'laboratory/measuring/download': sharedFile,
    'laboratory/measuring/qr': qr,
  },
  engineerMay: {
    'laboratory/measuring/place/info': [],
    'laboratory/measuring/place/inf': [],
    'laboratory/measuring/verif/download': [],
    'laboratory/measuring/download': [],
    'laboratory/measuring/qr': [],
  },
})
