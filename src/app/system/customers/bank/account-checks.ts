/**
 * Validates a bank's BIK and the two kinds of account held under it, giving a verdict with a
 * message to show. The digit checks run first, and their `undefined` lets `??` go on to the
 * control key. Both account checks need a valid BIK, because they slice digits out of it.
 */
interface Verdict {
  isValid: boolean
  message: string
}

const failed = (message: string): Verdict => ({ isValid: false, message })
const passed = (message: string): Verdict => ({ isValid: true, message })

function wrongDigits(name: string, value: string, length: number): Verdict | undefined {
  if (!value) return failed(`${name} пуст`)
  if (/\D/.test(value)) return failed(`${name} может состоять только из цифр`)
  if (value.length !== length) return failed(`${name} может состоять только из ${length} цифр`)
}

/**
 * Repeated over all 23 digits. For `025` and `30101810400000000225` the products add up to 110,
 * which ends in 0, so the key is right; with `030` in front they give 96, and it is wrong.
 */
const weights = [7, 1, 3]

/** The Bank of Russia's control key, over three digits of the bank and the twenty of the account. */
const hasRightKey = (digits: string) =>
  [...digits].reduce((sum, digit, index) => sum + Number(digit) * weights[index % weights.length]!, 0) %
    10 ===
  0

export const validateBik = (bik: string): Verdict => wrongDigits('БИК', bik, 9) ?? passed('БИК корректный')

/** There is no verdict without a valid BIK. */
export function validateKs(ks: string, bik: string): Verdict | undefined {
  if (!validateBik(bik).isValid) return undefined
  return (
    wrongDigits('К/С', ks, 20) ??
    (hasRightKey(`0${bik.slice(4, 6)}${ks}`)
      ? passed('К/С корректный')
      : failed('Неправильное контрольное число. Возможно не правильно указан БИК'))
  )
}

export function validateRs(rc: string, bik: string): Verdict {
  if (!validateBik(bik).isValid) return failed('Сначала укажите корректный БИК')
  return (
    wrongDigits('Р/С', rc, 20) ??
    (hasRightKey(bik.slice(-3) + rc) ? passed('Счет корректный') : failed('Неправильное контрольное число'))
  )
}
