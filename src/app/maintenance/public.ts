import { openAt } from '#app/desks/open-at.ts'
import type { CallerDetails } from '#layout/module-actions.ts'

/** Loads the lift desk, and gives the function that goes there and opens the form of a new request. */
export async function liftRequestForm() {
  const [{ dispatcher }, { startTopBar }] = await Promise.all([
    import('./dispatcher/desk.ts'),
    import('./dispatcher/live/top-bar.ts'),
  ])
  return (details: CallerDetails) =>
    openAt('maintenance/dispatcher', () => {
      startTopBar()
      return dispatcher.add(details)
    })
}

export const addDispRequest = async (details: CallerDetails) => (await liftRequestForm())(details)

const openIntake = async (details: CallerDetails) =>
  (await import('./complaints/page.ts')).complaints.add(details)

/** Goes to the complaints and opens the form of a new one there. */
export const addComplaint = (details: CallerDetails) =>
  openAt('maintenance/complaints', () => openIntake(details))
