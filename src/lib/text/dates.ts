/** The result for an empty or unreadable text: 31 December 1899, local time. */
const nullDate = () => new Date(1899, 11, 31)

/**
 * Each list runs from January, so an index from `getMonth()` fits directly.
 */
const monthNames = {
  full: 'Январь Февраль Март Апрель Май Июнь Июль Август Сентябрь Октябрь Ноябрь Декабрь'.split(' '),
  genitive: 'Января Февраля Марта Апреля Мая Июня Июля Августа Сентября Октября Ноября Декабря'.split(' '),
  short: 'Янв Фев Мар Апр Май Июн Июл Авг Сен Окт Ноя Дек'.split(' '),
}

/**
 * Months count from 1 here. Whatever has no name, such as 0, 13 or an unreadable text, is returned
 * unchanged.
 */
const monthName =
  (names: string[], fromText = false) =>
  <T>(month: T): string | T => {
    const number = fromText && typeof month === 'string' ? Number(month) : month
    return (typeof number === 'number' && names[number - 1]) || month
  }

export const lg = {
  FullMonth: monthName(monthNames.full),
  FullMonthly: monthName(monthNames.genitive),
  ShortMonth: monthName(monthNames.short, true),
}

const two = (value: number) => String(value).padStart(2, '0')

/**
 * Expects year, month and day in this order, joined by hyphens; missing time parts count as 0.
 */
function localDate(date = '', time = '00:00:00'): Date {
  const [year, month, day, ...rest] = date.split('-').map(Number)
  // `!year` catches NaN as well as the 0 of 0000-00-00.
  if (!year || month === undefined || day === undefined || rest.length) return nullDate()
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(Number)
  const moment = new Date(year, month - 1, day, hours, minutes, seconds)
  // `Date` takes the years 0 to 99 for 1900 to 1999.
  if (year < 100) moment.setFullYear(year)
  return moment
}

/** Reads a date of the server as local time. Fractions and time zones are ignored. */
export function _sqlToDate(text?: string | null): Date {
  let rest = String(text ?? '').trim()
  // Cuts fractions and positive offsets: '2024-03-05T10:15:00.123Z' loses '.123Z' and keeps 19
  // characters.
  for (const mark of ['.', '+']) if (rest.indexOf(mark) > 0) rest = rest.slice(0, rest.indexOf(mark))
  // A `Z` directly after the seconds survives the cuts and makes 20 characters; without it the
  // usual 19 remain.
  if (rest.length === 20) rest = rest.slice(0, -1)
  if (rest.length === 10) return localDate(rest)
  if (rest.length !== 19) return nullDate()
  return localDate(...(rest.split(rest.includes('T') ? 'T' : ' ') as [string, string]))
}

const firstYear = 1900

const isMonth = (year: number, month: number) => year >= firstYear && month >= 1 && month <= 12

/** A typed date, such as 31.12.2027 or 2027-12-31, in the server's format; undefined if there is no such day. */
export function readDate(text: string): string | undefined {
  const plain = text.trim()
  const russian = /^(\d{1,2})\.(\d{1,2})\.(\d{4})$/.exec(plain)
  // The Russian order is day, month, year, so '5.3.2027' is reversed to 2027, 3, 5 and both forms
  // continue alike.
  const parts = russian ? russian.slice(1).reverse() : /^(\d{4})-(\d\d)-(\d\d)$/.exec(plain)?.slice(1)
  const [year = 0, month = 0, day = 0] = (parts ?? []).map(Number)
  // Day 0 is the last day of the month before. As `Date` counts months from 0, (2027, 2, 0) is 28
  // February, so 29 is refused. A text matching neither pattern arrives here as zeros and fails at
  // the year.
  if (!isMonth(year, month) || day < 1 || day > new Date(year, month, 0).getDate()) return undefined
  return [year, two(month), two(day)].join('-')
}

/** The same for a month, such as 12.2027 or 2027-12. */
export function readMonth(text: string): string | undefined {
  const plain = text.trim()
  const russian = /^(\d{1,2})\.(\d{4})$/.exec(plain)
  const parts = russian ? russian.slice(1).reverse() : /^(\d{4})-(\d\d)$/.exec(plain)?.slice(1)
  const [year = 0, month = 0] = (parts ?? []).map(Number)
  // The year needs no padding, since `isMonth` has already refused those below 1900.
  return isMonth(year, month) ? `${year}-${two(month)}` : undefined
}

/**
 * The 1899 date for unreadable text has a negative time, and an invalid `Date` gives NaN; both
 * fail this comparison.
 */
const isKnown = (date: Date) => date.getTime() > 0

/** Formats a date of the server. A text that isn't a date after 1970 is shown as it came. */
export function fromDB<T extends string | null | undefined>(text: T, form = 'd.m.Y'): string | T {
  const date = _sqlToDate(text)
  return isKnown(date) ? format(form, date) : text
}

/**
 * The letters `n`, `j`, `h` and `X` give numbers without a leading zero; `m`, `d`, `H` and `i` are
 * their padded counterparts.
 */
const letters: Record<string, (date: Date) => string | number> = {
  Y: (date) => date.getFullYear(),
  y: (date) => two(date.getFullYear() % 100),
  n: (date) => date.getMonth() + 1,
  m: (date) => two(date.getMonth() + 1),
  M: (date) => monthNames.short[date.getMonth()]!,
  F: (date) => monthNames.full[date.getMonth()]!,
  f: (date) => monthNames.genitive[date.getMonth()]!,
  j: (date) => date.getDate(),
  d: (date) => two(date.getDate()),
  h: (date) => date.getHours(),
  H: (date) => two(date.getHours()),
  X: (date) => date.getMinutes(),
  i: (date) => two(date.getMinutes()),
  s: (date) => two(date.getSeconds()),
}

/**
 * Characters without an entry stay as they are, such as dots or the `T` in 'Y-m-dTH:i'. `??`
 * matters here: `h` gives 0 at midnight, which `||` would replace with the letter.
 */
const formatF = (letter: string, date: Date) => letters[letter]?.(date) ?? letter

export const format = (form = '', date = new Date()) =>
  [...form].map((letter) => formatF(letter, date)).join('')

/**
 * Numbers are milliseconds, unlike in `ago`.
 */
export const toInput = (value: Date | string | number = new Date()) =>
  format('Y-m-d', value instanceof Date ? value : new Date(value))

/** Chooses the Russian plural form: for 1, for 2 to 4, for 5 and more. */
export function getNounForm(number: number, [one, few, many]: readonly [string, string, string]): string {
  const rest = Math.abs(number)
  // Has to come first: 11 to 14 would otherwise be judged by their last digit, so that 111 took
  // the form of 1.
  if (rest % 100 >= 5 && rest % 100 <= 19) return many
  if (rest % 10 === 1) return one
  return rest % 10 >= 2 && rest % 10 <= 4 ? few : many
}

/**
 * Limits and units are in seconds. `ago` takes the first span whose limit is not reached, so the
 * limits must rise, and the infinite last one ensures a match. Weeks run up to 30; from there on,
 * 18,144,000 / 2,628,000 gives 6 months.
 */
const spans: [limit: number, unit: number, forms: readonly [string, string, string]][] = [
  [3_600, 60, ['минуту', 'минуты', 'минут']],
  [86_400, 3_600, ['час', 'часа', 'часов']],
  [604_800, 86_400, ['день', 'дня', 'дней']],
  [18_144_000, 604_800, ['неделя', 'недели', 'недель']],
  [Number.POSITIVE_INFINITY, 2_628_000, ['месяц', 'месяца', 'месяцев']],
]

/** How long ago something was. Numbers above five million are seconds since 1970, smaller ones are minutes. */
export function ago(value: number): string {
  const seconds = value > 5_000_000 ? Math.floor(Date.now() / 1000) - value : value * 60
  // Also covers a moment in the future, whose difference is negative.
  if (seconds < 60) return 'Только что'
  const [, unit, forms] = spans.find(([limit]) => seconds < limit)!
  const count = Math.floor(seconds / unit)
  return `${count} ${getNounForm(count, forms)}`
}

/** Older functions, which deployments' scripts still call. */
export const TransFromSQL = {
  // Goes by length alone and doesn't trim: 24 characters are a date with `T`, milliseconds and
  // `Z`, 19 a date and time parted by a blank, 10 a mere date.
  getDate(text?: string | null): Date {
    const value = String(text ?? '')
    if (value.length === 24) return localDate(...(value.split('.')[0]!.split('T') as [string, string]))
    if (value.length === 19) return localDate(...(value.split(' ') as [string, string]))
    return value.length === 10 ? localDate(value) : nullDate()
  },

  date(text?: string | null, empty = ''): string {
    const date = _sqlToDate(text)
    // The bound is 1950, so both 1900-01-01 and the 1899 date for unreadable text count as empty,
    // while 1965 is still shown, unlike in `fromDB`.
    return date.getFullYear() < 1950 ? empty : date.toLocaleDateString()
  },

  dateTime(text?: string | null, empty = '', separator = ' ', withoutSeconds = false): string {
    const value = String(text ?? '').trim()
    // A mere date of 10 characters ends here as well, and the result is '' even if `empty` is
    // given.
    if (value.length !== 19) return ''
    const [date, time = ''] = value.split(' ')
    return TransFromSQL.date(date, empty) + separator + (withoutSeconds ? time.slice(0, 5) : time)
  },
}
