import { signal } from './signal.ts'

/**
 * What is shown may be old: its page has waited behind the lock screen, or a change has got no answer. Whatever shows
 * records of the server asks for them again.
 */
export const { on: whenOutdated, tell: tellOutdated } = signal()
