/*
 * Checks lists from the request string to the reply, on a small module of two entities that
 * `tryout` makes available. The helpers write the filter, set and sort parameters as the grid
 * sends them, and a table of requests is compared with the expected ids. Further tests cover the
 * counts, the groups, the texts beside references and codes, and the order and attachments of a
 * list. The samples are shared by all tests, so changing one value can alter several expectations.
 */
import { expect, test } from '@playwright/test'
import { defineModule, entity } from '../definition/definitions.ts'
import { date, number, reference, references, text } from '../definition/field-kinds.ts'
import { attached } from '../records/attachments.ts'
import { tryout } from '../tryout.ts'

/**
 * The names begin with Ё and Ж on purpose for sorting: "Ёлка" is compared as "елка" and comes
 * before "Жилищник", so `name desc` puts firm 2 first.
 */
const firms = entity({
  path: 'firms',
  actions: { list: 'rows' },
  order: 'name desc',
  attachments: true,
  fields: { name: text(), city: text() },
  samples: [
    { name: 'Ёлка', city: 'Химки', ufiles: [attached('Устав.pdf', '2024-03-05')] },
    { name: 'Жилищник', city: 'Москва' },
  ],
})

/**
 * The samples hold near misses: "А-1" beside "А-10" for whole texts, crew 1 beside crew 12 for
 * whole ids, "Б-2" beside "б-3" for letter case. Lift 3 has no date, and lift 4 has neither a firm
 * nor a status.
 */
const lifts = entity({
  path: 'lifts',
  actions: { list: 'rows' },
  fields: {
    number: text(),
    capacity: number(),
    made: date(),
    firm: reference('firms'),
    crews: references('firms'),
    status: number({ codes: { 0: 'Стоит', 1: 'Работает' } }),
  },
  // Lift 4 refers to firm 0, which is not found, so its city is an empty text.
  joins: (lift, firm) => ({ city: firm.table(firms).find(lift.firm)?.city ?? '' }),
  scopes: { tab: (lift, tab) => tab !== 'heavy' || lift.capacity >= 630 },
  samples: [
    { number: 'А-1', capacity: 400, made: '2001-05-09', firm: 2, crews: [1], status: 1 },
    { number: 'А-10', capacity: 1000, made: '2020-01-31', firm: 1, crews: [1, 12], status: 1 },
    { number: 'Б-2', capacity: 630, made: '', firm: 2, crews: [12] },
    { number: 'б-3', capacity: 400, made: '2020-12-01', firm: 0 },
  ],
})

const ask = tryout(defineModule({ entities: [firms, lifts] }))
const list = (request: string) =>
  ask('lifts/list', request) as {
    rows: Record<string, unknown>[]
    records: number
    recordsFiltered: number
  }

const filter = (column: string, type: string, typed: string) =>
  `filterModel[${column}][filterType]=text&filterModel[${column}][type]=${type}&filterModel[${column}][filter]=${typed}`
/**
 * An empty value is still sent as `values[]=`, which the test of a set with a blank relies on.
 */
const chosen = (column: string, ...values: string[]) =>
  `filterModel[${column}][filterType]=set&${values.map((value) => `filterModel[${column}][values][]=${value}`).join('&')}`
/**
 * Takes "capacity desc" as a column and its direction; a column alone sorts ascending.
 */
const sorted = (...columns: string[]) =>
  columns
    .map((column, index) => {
      const [id, direction = 'asc'] = column.split(' ')
      return `sortModel[${index}][colId]=${id}&sortModel[${index}][sort]=${direction}`
    })
    .join('&')

/**
 * The ids are compared in order, and without a sort they follow the table. Sorting by `firm` goes
 * by the texts "", "Ёлка", "Жилищник", "Жилищник", hence 4, 2, 1, 3, where the equal lifts 1 and 3
 * keep their order. By `capacity desc` and `number desc` lifts 2 and 3 lead with 1000 and 630,
 * then "б-3" precedes "А-1" at 400. In the quick search "жил" is found in the firm and "а" in the
 * number, which only lift 1 has together.
 */
const requests: [what: string, request: string, ids: number[]][] = [
  ['no request: everything', '', [1, 2, 3, 4]],
  ['a block', 'startRow=1&endRow=3', [2, 3]],
  ['text: contains, in any case', filter('number', 'contains', 'Б-'), [3, 4]],
  ['text: equals', filter('number', 'equals', 'а-1'), [1]],
  ['text: does not begin the same', filter('number', 'notContains', 'а'), [3, 4]],
  ['a number typed into a text filter', filter('capacity', 'greaterThan', '400'), [2, 3]],
  ['a date as people see it', filter('made', 'contains', '2020'), [2, 4]],
  ['a date compared as a date', filter('made', 'greaterThan', '31.01.2020'), [4]],
  ['a reference by its text', filter('firm', 'startsWith', 'елк'), [2]],
  ['an id in a list of ids, whole', filter('crews', 'contains', '1'), [1, 2]],
  ['a joined column', filter('city', 'equals', 'Москва'), [1, 3]],
  [
    'two conditions',
    'filterModel[capacity][operator]=OR&filterModel[capacity][filterType]=number' +
      '&filterModel[capacity][conditions][0][filterType]=number&filterModel[capacity][conditions][0][type]=lessThan' +
      '&filterModel[capacity][conditions][0][filter]=500&filterModel[capacity][conditions][1][filterType]=number' +
      '&filterModel[capacity][conditions][1][type]=equals&filterModel[capacity][conditions][1][filter]=1000',
    [1, 2, 4],
  ],
  [
    'a range of dates',
    'filterModel[made][filterType]=date&filterModel[made][type]=inRange' +
      '&filterModel[made][dateFrom]=2001-01-01 00:00:00&filterModel[made][dateTo]=2020-01-31 00:00:00',
    [1, 2],
  ],
  ['a set of codes', chosen('status', '1'), [1, 2]],
  ['a set with a blank', chosen('made', '', '2001-05-09'), [1, 3]],
  ['a set of references by text', chosen('firm_txt', 'Жилищник'), [1, 3]],
  ['quick search: every word, anywhere', '_GlobalSearch=жил а', [1]],
  ['texts as in a dictionary', sorted('firm'), [4, 2, 1, 3]],
  ['several columns', sorted('capacity desc', 'number desc'), [2, 3, 4, 1]],
  ['a field sent by the screen', 'firm=2', [1, 3]],
  ['a rule of the entity', 'tab=heavy', [2, 3]],
]

// A test per request, so a failure names the kind of request that broke.
for (const [what, request, ids] of requests)
  test(`a list answers: ${what}`, () => {
    expect(list(request).rows.map(({ id }) => id)).toEqual(ids)
  })

test('the counts tell the scope apart from the filters', () => {
  // The field `firm` belongs to the scope and leaves lifts 1 and 3, so `records` is 2. The filter
  // then keeps only "Б-2", which lowers `recordsFiltered` alone.
  expect(list(`firm=2&${filter('number', 'contains', 'Б')}`)).toMatchObject({
    records: 2,
    recordsFiltered: 1,
  })
})

test('groups carry counts and sums, and open by their keys, level by level', () => {
  const groups =
    'rowGroupCols[0][field]=firm_txt&rowGroupCols[1][field]=capacity&valueCols[0][field]=status&valueCols[0][aggFunc]=sum'
  const top = list(groups)
  // At a group level both counts are numbers of groups, not of lifts: no firm, "Ёлка" and
  // "Жилищник".
  expect(top).toMatchObject({ records: 3, recordsFiltered: 3 })
  // The groups come in the order of their texts, with the empty one first. Under "Жилищник" the
  // status 1 of lift 1 and the missing one of lift 3 add up to 1.
  expect(top.rows).toMatchObject([
    { firm_txt: '', childCount: 1, status: 0 },
    { firm_txt: 'Ёлка', childCount: 1, status: 1 },
    { firm_txt: 'Жилищник', childCount: 2, status: 1 },
  ])
  // The dot tells the id of a group from the plain number of a record.
  expect(top.rows.every(({ id }) => String(id).includes('.'))).toBe(true)
  // One key opens the second level, where lifts 1 and 3 form the groups 400 and 630, here in
  // descending order.
  const second = list(`${groups}&groupKeys[]=Жилищник&${sorted('capacity desc')}`)
  expect(second.rows.map(({ capacity }) => capacity)).toEqual([630, 400])
  // Two keys cover both group columns, so the reply holds a record instead of groups.
  expect(list(`${groups}&groupKeys[]=Жилищник&groupKeys[]=630`).rows).toMatchObject([{ id: 3 }])
  // The empty key opens the group of lifts without a firm, which is lift 4 with its capacity of
  // 400.
  expect(list(`${groups}&groupKeys[]=`).rows).toMatchObject([{ capacity: 400 }])
})

test('every reference and code has its text beside it', () => {
  // Covers three sources in one row: the text of a reference, the title of a code and a joined
  // column.
  expect(list('').rows[1]).toMatchObject({ firm_txt: 'Ёлка', status_txt: 'Работает', city: 'Химки' })
})

test('a list keeps its own order until it is asked for another, and tells which records have files', () => {
  expect(ask('firms/list', '')).toMatchObject({
    rows: [
      { id: 2, files: 0 },
      { id: 1, files: 1 },
    ],
  })
  // `files` is not among the declared fields, yet it can be filtered like one: only firm 1 has an
  // attachment.
  expect(ask('firms/list', chosen('files', '1'))).toMatchObject({ rows: [{ id: 1 }] })
})
