/**
 * Lists sample banks and derives account numbers whose ninth digit is a check key for the bank's
 * bik.
 */
export const banks = [
  {
    bank: 'ПАО Сбербанк',
    bik: '044525225',
    ks: '30101810400000000225',
    address: 'г Москва, ул Вавилова, д 19',
  },
  {
    bank: 'АО «АЛЬФА-БАНК»',
    bik: '044525593',
    ks: '30101810200000000593',
    address: 'г Москва, ул Каланчёвская, д 27',
  },
  {
    bank: 'Банк ВТБ (ПАО)',
    bik: '044525187',
    ks: '30101810700000000187',
    address: 'г Москва, ул Воронцовская, д 43 стр 1',
  },
  {
    bank: 'АО «Россельхозбанк»',
    bik: '044525111',
    ks: '30101810200000000111',
    address: 'г Москва, Гагаринский пер, д 3',
  },
]

/** A company's rouble account that ends in these eleven digits, with the key that fits the bank. */
export function settlementAccount(bik: string, ending: string): string {
  const digits = [...`${bik.slice(-3)}407028100${ending}`]
  const sum = digits.reduce((total, digit, index) => total + Number(digit) * [7, 1, 3][index % 3]!, 0)
  // For bik 044525225 and the ending 00000000001 the sum is 114, so the key is 4 * 3 % 10 = 2,
  // which brings the sum to 120.
  return `40702810${((sum % 10) * 3) % 10}${ending}`
}
