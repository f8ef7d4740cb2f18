/*
 * Checks the validators with tables of inputs and the exact message that each should give.
 */
import { expect, test } from '@playwright/test'
import { validateBik, validateKs, validateRs } from './account-checks.ts'

const bik = '044525225'
const correspondent = '30101810400000000225'

test('a BIK has nine digits', () => {
  for (const [value, message] of [
    ['', 'БИК пуст'],
    ['04452522x', 'БИК может состоять только из цифр'],
    ['04452522', 'БИК может состоять только из 9 цифр'],
    [bik, 'БИК корректный'],
  ] as const)
    expect(validateBik(value)).toEqual({ isValid: value === bik, message })
})

test('each kind of account is checked against its own digits of the BIK', () => {
  // The two BIKs both end in 225 but differ in the digits that a К/С uses, 25 against 30, so the
  // same correspondent account passes with one and fails with the other. The two 407… accounts
  // differ in one digit, the ninth, which is the control key. An expected `undefined` means no
  // verdict at all.
  const cases = [
    [validateKs, correspondent, bik, 'К/С корректный'],
    [validateRs, correspondent, bik, 'Неправильное контрольное число'],
    [validateRs, '40702810038000000001', bik, 'Неправильное контрольное число'],
    [validateRs, '40702810938000000001', bik, 'Счет корректный'],
    [
      validateKs,
      correspondent,
      '044030225',
      'Неправильное контрольное число. Возможно не правильно указан БИК',
    ],
    [validateKs, '301x', bik, 'К/С может состоять только из цифр'],
    [validateRs, '407', bik, 'Р/С может состоять только из 20 цифр'],
    [validateKs, correspondent, '0445', undefined],
    [validateRs, correspondent, '0445', 'Сначала укажите корректный БИК'],
  ] as const
  // The second argument of `expect` names the failing pair, as the cases share one test.
  for (const [validate, account, bank, message] of cases)
    expect(validate(account, bank)?.message, `${account} at ${bank}`).toBe(message)
})
