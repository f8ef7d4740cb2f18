/*
 * Checks the contract rules as plain functions, with tables of inputs and expected results and no
 * browser page. Each editor case lays a few values over the base contract `oneOff` and expects the
 * exact set of fields to change, so an extra field fails the test as surely as a missing one.
 */
import { expect, test } from '@playwright/test'
import { priceSum } from './contract.ts'
import { advanceOf, afterChange, proposalPresets, requestPresets } from './rules.ts'

const friday = '2024-03-01'
/**
 * Five working days from a Friday: counting starts on Monday the 4th and ends on Friday the 8th of
 * March.
 */
const oneOff = { ctp: '1', cntp: '0', cndd: '5', pay: '1', dstart: friday, dsing: '2024-02-20' }
const ends = (day: string) => ({ cndat: day, dend: day })

test('what follows a change in the editor', () => {
  // Eleven working days jump two whole weeks to the 15th, then step one working day to Monday the
  // 18th. Huge counts make the date invalid and so change nothing. An end date of 2024-12-31 does
  // not match the counted days, so it survives when the days are dropped, while 2024-03-08 is
  // cleared.
  const cases: [changed: string, values: object, changes: object][] = [
    ['cndd', { cndd: '1' }, ends('2024-03-04')],
    ['cndd', {}, ends('2024-03-08')],
    ['cndd', { cndd: '11' }, ends('2024-03-18')],
    ['dstart', { dstart: '2024-03-02' }, ends('2024-03-08')],
    ['cntp', { cntp: '1', cndd: '1' }, ends('2024-03-02')],
    ['cndd', { cndd: '9999999999' }, {}],
    ['cndd', { cndd: '9'.repeat(400) }, {}],
    ['cndd', { cndd: '0' }, {}],
    ['cndd', { dstart: '' }, {}],
    ['cndd', { ctp: '0' }, {}],
    ['ctp', { ctp: '0', ...ends('2024-03-08') }, { cndd: '', cnpay: '', ...ends('') }],
    ['ctp', { ctp: '0', ...ends('2024-12-31') }, { cndd: '', cnpay: '', cndat: '' }],
    ['tp', { tp: '30' }, { price_per: '', price_cht: '', price_full: '', price_sur: '' }],
    ['tp', { tp: '10' }, {}],
    ['cntp', { cntp: '5', ...ends('2024-03-08') }, ends('')],
    ['cntp', { cntp: '5', ...ends('2024-12-31') }, { cndat: '' }],
    ['dstart', { cntp: '5' }, {}],
    ['dsing', {}, { dstart: '2024-02-20' }],
    ['comment', {}, {}],
    ['pay', { pay: '3', cntp: '5' }, { pay_tp: '0', prepay: '', cnpay: '' }],
    ['pay', { pay: '2', ctp: '0' }, {}],
  ]
  // The message names the failing case, since they all share one test.
  for (const [changed, values, changes] of cases)
    expect(afterChange(changed, { ...oneOff, ...values }), `${changed} ${JSON.stringify(values)}`).toEqual(
      changes,
    )
})

test("a proposal's price needs its kind", () => {
  // `tp` is a position in the price fields counted from 1, so 9 finds no field and the price is
  // dropped. An undefined `action` overrides the default one and presets nothing.
  const cases: [params: object, presets: object][] = [
    [
      { tp: '4', price: '100', quan: '3', kp: '7' },
      { price_sur: '100', quan: '3', kp: '7' },
    ],
    [{ tp: '2', price: '100' }, { price_cht: '100' }],
    [{ tp: '1', quan: '3' }, { quan: '3' }],
    [{ tp: '9', price: '100' }, {}],
    [{ action: undefined, quan: '3' }, {}],
  ]
  for (const [params, presets] of cases)
    expect(proposalPresets({ action: 'addAgree', ...params })).toEqual(presets)
})

test("a request takes the contract's date only with its number of lifts", () => {
  // Two kinds have a price here, and the first of them, 3, is taken.
  expect(requestPresets({ dsing: friday, quan: 3, price_per: 0, price_full: 1, price_sur: 1 })).toEqual({
    tp: '3',
    cnt: 3,
    dsing: friday,
  })
  // A quantity of '0' is not above zero, so both the count and the date are left out.
  expect(requestPresets({ dsing: friday, quan: '0', price_sur: '100' })).toEqual({ tp: '4' })
})

test("a contract's prices add up to kopecks", () => {
  // `toBe` compares exactly, so a leftover of binary addition would fail. The input mixes a
  // number, a numeric string and null.
  expect(priceSum({ price_per: 1100.1, price_cht: '2200.2', price_full: null })).toBe(3300.3)
})

test('the advance that a contract proposes', () => {
  const payments = [
    { pay: 1, pay_tp: 0 },
    { pay: 2, pay_tp: 1, prepay: 30 },
    { pay: 2, pay_tp: 2, prepay: 5000 },
    { pay: 3 },
  ]
  // An advance of 5000 is not in per cent, so it gives an empty string, as does `pay` 3.
  expect(payments.map(advanceOf)).toEqual(['100', '30', '', ''])
})
