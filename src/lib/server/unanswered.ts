import { signal } from '../signal.ts'
import { channelRestored } from './push/push.ts'

/**
 * A change has got no answer, and the user is to look whether it was made before he repeats it: whatever shows records
 * of the server asks for them again.
 */
export const unanswered = signal()

let isConnectionInDoubt = false

export function tellUnanswered(): void {
  isConnectionInDoubt = true
  unanswered.tell()
}

// Without a connection nobody has learnt anything so far.
channelRestored.on(() => {
  if (isConnectionInDoubt) unanswered.tell()
  isConnectionInDoubt = false
})
