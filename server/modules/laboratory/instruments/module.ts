import { defineModule } from '../../../authoring.ts'
import { issues, places } from './holders.ts'
import { instruments, instrumentTypes } from './instruments.ts'
import { verifications } from './verifications.ts'

export default defineModule({ entities: [instruments, instrumentTypes, verifications, issues, places] })
