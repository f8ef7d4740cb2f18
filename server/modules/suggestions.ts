import { defineModule } from '#server/authoring.ts'

/** The token for the suggestion service, which all windows of the firm get. */
export default defineModule({ session: () => ({ sets: { dadata: 'standin' } }) })
