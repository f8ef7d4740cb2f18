import { createHash } from 'node:crypto'

const subjects = { pr: 'protocol', si: 'instrument' }

type Subject = keyof typeof subjects

/** The code by which anybody may look a record up; it can't be guessed from the id alone. */
const publicCode = (subject: Subject, id: number) =>
  `${id}-${createHash('sha1').update(`${subjects[subject]} ${id}`).digest('hex').slice(0, 8)}`

export const publicAddress = (origin: string, subject: Subject, id: number) =>
  `${origin}/#/gi/${subject}/${publicCode(subject, id)}`

/** 0 for an unknown code. */
export function idOfPublicCode(subject: Subject, code: string): number {
  const id = Number.parseInt(code, 10)
  return code === publicCode(subject, id) ? id : 0
}
