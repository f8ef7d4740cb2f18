/*
 * Keeps a short log of each user's changes in the firm's notes, one note per user. `noteAction`
 * puts a new entry before those that `actionsOf` reads, and cuts the list to `kept`.
 */
import { now } from './definition/dates.ts'
import type { Call } from './definition/definitions.ts'
import type { Value } from './definition/field-kinds.ts'
import type { Firm } from './firm.ts'

const kept = 50
const longestValue = 200
/**
 * Looks at the last segment only: `staff/edit` matches, `edit/list` does not.
 */
const isChange = /(add|edit|delete|remove|fired|admin|loginas)[^/]*$/i
const isSecret = /pwd|pass(word)?$|secret|token/i

const noteOf = (uid: number) => `actions of ${uid}`

/** A user's latest changes, newest first. */
export function actionsOf(firm: Firm, uid: number): Value[] {
  const actions = firm.note(noteOf(uid))
  return Array.isArray(actions) ? actions : []
}

export function noteAction({
  firm,
  uid,
  path,
  fields,
}: Pick<Call, 'firm' | 'uid' | 'path' | 'fields'>): void {
  if (!isChange.test(path)) return
  const data = JSON.stringify(fields, (name, value) => {
    // Returning undefined makes `JSON.stringify` drop the field, at any depth.
    if (isSecret.test(name)) return undefined
    return typeof value === 'string' ? value.slice(0, longestValue) : value
  })
  const action = { time: now(), api: path, id: String(fields.id ?? ''), data }
  firm.writeNote(noteOf(uid), [action, ...actionsOf(firm, uid)].slice(0, kept))
}
