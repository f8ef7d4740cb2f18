/*
 * Checks the small text helpers: initials, phrases and templates with missing values, and random
 * numbers and texts. The random checks rest on sample sizes or ranges that make a chance failure
 * practically impossible.
 */
import { expect, test } from '@playwright/test'
import { fillTemplate, formatName } from './names.ts'
import { phrase } from './phrase.ts'
import { rand, randomText } from './random.ts'

test('short personal names', () => {
  const cases: [Parameters<typeof formatName>[0], string][] = [
    [{ fname: 'Петров', name: 'Иван', oname: 'Сергеевич' }, 'Петров И. С.'],
    [{ fname: 'Петров' }, 'Петров'],
    [{ name: 'Иван' }, 'И.'],
    [null, ''],
  ]
  for (const [person, text] of cases) expect(formatName(person)).toBe(text)
})

test('what is missing in a record leaves no word behind', () => {
  // An omitted argument arrives as undefined, which phrase treats like null and an empty string.
  const title = (num?: unknown, day?: unknown) => phrase`Жалоба №${num} от ${day}`
  expect(title(7, '05.03.2024')).toBe('Жалоба №7 от 05.03.2024')
  expect(title(null, '05.03.2024')).toBe('Жалоба от 05.03.2024')
  // Zero is a value for phrase and stays, whereas fillTemplate below turns it into nothing.
  expect(title(0)).toBe('Жалоба №0')
  expect(title()).toBe('Жалоба')
})

test('templates leave nothing where a value is missing', () => {
  const data = { place: 'Лесная, 1', lifts: 0 }
  expect(fillTemplate('Адрес: {{ place }}, лифтов {{lifts}}{{ none }}.', data)).toBe(
    'Адрес: Лесная, 1, лифтов .',
  )
  expect(fillTemplate('без полей', data)).toBe('без полей')
})

test('random numbers keep their range, passwords their length and alphabet', () => {
  // With 2000 draws from ten digits, a digit that never turns up would point to a wrong range.
  const drawn = new Set(Array.from({ length: 2000 }, () => rand(0, 9)))
  expect([...drawn].sort()).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9])
  // Equal bounds count as no range, so a number below 2 ** 53 is drawn.
  expect(rand(5, 5)).toBeGreaterThan(1000)
  // An end of 0 counts as no range too, whatever the start.
  expect(rand(-10, 0)).toBeGreaterThan(1000)
  expect(randomText(25)).toHaveLength(25)
  expect(randomText(12, '0123456789abcdef')).toMatch(/^[0-9a-f]{12}$/)
  // The default alphabet leaves out these letters.
  expect(randomText(5000)).not.toMatch(/[OWlow]/)
})
