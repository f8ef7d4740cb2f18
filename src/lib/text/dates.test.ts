/*
 * Checks the date helpers: reading server dates and typed ones, formatting, plural forms, elapsed
 * time and the older readers. Dates are built from local parts, so the results don't depend on the
 * machine's time zone.
 */
import { expect, test } from '@playwright/test'
import {
  _sqlToDate,
  ago,
  format,
  fromDB,
  getNounForm,
  lg,
  readDate,
  readMonth,
  TransFromSQL,
} from './dates.ts'

/**
 * `Date` counts months from 0, so 2 is March.
 */
const moment = new Date(2024, 2, 5, 10, 15, 0)

// A `Z` or `+03` must not shift the hour. Text in another order gives the 1899 date instead of an
// error.
test('reads every form of a server date as wall-clock time', () => {
  const cases: [string | null, Date][] = [
    ['2024-03-05', new Date(2024, 2, 5)],
    ['2024-03-05 10:15:00', moment],
    ['2024-03-05T10:15:00', moment],
    ['2024-03-05T10:15:00Z', moment],
    ['2024-03-05T10:15:00.123Z', moment],
    ['2024-03-05 10:15:00+03', moment],
    [' 2024-03-05 10:15:00.5 ', moment],
    ['05.03.2024', new Date(1899, 11, 31)],
    ['', new Date(1899, 11, 31)],
    [null, new Date(1899, 11, 31)],
  ]
  for (const [text, date] of cases) expect(_sqlToDate(text), String(text)).toEqual(date)
})

// 1965 is a readable date but lies before 1970, so `fromDB` hands the text back.
test('shows dates, and leaves what is no date as it came', () => {
  const cases: [string, string | undefined, string][] = [
    ['2024-03-05', undefined, '05.03.2024'],
    ['2024-03-05 10:15:00', 'H:i d.m.Y', '10:15 05.03.2024'],
    ['', undefined, ''],
    ['1965-04-12', undefined, '1965-04-12'],
    ['05.03.2024', undefined, '05.03.2024'],
    ['0071-05-05', undefined, '0071-05-05'],
  ]
  for (const [text, form, shown] of cases) expect(fromDB(text, form)).toBe(shown)
  expect(format('d.m.Y в H:i', moment)).toBe('05.03.2024 в 10:15')
  expect(format('Y-m-dTH:i', moment)).toBe('2024-03-05T10:15')
  expect(format('d F, j f y', moment)).toBe('05 Март, 5 Марта 24')
  // Only `ShortMonth` turns a numeric text into a number; `FullMonth` returns the text '3' as it
  // came.
  expect([lg.ShortMonth('3'), lg.FullMonth('3'), lg.FullMonth(3)]).toEqual(['Мар', '3', 'Март'])
})

// 2028 is a leap year and 2027 is not, which decides the two cases of 29 February. Years need four
// digits and must not lie before 1900.
test('takes typed days and months only where there are such', () => {
  const days: Record<string, string | undefined> = {
    '31.12.2027': '2027-12-31',
    ' 5.3.2027': '2027-03-05',
    '2028-02-29': '2028-02-29',
    '31.02.2027': undefined,
    '2027-02-29': undefined,
    '05.13.2027': undefined,
    '0027-01-05': undefined,
    '12027-01-05': undefined,
    '05.03.27': undefined,
    '10:15 05.03.2027': undefined,
    '': undefined,
  }
  for (const [text, day] of Object.entries(days)) expect(readDate(text), text).toBe(day)
  const months = { '2027-03': '2027-03', '3.2027': '2027-03', '2027-13': undefined, '0027-03': undefined }
  for (const [text, month] of Object.entries(months)) expect(readMonth(text), text).toBe(month)
})

// 111 ends in 1 but takes the third form, because its last two digits are 11; the sign of -3
// doesn't matter.
test('chooses the plural form', () => {
  const forms = ['день', 'дня', 'дней'] as const
  const cases: Record<string, number[]> = {
    день: [1, 21, 101],
    дня: [2, 24, 102, -3],
    дней: [0, 5, 11, 12, 14, 19, 20, 25, 111],
  }
  for (const [form, numbers] of Object.entries(cases))
    for (const number of numbers) expect(getNounForm(number, forms), String(number)).toBe(form)
})

// Values are minutes, except the last, which is seconds since 1970. 90 minutes are rounded down to
// one hour, and 365 days make 31,536,000 / 2,628,000 = 12 months.
test('tells how long ago something was', () => {
  const cases: [number, string][] = [
    [0, 'Только что'],
    [1, '1 минуту'],
    [90, '1 час'],
    [2 * 1440, '2 дня'],
    [5 * 1440, '5 дней'],
    [10_080, '1 неделя'],
    [365 * 1440, '12 месяцев'],
    [Math.floor(Date.now() / 1000) - 3 * 3600, '3 часа'],
  ]
  for (const [value, text] of cases) expect(ago(value)).toBe(text)
})

test('the older readers keep their own rules', () => {
  // Only the end is compared, because the date part depends on the machine's locale.
  expect(TransFromSQL.dateTime('2024-03-05 10:15:30', '', ' в ', true)).toMatch(/ в 10:15$/)
  expect(TransFromSQL.dateTime('2024-03-05')).toBe('')
  expect(TransFromSQL.date('1900-01-01', '-')).toBe('-')
})
