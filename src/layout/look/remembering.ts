import { readCookie } from '../../lib/cookies.ts'
import { atNight, remembered } from './appearance.ts'
import { same, steps } from './marks.ts'
import { wear } from './wear.ts'

/** The page starts in the look that this browser remembers, before anybody has signed in. */
export function wearRememberedLook(): void {
  const isNight = readCookie('night-theme') !== undefined
  wear(steps(isNight ? atNight : same, remembered))
}
