import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'

/** Loads the intercom desk, and returns the function that goes there and opens the form of a new request. */
export async function intercomRequestForm() {
  const { dispatcher } = await import('./dispatcher/desk.ts')
  return (details: CallerDetails) => openAt('intercom/dispatcher', () => dispatcher.add(details))
}
