import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'
import { lazy } from '#lib/lazy.ts'

/** Resolves to its function once the lift desk's code has loaded. */
export const { liftRequestForm } = lazy(() => import('./dispatcher/request-form.ts'), 'liftRequestForm')

export const addDispRequest = async (details: CallerDetails) => (await liftRequestForm())(details)

const openIntake = async (details: CallerDetails) =>
  (await import('./complaints/page.ts')).complaints.add(details)

/** Goes to the complaints and opens the form of a new one there. */
export const addComplaint = (details: CallerDetails) =>
  openAt('maintenance/complaints', () => openIntake(details))
