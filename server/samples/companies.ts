/*
 * Makes sample organisations with registration numbers whose check digits add up. A tax office of
 * four digits is drawn first, because the inn and kpp begin with it and the ogrn repeats its
 * region. The two check functions then append the last digits.
 */
import type { Random } from './random.ts'

/**
 * Repeated entries weight the draw: ООО comes up three times in nine.
 */
const kinds = ['ООО', 'ООО', 'ООО', 'АО', 'ТСЖ', 'ТСН', 'ГБУ', 'МУП', 'ПАО']

const names = [
  'Управдом',
  'Жилищник',
  'Комфорт',
  'Уютный дом',
  'Лифтсервис',
  'Городской стандарт',
  'Мослифтмонтаж',
  'Эксплуатация зданий',
  'Высота',
  'Новый квартал',
  'Домоуправление',
  'Строймонтаж',
  'Вертикаль',
  'Содружество',
  'Территория',
  'Бизнес-центр Север',
  'Торговый двор',
  'Поликлиника',
  'Меридиан',
  'Подъём',
]

export interface Registration {
  inn: string
  kpp: string
  ogrn: string
}

export interface Company extends Registration {
  name: string
}

export function company(random: Random): Company {
  const office = taxOffice(random)
  const number = random.chance(60) ? ` ${random.whole(2, 99)}` : ''
  return { name: `${random.pick(kinds)} «${random.pick(names)}${number}»`, ...registration(random, office) }
}

/** Four digits, of which the first two are the region: Moscow or the land around it. */
export const taxOffice = (random: Random, region = random.pick(['77', '50'])) =>
  `${region}${random.whole(10, 99)}`

/**
 * The inn has 9 drawn digits and one check digit, the ogrn 12 and one.
 */
export const registration = (random: Random, office: string): Registration => ({
  inn: withTaxCheck(`${office}${random.whole(10_000, 99_999)}`),
  kpp: `${office}01001`,
  ogrn: withStateCheck(
    `1${random.whole(10, 24)}${office.slice(0, 2)}${random.whole(1_000_000, 9_999_999)}`,
    11,
  ),
})

/** An individual entrepreneur has longer numbers and no KPP. */
export const personalRegistration = (random: Random, office: string): Registration => ({
  inn: withTaxCheck(withTaxCheck(`${office}${random.whole(100_000, 999_999)}`)),
  kpp: '',
  ogrn: withStateCheck(
    `3${random.whole(10, 24)}${office.slice(0, 2)}${random.whole(100_000_000, 999_999_999)}`,
    13,
  ),
})

/** A check digit of a tax number follows from the digits before it. */
function withTaxCheck(digits: string) {
  // The weights are aligned to the right: nine digits start at 2, ten at 7 and eleven at 3. That
  // is why a personal number can pass through here twice.
  const weights = [3, 7, 2, 4, 10, 3, 5, 9, 4, 6, 8].slice(-digits.length)
  const sum = weights.reduce((total, weight, index) => total + weight * Number(digits[index]), 0)
  // 771234567 weighs 221, and 221 % 11 gives the digit 1. A remainder of 10 becomes 0.
  return `${digits}${(sum % 11) % 10}`
}

/**
 * At most 14 digits arrive here, which a number still holds exactly.
 */
const withStateCheck = (digits: string, divisor: number) => `${digits}${(Number(digits) % divisor) % 10}`
