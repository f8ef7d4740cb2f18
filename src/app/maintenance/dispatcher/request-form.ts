import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'
import { dispatcher } from './desk.ts'
import { startTopBar } from './live/top-bar.ts'

/** Returns the function that goes to the lift desk and opens the form of a new request there. */
export const liftRequestForm = () => (details: CallerDetails) =>
  openAt('maintenance/dispatcher', () => {
    startTopBar()
    return dispatcher.add(details)
  })
