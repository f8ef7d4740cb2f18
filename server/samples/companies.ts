import type { Random } from './random.ts'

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

export interface Company {
  name: string
  inn: string
  kpp: string
  ogrn: string
}

export function company(random: Random): Company {
  const region = random.pick(['77', '50'])
  const office = `${region}${random.whole(10, 99)}`
  const number = random.chance(60) ? ` ${random.whole(2, 99)}` : ''
  return {
    name: `${random.pick(kinds)} «${random.pick(names)}${number}»`,
    inn: withTaxCheck(`${office}${random.whole(10_000, 99_999)}`),
    kpp: `${office}01001`,
    ogrn: withStateCheck(`1${random.whole(10, 24)}${region}${random.whole(1_000_000, 9_999_999)}`),
  }
}

/** The last digit of a firm's tax number follows from the first nine. */
function withTaxCheck(digits: string) {
  const weights = [2, 4, 10, 3, 5, 9, 4, 6, 8]
  const sum = weights.reduce((total, weight, index) => total + weight * Number(digits[index]), 0)
  return `${digits}${(sum % 11) % 10}`
}

const withStateCheck = (digits: string) => `${digits}${(Number(digits) % 11) % 10}`
