import { signal } from './signal.ts'

/**
 * What is on screen may be out of date: it waited behind the lock screen, or a change got no answer. Lists, panels
 * and record pages then load again.
 */
export const { on: whenOutdated, tell: tellOutdated } = signal()
