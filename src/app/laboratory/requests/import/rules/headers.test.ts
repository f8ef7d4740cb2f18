/*
 * Checks, by tables of cases, which field a header cell names and which row is taken for the
 * header.
 */
import { expect, test } from '@playwright/test'
import { fieldOfHeader, findHeaderRow } from './headers.ts'
import type { Cell } from './workbook.ts'

test('a header names its field by the first rule that fits', () => {
  // Ambiguous headers show the rules at work: «Заводской №» fails the factory rule because of its
  // № and falls through to idnum, while «Заводской номер» stays with factory.
  const cases: [Cell, string | undefined][] = [
    ['Зав. №', 'idnum'],
    ['Заводской №', 'idnum'],
    ['Рег. #', 'idnum'],
    ['Заводской номер', 'factory'],
    ['Представитель владельца', 'uowner'],
    ['Владелец', 'owner'],
    ['г\\п', 'gp'],
    ['Г/П, кг', 'gp'],
    ['Адрес установки', 'address'],
    ['Мес. готовности', 'mtn'],
    ['Дата проведения', 'plandat'],
    ['Дата  ввода\nв эксплуатацию', 'ystart'],
    ['Назначение', 'ltp'],
    ['Тип лифта', 'ltp'],
    ['Назначенный специалист', 'sip'],
    ['Специализированная организация', 'scid'],
    ['Производитель работ', 'prorab'],
    [' П ', 'front'],
    ['Этажность', 'stops'],
    ['Сумма', 'price'],
    ['№', undefined],
    ['Тип', undefined],
    [12, undefined],
    [null, undefined],
  ]
  expect(cases.map(([header]) => [header, fieldOfHeader(header)])).toEqual(cases)
})

test('the search takes the first row with five matches, or else the earliest best one', () => {
  const five = ['Адрес', 'Подъезд', 'Зав. №', 'Скорость', 'Цена']
  // Row n, from 1, holds the first matches[n] of the five headers; a row that isn't named is
  // empty.
  const sheet = (size: number, matches: Record<number, number>) =>
    Array.from({ length: size }, (_, place) => five.slice(0, matches[place + 1] ?? 0))
  // The last row examined counts only with five matches: in the fourth case row 41 has four, so
  // row 2 wins with one.
  const cases: [size: number, matches: Record<number, number>, found: number][] = [
    [9, { 1: 1, 3: 5, 4: 5 }, 3],
    [60, { 2: 3, 7: 4, 9: 4 }, 7],
    [60, { 41: 5 }, 41],
    [60, { 2: 1, 41: 4, 42: 5 }, 2],
    [10, { 4: 2, 10: 4 }, 4],
    [10, {}, 1],
    [0, {}, 1],
  ]
  for (const [size, matches, found] of cases)
    expect(findHeaderRow(sheet(size, matches)), JSON.stringify(matches)).toBe(found)
})
