import type { CallerDetails } from '../../layout/module-actions.ts'
import { openLinkFunc } from '../../lib/routes.ts'

const addRequest = async (details: CallerDetails) =>
  (await import('./dispatcher/desk.ts')).dispatcher.add(details)

/** Goes to the lift desk and opens the form of a new request there. */
export const addDispRequest = (details: CallerDetails) =>
  openLinkFunc('maintenance/dispatcher', {}, () => addRequest(details))

const openIntake = async (details: CallerDetails) =>
  (await import('./complaints/page.ts')).complaints.add(details)

/** The same for a new complaint. */
export const addComplaint = (details: CallerDetails) =>
  openLinkFunc('maintenance/complaints', {}, () => openIntake(details))
