import type { TestDocument } from '../document.ts'
import { listed } from '../entries.ts'
import type { Act } from './act.ts'

/** What an inspection says of its findings: only a partial one, whether the lift stays in use. */
type Conclusion = Record<string, boolean | null | undefined>

const isPartial = ({ recomend }: Act) => typeof recomend?.[1] === 'boolean'

export const conclusionOf = ({ act = {} }: TestDocument): Conclusion =>
  isPartial(act) ? { 1: act.recomend?.[1], 2: act.recomend?.[2] } : { 1: act.res?.[1] }

/** What follows from the findings until somebody decides otherwise. */
function followingIn({ act = {} }: TestDocument): Conclusion {
  const isPositive = !listed(act.crit).length
  return isPartial(act) ? { 1: !isPositive, 2: isPositive } : { 1: isPositive }
}

export function followsFindings(document: TestDocument): boolean {
  const conclusion = conclusionOf(document)
  return Object.entries(followingIn(document)).every(([key, value]) => conclusion[key] === value)
}

const withConclusion = (act: Act, conclusion: Conclusion): Act =>
  isPartial(act)
    ? { ...act, recomend: { ...act.recomend, ...conclusion } as Act['recomend'] }
    : { ...act, res: { ...act.res, ...conclusion } as Act['res'] }

export function concludeFromFindings(document: TestDocument): void {
  if (document.act) Object.assign(document.act, withConclusion(document.act, followingIn(document)))
}

/** The document without a conclusion that nobody has drawn himself. */
export function withoutFollowing(document: TestDocument): TestDocument {
  if (!document.act || !followsFindings(document)) return document
  const none = Object.fromEntries(Object.keys(conclusionOf(document)).map((key) => [key, undefined]))
  return { ...document, act: withConclusion(document.act, none) }
}
