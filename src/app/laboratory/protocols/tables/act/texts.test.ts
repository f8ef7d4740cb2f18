/*
 * Checks the text helpers of the act dialogs: filling placeholders, refusing incomplete texts,
 * storing days and labelling hints. No dialog is needed, as `filled` answers the prompts from a
 * list and records what was asked.
 */
import { expect, test } from '@playwright/test'
import { completed, hintLabel, type Placeholder, storedDays, textProblem } from './texts.ts'

/**
 * `push` returns the new length, so the first prompt takes answer 0. Past the last answer it gives
 * undefined, like a cancelled prompt.
 */
async function filled(text: string, ...answers: (string | undefined)[]) {
  const asked: Placeholder[] = []
  const result = await completed(text, async (placeholder) => answers[asked.push(placeholder) - 1])
  return { result, asked }
}

test('placeholders are filled in order with what was typed', async () => {
  // '$&' must arrive literally and not as a replacement pattern. The answer '{Ещё}' is itself a
  // placeholder, so it is asked for in turn and becomes 3.
  expect((await filled('Этаж {Этаж}, этаж {Этаж}', '$&', '{Ещё}', '3')).result).toBe('Этаж $&, этаж 3')
  expect((await filled('{a\nb}')).asked).toEqual([])
})

test('a cancelled prompt leaves a text that no dialog takes', async () => {
  const { result } = await filled('Зазор {Зазор} мм на {Этаж} этаже', undefined, '4')
  expect(result).toMatch(/^Зазор .+ мм на 4 этаже$/)
  expect(textProblem(result, 'Несоответствие')).toContain('нужно заменить')
})

test('the limits of a placeholder end at the first part that is no number', async () => {
  // In the third, 'мм' ends the limits and the 2 after it is dropped.
  const { asked } = await filled('{А:0:50:1} {Б::9} {В:1:мм:2} {Г:мм}')
  expect(asked).toEqual([
    { title: 'А', limits: { min: '0', max: '50', step: '1' } },
    { title: 'Б', limits: { max: '9' } },
    { title: 'В', limits: { min: '1' } },
    { title: 'Г' },
  ])
})

test('a text needs four letters and no blank in either alphabet', () => {
  // Three letters are too few, four are enough, and the last text holds a blank.
  const refused = ['Шум', 'Люфт', 'Зазор XXX мм'].map((text) => textProblem(text, '') !== undefined)
  expect(refused).toEqual([true, false, true])
})

test('days are stored as typed; none only where the laboratory allows it', () => {
  const typed = ['15', '0', '', '-3', '1.5']
  expect(typed.map((days) => storedDays(days, false))).toEqual([
    '15',
    undefined,
    undefined,
    undefined,
    undefined,
  ])
  // '0' and an empty text become the number 0; '-3' and '1.5' are not plain digits and stay
  // refused.
  expect(typed.map((days) => storedDays(days, true))).toEqual(['15', 0, 0, undefined, undefined])
})

test('a hint shows its clause when that is short', () => {
  // The first clause has 7 characters, the second 22, and the limit is below 15.
  const labels = ['п.5.4.1 ГОСТ 53780', 'Приложение В, п. 3.1.4 ГОСТ 53783', null].map((nlink) =>
    hintLabel({ id: 1, title: 'Износ', nlink }),
  )
  expect(labels).toEqual(['Износ (п.5.4.1)', 'Износ', 'Износ'])
})
