import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'

async function addRequest(details: CallerDetails): Promise<void> {
  const [{ dispatcher }, { startTopBar }] = await Promise.all([
    import('./dispatcher/desk.ts'),
    import('./dispatcher/live/top-bar.ts'),
  ])
  startTopBar()
  await dispatcher.add(details)
}

/** Goes to the lift desk and opens the form of a new request there. */
export const addDispRequest = (details: CallerDetails) =>
  openAt('maintenance/dispatcher', () => addRequest(details))

const openIntake = async (details: CallerDetails) =>
  (await import('./complaints/page.ts')).complaints.add(details)

/** The same for a new complaint. */
export const addComplaint = (details: CallerDetails) =>
  openAt('maintenance/complaints', () => openIntake(details))
