/*
 * Checks the rules behind an answer to a complaint: its due date, the wording of the measures
 * taken, and the lift's singular or plural.
 */
import { expect, test } from '@playwright/test'
import { answerDeadline, controlSentence, measuresWording } from './rules.ts'

// Friday, Saturday and Sunday share one due Wednesday, since counting starts on Monday. The
// December case ends on New Year's Day, which counts as a working day.
test('the answer is due on the third working day', () => {
  const cases = {
    '2024-03-01': '2024-03-06',
    '2024-03-02': '2024-03-06',
    '2024-03-03': '2024-03-06',
    '2024-03-04': '2024-03-07',
    '2024-03-06': '2024-03-11',
    '2024-12-27': '2025-01-01',
    '': '',
  }
  for (const [received, due] of Object.entries(cases)) expect(answerDeadline(received), received).toBe(due)
})

test('one measure ends the sentence, several make a list', () => {
  const cases: [string[], RegExp, object][] = [
    [['', ' '], /а именно$/, { items: [] }],
    [['', 'Замена ЭМЗ '], /а именно $/, { single: 'замена ЭМЗ', items: [] }],
    [['Замена', '', 'Смазка'], /а именно: $/, { items: ['Замена', 'Смазка'] }],
  ]
  for (const [typed, lead, rest] of cases)
    expect(measuresWording(typed)).toEqual({ lead: expect.stringMatching(lead), ...rest })
})

// Only the second word is compared; a count of 0 takes the singular, like 1.
test('the special control speaks of one lift or of several', () => {
  expect([0, 1, 2].map((count) => controlSentence(count).split(' ')[1])).toEqual(['лифта', 'лифта', 'лифтов'])
})
