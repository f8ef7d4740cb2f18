/*
 * Checks the rules of printing that need no page: which boxes go with which document, how they
 * exclude each other, how acts are paired and what stops a start. The functions are called
 * directly, without a browser.
 */
import { expect, test } from '@playwright/test'
import { documentsOf, obstacle } from './documents.ts'
import { defaults, interlocked, lockedBoxes, offeredBoxes, type PrintOptions } from './options.ts'

/**
 * Contradictory on purpose, since A5 and `double` exclude each other; `interlocked` has to sort it
 * out.
 */
const allTicked = { ...defaults, remake: true, duplex: true, format_a5: true, for_etp: true, double: true }

test('each kind of document offers its own boxes, and the others are switched off', () => {
  // For single acts in one file `double` is offered but not on, because A5 is ticked as well and
  // wins. In the Word row `fone` falls from 1 to 0.
  const cases: [Partial<PrintOptions>, offered: string, on: string][] = [
    [{ ftype: 'doc', fone: 1 }, 'inone', 'inone'],
    [{ ffile: 'prot' }, 'remake inone duplex for_etp', 'inone remake duplex for_etp'],
    [{ ffile: 'prot', fone: 1 }, 'remake inone duplex', 'fone inone remake duplex'],
    [{ ffile: 'act' }, 'inone format_a5 duplex', 'inone duplex format_a5'],
    [{ ffile: 'act', fone: 1 }, 'inone format_a5 double duplex', 'fone inone duplex format_a5'],
    [{ ffile: 'act2', fone: 1 }, 'inone duplex', 'fone inone duplex'],
  ]
  for (const [choice, offered, on] of cases) {
    const options = interlocked({ ...allTicked, ...choice })
    // Both true and 1 become 1 here, so `fone` is listed among the boxes. The names follow the key
    // order of `defaults`, unlike the offered ones, which follow the dialog.
    const switchedOn = Object.entries(options).flatMap(([name, value]) => (Number(value) === 1 ? name : []))
    expect([offeredBoxes(options).join(' '), switchedOn.join(' ')]).toEqual([offered, on])
  }
})

test('two to a sheet needs both sides and excludes A5', () => {
  // Both cases rely on `ffile` being 'act' in the defaults; `fone` must be 1, or `double` would be
  // cleared as not offered.
  const double = interlocked({ ...defaults, fone: 1, double: true })
  expect([double.duplex, lockedBoxes(double)]).toEqual([true, ['format_a5', 'duplex']])
  expect(lockedBoxes(interlocked({ ...defaults, fone: 1, format_a5: true }))).toEqual(['double'])
})

test('acts are paired within their kind', () => {
  // Kind a has the ids 1, 3, 4, 5, 7 and kind b has 2 and 6. The leftover 7 stays alone, although
  // b follows.
  const chosen = [...'abaaaba'].map((mname, place) => ({ id: place + 1, mname }))
  expect(documentsOf(chosen, 'act2')).toEqual([[1, 3], [4, 5], [7], [2, 6]])
})

test('what keeps the printing from starting', () => {
  const cases: [count: number, email: string | undefined, title: string | undefined][] = [
    [0, undefined, 'Не выбраны документы!'],
    [51, undefined, undefined],
    [50, 'a@b.ru', undefined],
    [51, 'a@b.ru', 'Слишком много документов!'],
    [1, 'a@b', 'Не указан EMail!'],
  ]
  for (const [count, email, title] of cases)
    expect(obstacle(count, { ...defaults, toEmail: Boolean(email), email: email ?? '' })?.[0]).toBe(title)
})
