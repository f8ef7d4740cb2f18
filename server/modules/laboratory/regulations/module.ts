import { defineModule } from '../../../authoring.ts'
import { cards, kindSets } from './cards.ts'
import { documents, nonconformities, requirements } from './documents.ts'

export default defineModule({ entities: [cards, kindSets, documents, requirements, nonconformities] })
