/*
 * Checks how the mapping assigns columns by header, by hand or from a list, and how its samples,
 * preview and fields follow from that. Day numbers and the verdict on a check are covered too.
 */
import { expect, test } from '@playwright/test'
import { previewOf, verdictOf } from './check.ts'
import { Mapping } from './mapping.ts'
import { asDate, type Cell } from './workbook.ts'

/**
 * Sheets 1 and 2 share their rows and sheet 0 has none, so loading picks '1', the first of the two
 * largest.
 */
function mappingOf(...row: Cell[][]) {
  const mapping = new Mapping('г Москва')
  mapping.load({
    rid: 7,
    list: { 0: { name: 'Пустой' }, 1: { name: 'Лифты', row }, 2: { name: 'Копия', row } },
  })
  return mapping
}

const free = (mapping: Mapping) => mapping.freeColumns.map(({ title }) => title)

test('a day number is the same date in every time zone', () => {
  const zone = process.env.TZ
  for (const TZ of ['Pacific/Honolulu', 'Europe/Moscow', 'Pacific/Kiritimati']) {
    process.env.TZ = TZ
    // The fraction of 44378.9 is cut off. 25568 and 60000 lie just outside the range of dates, and
    // 2009 is far below it, so a year stays a year.
    expect([44_378, '44378', 44_378.9, 25_569, 25_568, 60_000, 2009, 'июль', null].map(asDate), TZ).toEqual([
      ...['01.07.2021', '01.07.2021', '01.07.2021', '01.01.1970'],
      ...['25568', '60000', '2009', 'июль', ''],
    ])
  }
  if (zone) process.env.TZ = zone
  else delete process.env.TZ
})

test('a column is taken only while a field holds it, and column 0 is a column', () => {
  const mapping = mappingOf(['Адрес', 'Остановок', ' ', 'Этажность', 'ОДС'], ['ул Мира', 9, '', 10, 'А'])
  // «Остановок» and «Этажность» both name stops; the later one wins, which leaves column 1 free.
  expect(mapping.fields).toMatchObject({ procedure: 7, elist: '1', indx: 1, address: 0, stops: 3, dop1: '' })
  expect(free(mapping)).toEqual(['Остановок', 'ОДС'])
  mapping.setColumn('address', undefined)
  mapping.setColumn('dop1', 0)
  // The second choice replaces the first, so column 0 is free again.
  mapping.setColumn('dop1', 4)
  expect(free(mapping)).toEqual(['Адрес', 'Остановок'])
})

test('samples skip blanks, and show dates only in a column that the keywords found', () => {
  // Blank cells are skipped, but a missing one isn't blank: the empty last row gives the second
  // sample, ''.
  const mapping = mappingOf(['Плановая дата'], [''], [44_378], [' '], [])
  expect(mapping.samples('plandat')).toEqual(['01.07.2021', ''])
  // A choice by hand turns the dates off, even for the same column.
  mapping.setColumn('plandat', 0)
  expect(mapping.samples('plandat')).toEqual(['44378', ''])
})

test('the preview repeats the last sample, and shows a choice from a list in every row', () => {
  // The preview asks for dates in plandat but not in mtn, so the same number shows in two ways.
  const mapping = mappingOf(['Месяц', 'План'], [44_378, 44_378])
  mapping.useList('owner')
  mapping.choose('owner', { id: '4', title: 'ТСЖ' })
  expect((['mtn', 'plandat', 'owner', 'gp'] as const).map((key) => previewOf(mapping, key))).toEqual([
    ['44378', '44378', '44378', '...'],
    ['01.07.2021', '01.07.2021', '01.07.2021', '...'],
    ['ТСЖ', 'ТСЖ', 'ТСЖ', 'ТСЖ'],
    ['', '', '', '...'],
  ])
})

test('a field that takes its value from a list is left alone by the keywords', () => {
  const mapping = mappingOf(['Месяц', 'Подъезд'], [1, 1])
  // The 15th still gives December 2024; the 16th rolls over to January of the next year.
  mapping.useList('mtn', new Date(2024, 11, 15))
  expect(mapping.fields).toMatchObject({ mtn_id: '12', mtn_y_id: 2024 })
  mapping.useList('mtn', new Date(2024, 11, 16))
  mapping.isFrontInAddress = true
  // A change of sheet runs the keywords again: they pass over the listed mtn and find front, which
  // switches off the front in the address.
  mapping.setSheet('2')
  expect(mapping.fields).toMatchObject({ mtn: '-', mtn_set: 1, mtn_id: '1', mtn_y_id: 2025, front: 1 })
  expect(mapping.fields).not.toHaveProperty('front_inaddress')
  expect(free(mapping)).toEqual(['Месяц'])
})

test('a representative needs his organisation, and goes when it changes', () => {
  const mapping = mappingOf(['Прораб'], ['Попов'])
  // The refusal still releases the column that the keywords had found.
  expect(mapping.useList('prorab')).toBe(false)
  expect(mapping.fields).toMatchObject({ prorab: '' })
  mapping.useList('scid')
  mapping.choose('scid', { id: '1', title: 'Север' })
  mapping.useList('prorab')
  mapping.choose('prorab', { id: '5', title: 'Попов' })
  // The representative stays a list field but loses his choice; dropping the organisation's list
  // removes his as well.
  mapping.choose('scid', { id: '2', title: 'Юг' })
  expect(mapping.fields).toMatchObject({ scid_id: '2', prorab_set: 1 })
  expect(mapping.fields).not.toHaveProperty('prorab_id')
  mapping.dropList('scid')
  expect(mapping.fields).not.toHaveProperty('prorab_set')
})

test('critical problems block, other problems ask', () => {
  const replies = [{}, { errors: ['a'], crit: [] }, { errors: [], crit: ['a'] }, { crit: ['a'] }]
  expect(replies.map(verdictOf)).toEqual(['passed', 'ask', 'blocked', 'blocked'])
})
