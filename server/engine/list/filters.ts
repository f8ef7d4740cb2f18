/*
 * Turns the filter of one column into a test that runs on a record. A filter holds one condition
 * or several joined by an operator, and the `filterType` of a condition leads to a set, range or
 * text test. The request is parsed while the test is built, so a run over many records only reads
 * the column and compares.
 */
import { numberOf, recordOf, type Sent, type SentRecord, textOf } from '../../http/fields.ts'
import { isoDate } from '../definition/dates.ts'
import type { Row } from '../definition/definitions.ts'
import { type Column, inDictionary } from './columns.ts'

export type Test = (record: Row) => boolean

/** The test for one column's filter, as the grid sends it. */
export function filterTest(column: Column, sent: Sent): Test {
  const filter = recordOf(sent)
  // Without an operator the filter is itself the only condition.
  const conditions = filter.operator ? conditionsOf(filter) : [filter]
  const tests = conditions.map((condition) => conditionTest(column, condition))
  // Any operator but `OR` requires all conditions to hold.
  return textOf(filter.operator) === 'OR'
    ? (record) => tests.some((test) => test(record))
    : (record) => tests.every((test) => test(record))
}

/**
 * Accepts both shapes: a collection under `conditions`, or the pair `condition1` and `condition2`.
 */
function conditionsOf({ conditions, condition1, condition2 }: SentRecord): SentRecord[] {
  return (conditions ? Object.values(recordOf(conditions)) : [condition1, condition2]).map(recordOf)
}

function conditionTest(column: Column, condition: SentRecord): Test {
  const type = textOf(condition.type)
  // Both blank tests go by the shown text and come before `filterType`, so they work alike for all
  // kinds of column.
  if (type === 'blank') return (record) => column.text(record) === ''
  if (type === 'notBlank') return (record) => column.text(record) !== ''
  switch (condition.filterType) {
    case 'set':
      return setTest(column, condition)
    case 'number':
      return rangeTest(type, numberOf(condition.filter), numberOf(condition.filterTo), (record) =>
        Number(column.value(record)),
      )
    // Both sides are cut to the day, so a `dateTo` of "2020-01-31 00:00:00" still includes that
    // day.
    case 'date':
      return rangeTest(type, day(condition.dateFrom), day(condition.dateTo), (record) =>
        day(String(column.value(record))),
      )
    default:
      return textTest(column, type, textOf(condition.filter).trim())
  }
}

/** An empty value among the chosen ones finds records without a value. */
function setTest(column: Column, { values }: SentRecord): Test {
  const chosen = new Set(Object.values(recordOf(values)).map(textOf))
  return (record) => {
    const value = column.value(record)
    // An empty list of ids falls through to the next line, where its text is compared.
    if (Array.isArray(value) && value.length) return value.some((entry) => chosen.has(String(entry)))
    // A value is found by its text or by itself: status 1 by "Работает" or by "1". Null is found
    // only by its text, never by the word "null".
    return chosen.has(column.text(record)) || (value !== null && chosen.has(String(value)))
  }
}

const containing: Record<string, (text: string, typed: string) => boolean> = {
  contains: (text, typed) => text.includes(typed),
  notContains: (text, typed) => !text.includes(typed),
  startsWith: (text, typed) => text.startsWith(typed),
  endsWith: (text, typed) => text.endsWith(typed),
  equals: (text, typed) => text === typed,
  notEqual: (text, typed) => text !== typed,
}

/** People type what they see: a name, a date such as `05.03.2024`, or an id in a list of ids. */
function textTest(column: Column, type: string, typed: string): Test {
  // The order of the checks below matters. Digits typed for a list of ids mean a whole id, so 1
  // does not find 12. The text comparisons come next, so "contains" on a date looks at the date as
  // shown. Only types such as `greaterThan` get as far as the date and number ranges; what was
  // typed is then converted to the form of the stored value.
  const wanted = inDictionary(typed)
  const contains = containing[type]
  if (column.kind === 'references' && /^\d+$/.test(typed)) return idsTest(column, type, typed)
  if (column.kind === 'reference' && type === 'equals' && /^\d+$/.test(typed))
    return (record) => column.value(record) === Number(typed) || column.text(record) === typed
  if (contains) return (record) => contains(inDictionary(column.text(record)), wanted)
  if (column.kind === 'date')
    return rangeTest(type, day(isoDate(typed)), '', (record) => day(String(column.value(record))))
  if (column.kind === 'number' && !Number.isNaN(Number(typed)))
    return rangeTest(type, Number(typed), 0, (record) => Number(column.value(record)))
  // Reached by text columns, and by number columns when the typed text is no number.
  return rangeTest(type, wanted, '', (record) => inDictionary(column.text(record)))
}

/**
 * Types that begin with "not" find the records without the id, including those that have no list;
 * all other types find the records with it.
 */
function idsTest(column: Column, type: string, typed: string): Test {
  const isWithout = type.startsWith('not')
  return (record) => {
    const ids = column.value(record)
    return (Array.isArray(ids) && ids.includes(Number(typed))) !== isWithout
  }
}

/**
 * `to` matters only for `inRange`, which includes both ends; callers with a single bound pass a
 * filler. A type that is not in the table lets all records through.
 */
function rangeTest<T extends string | number>(type: string, from: T, to: T, read: (record: Row) => T): Test {
  const tests: Record<string, (value: T) => boolean> = {
    equals: (value) => value === from,
    notEqual: (value) => value !== from,
    lessThan: (value) => value < from,
    lessThanOrEqual: (value) => value <= from,
    greaterThan: (value) => value > from,
    greaterThanOrEqual: (value) => value >= from,
    inRange: (value) => value >= from && value <= to,
  }
  const test = tests[type]
  return test ? (record) => test(read(record)) : () => true
}

/**
 * ISO dates of ten characters sort as text in the order of time, so the range tests can compare
 * them as strings.
 */
const day = (date: Sent | undefined) => textOf(date).slice(0, 10)
