import { defineModule } from '../../authoring.ts'
import { addresses } from './addresses.ts'

export default defineModule({ entities: [addresses] })
