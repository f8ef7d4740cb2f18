import { readCookie } from '#lib/cookies.ts'
import { atNight, remembered } from './appearance.ts'
import { applyLook } from './apply.ts'
import { same, steps } from './marks.ts'

/** The page starts in the look that this browser remembers, before anybody has signed in. */
export function applyRememberedLook(): void {
  const isNight = readCookie('night-theme') !== undefined
  applyLook(steps(isNight ? atNight : same, remembered))
}
