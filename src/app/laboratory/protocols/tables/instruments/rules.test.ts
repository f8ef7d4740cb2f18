/*
 * Checks the rules for instruments without a page or server: the last valid day of a verification,
 * the default choice, and the operating limits with their hints.
 */
import { expect, test } from '@playwright/test'
import { brokenLimits, defaultChoice, type Instrument, testVerif } from './rules.ts'

/**
 * A valid base of type 1 that each case overrides with just the fields it is about.
 */
const instrument = (more: Partial<Instrument>): Instrument => ({ id: 1, tp: 1, dend: '2026-05-20', ...more })

test('a verification is valid on its last day', () => {
  // The second and third cases show that a time of day plays no part. Without a test date even an
  // empty verification date passes.
  const cases: [tdate: string | null, dend: string, isValid: boolean][] = [
    ['2026-05-20', '2026-05-20', true],
    ['2026-05-20 14:30:00', '2026-05-20T00:00:00.000Z', true],
    ['2026-05-21', '2026-05-20 23:59:59', false],
    ['2026-05-20', '', false],
    [null, '', true],
  ]
  for (const [tdate, dend, isValid] of cases)
    expect(testVerif(tdate, instrument({ dend })), `${tdate} ${dend}`).toBe(isValid)
})

test('every verified instrument of a usual type is chosen', () => {
  // The index becomes the id. Instrument 1 has its type as text and is still chosen, 2 is of
  // another type, and 3 has expired by May.
  const offered = [{}, { tp: '1' }, { tp: 5 }, { dend: '2026-01-01' }].map((more, id) =>
    instrument({ id, ...more }),
  )
  expect(defaultChoice(offered, { default: [1], min: 1 }, '2026-05-01')).toEqual({
    0: true,
    1: true,
    2: false,
    3: false,
  })
})

test('limit 0 is no limit, and a missing condition counts as 0', () => {
  const hints = (limits: Partial<Instrument>, temp: number | null) =>
    brokenLimits(instrument(limits), { temp, hum: '95', pressure: 100 }).map(({ hint }) =>
      hint.replace('\u00a0', ' '),
    )
  expect(hints({ usetempmin: '0', usehummax: '' }, -10)).toEqual([])
  // A value equal to its limit is within it.
  expect(hints({ usetempmin: 5, usehummax: 95 }, 5)).toEqual([])
  // The order is that of the limits table in the rules, not that of the fields passed in. The null
  // temperature counts as 0, which is below 5.
  expect(hints({ usetempmin: 5, usehummax: '90', usepressmax: 99.5 }, null)).toEqual([
    'Давление до 99.5 кПа',
    'Температура от 5 °С',
    'Влажность до 90 %',
  ])
})
