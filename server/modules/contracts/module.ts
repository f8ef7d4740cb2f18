import { defineModule } from '../../authoring.ts'
import { agreements } from './agreements.ts'
import { contracts } from './contracts.ts'

export default defineModule({ entities: [contracts, agreements] })
