import { defineModule } from '#server/authoring.ts'

/** The token with which the firm's windows ask the suggestion service. */
export default defineModule({ session: () => ({ sets: { dadata: 'standin' } }) })
