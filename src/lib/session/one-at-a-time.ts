import { holds } from '../unsaved.ts'
import { Visit } from '../visit.ts'
import { sessionClosed } from './session.ts'

/** Its visit ends with the session. */
export type Command = (signedIn: Visit) => unknown

/** Runs one command at a time, until its last reply, even if the page is left. */
export function oneAtATime(whenBusy?: () => void) {
  let isBusy = false
  return async (command: Command): Promise<void> => {
    if (isBusy) return whenBusy?.()
    isBusy = true
    const signedIn = new Visit()
    sessionClosed.on(() => signedIn.end(), signedIn)
    holds(signedIn, () => true, 'work')
    try {
      await command(signedIn)
    } finally {
      isBusy = false
      signedIn.end()
    }
  }
}
