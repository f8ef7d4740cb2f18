import { Assessment } from '../codes.ts'

const names: Record<number, string> = {
  [Assessment.periodic]: 'per1',
  [Assessment.partial]: 'chast1',
  [Assessment.full]: 'full1',
  [Assessment.examination]: 'obsled1',
}

/** The regulation card's parameter set for a kind of assessment, and the kind of protocol that it names. */
export const kindFor = (assessment: number) => ({ rksid: assessment, mname: names[assessment] ?? '' })
