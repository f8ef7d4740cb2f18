/*
 * Derives from a lift and its protocol who has to sign and how far the signing has come.
 * `signersOf` drops the roles without a user, and the two other functions judge just what it
 * leaves.
 */
import type { Values } from '#server/authoring.ts'
import { Status } from '../../codes.ts'

export const Signature = { awaited: 0, signed: 1, beingChecked: 2, failed: 3 } as const

const roles = [
  { fn: 'Checked_1', user: 'sip', field: 'signs1' },
  { fn: 'Checked_2', user: 'sip2', field: 'signs2' },
  { fn: 'Approved', user: 'psucc', field: 'signps' },
] as const

/** Who signs a protocol, and the state of each signature. `fn` is the signer's line on the protocol's page. */
export const signersOf = (lift: Values, protocol: Values) =>
  roles
    .map(({ fn, user, field }) => ({
      fn,
      field,
      uid: Number(protocol[user] ?? lift[user]),
      state: Number(protocol[field]),
    }))
    .filter(({ uid }) => uid > 0)

/** The journal's `etp`. */
export function signingState(lift: Values, protocol: Values): number {
  if (Number(lift.pstat) < Status.approved) return 0
  const states = signersOf(lift, protocol).map(({ state }) => state)
  // The order ranks the states: a failure outweighs a running check, so 3 and 2 give 60; 1 and 0
  // give 5, and 1 alone gives 70. No signers at all gives 1.
  if (states.includes(Signature.failed)) return 60
  if (states.includes(Signature.beingChecked)) return 10
  if (!states.includes(Signature.signed)) return 1
  return states.includes(Signature.awaited) ? 5 : 70
}

/**
 * A failed signature may be given again.
 */
export const awaitsSignatureOf = (user: number, lift: Values, protocol: Values) =>
  lift.pstat === Status.approved &&
  signersOf(lift, protocol).some(
    ({ uid, state }) => uid === user && (state === Signature.awaited || state === Signature.failed),
  )
