import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'

/** Goes to the intercom desk and opens the form of a new request there. */
export const addIntercomRequest = (details: CallerDetails) =>
  openAt('intercom/dispatcher', async () => (await import('./dispatcher/desk.ts')).dispatcher.add(details))
