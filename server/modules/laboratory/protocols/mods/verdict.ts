/*
 * Rates a protocol document from its test outcomes and the findings in its act, and derives the
 * texts that go with that score. The score is settled first, since the extension month and the
 * advice both depend on it.
 */
import { isRecord, today, type Value, type Values } from '#server/authoring.ts'

const valuesIn = (block: Value | undefined): Value[] =>
  typeof block === 'object' && block !== null ? Object.values(block) : []

const recordIn = (block: Value | undefined): Values => (isRecord(block) ? block : {})

/** A lift that has not passed every test fails; each finding costs the others 15 points. */
export function analysed(document: Value, forced?: number) {
  const { act, safety, elv } = recordIn(document)
  // Outcomes sit two levels below each block, so the values are flattened twice; anything that is
  // not an object adds nothing.
  const outcomes = [safety, elv].flatMap(valuesIn).flatMap(valuesIn)
  const findings = valuesIn(recordIn(act).items).flatMap((item) => recordIn(item).text ?? [])
  const isTested = outcomes.length > 0 && outcomes.every((outcome) => outcome === 1)
  // A forced 0 is kept, since ?? skips only null and undefined. Otherwise two findings give 70,
  // and seven would give -5, so the floor of 1 keeps a tested lift from failing.
  const assessment = forced ?? (isTested ? Math.max(1, 100 - 15 * findings.length) : 0)
  const events = [
    ...(outcomes.length && !outcomes.includes(0) ? [] : ['Завершить испытания лифта.']),
    ...findings.map((text) => `Устранить: ${text}.`),
  ].join('\n')
  const years = assessment > 99 ? 5 : 1
  return {
    assessment,
    extend: assessment > 0 ? `${Number(today().slice(0, 4)) + years}${today().slice(4, 7)}` : '',
    events,
    dop: assessment < 100 ? 'Рекомендуется модернизация или замена лифта.' : '',
  }
}
