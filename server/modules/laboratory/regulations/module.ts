/*
 * Joins the regulation entities with the separate handlers for kind sets, whose entity declares no
 * actions itself.
 */
import { defineModule } from '#server/authoring.ts'
import { cards, kindSets } from './cards.ts'
import { documents, nonconformities, requirements } from './documents.ts'
import { kindSetHandlers } from './kind-sets.ts'

export default defineModule({
  entities: [cards, kindSets, documents, requirements, nonconformities],
  handlers: kindSetHandlers,
})
