/*
 * Finds the instruments that somebody held on a day, or those named by id, and joins to each its
 * latest verification up to that day. Days are compared as text, which needs them written as
 * year-month-day.
 */
import { type Firm, listOf, numberOf, takes, textOf, today } from '#server/authoring.ts'
import { issues } from '../../instruments/holders.ts'
import { instruments } from '../../instruments/instruments.ts'
import { verifications } from '../../instruments/verifications.ts'

/**
 * Repeated ids are merged, ids without a record drop out, and the result runs in ascending order
 * of id.
 */
const instrumentsOf = (firm: Firm, ids: number[]) =>
  [...new Set(ids)].sort((one, other) => one - other).flatMap((id) => firm.table(instruments).find(id) ?? [])

/** What somebody held on a day. */
export function placedWith(firm: Firm, holder: number, day: string) {
  // The day of return is not counted: held from the 1st to the 10th, an instrument is found on the
  // 9th but not on the 10th. An empty `eplace` means that it is still held.
  const held = firm
    .table(issues)
    .pointingAt('dto', holder)
    .filter(({ dplace, eplace }) => dplace <= day && (!eplace || day < eplace))
  return instrumentsOf(
    firm,
    held.map(({ mid }) => mid),
  )
}

/** The last verification up to that day. */
export function verificationOn(firm: Firm, instrument: number, day: string) {
  const earlier = firm
    .table(verifications)
    .pointingAt('sid', instrument)
    .filter(({ dver }) => dver <= day)
  // An instrument without a verification by that day gets empty strings.
  const {
    lab = '',
    dver = '',
    dend = '',
  } = earlier.sort((one, other) => one.dver.localeCompare(other.dver)).at(-1) ?? {}
  return { lab, dver, dend }
}

const sentFields = [
  'id',
  'tp',
  'invn',
  'title',
  'model',
  'usetempmin',
  'usetempmax',
  'usehummin',
  'usehummax',
  'usepressmin',
  'usepressmax',
] as const

export const siplace = takes(['place', 'mids', 'date'], ({ fields, firm }) => {
  const day = textOf(fields.date).slice(0, 10) || today()
  const found = fields.mids
    ? instrumentsOf(firm, listOf(fields.mids).map(Number))
    : placedWith(firm, numberOf(fields.place), day)
  const res = found.map((instrument) => ({
    ...Object.fromEntries(sentFields.map((name) => [name, instrument[name]])),
    ...verificationOn(firm, instrument.id, day),
  }))
  return { count: res.length, res }
})
