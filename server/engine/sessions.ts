/*
 * Keeps sessions as notes of the firm: opening one writes the uid under a random token, and a
 * token without a note yields 0, which `answerApi` treats as not logged in.
 */
import { randomBytes } from 'node:crypto'
import type { Firm } from './firm.ts'

const noteOf = (token: string) => `session ${token}`

export function openSession(firm: Firm, uid: number) {
  const token = randomBytes(24).toString('hex')
  firm.writeNote(noteOf(token), uid)
  return { uid, tokenid: parseInt(token.slice(0, 7), 16), token, lifetime: '2099-12-31 23:59:59' }
}

export const closeSession = (firm: Firm, token: string) => firm.writeNote(noteOf(token), undefined)

export const uidOfToken = (firm: Firm, token: string): number => Number(firm.note(noteOf(token)) ?? 0)
