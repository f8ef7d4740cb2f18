import { defineModule } from '#server/engine/definition/definitions.ts'

/** The token with which the firm's windows ask the suggestion service. */
export default defineModule({ session: () => ({ sets: { dadata: 'standin' } }) })
