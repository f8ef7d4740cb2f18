/*
 * Draws simple sample addresses and writes them on one line.
 */
import type { Random } from './random.ts'

const cities = ['Москва', 'Химки', 'Мытищи', 'Балашиха', 'Подольск', 'Королёв', 'Люберцы', 'Красногорск']

const streets = [
  'ул. Ленина',
  'ул. Лесная',
  'ул. Мира',
  'ул. Гагарина',
  'ул. Садовая',
  'ул. Молодёжная',
  'ул. Советская',
  'ул. Школьная',
  'ул. Победы',
  'ул. Космонавтов',
  'ул. Строителей',
  'ул. Парковая',
  'пр-кт. Октябрьский',
  'пр-кт. Ленинский',
  'б-р Южный',
  'ш. Рублёвское',
  'наб. Речная',
  'пер. Тихий',
]

export interface Place {
  city: string
  street: string
  house: string
}

/**
 * City and street are drawn independently, so any street can appear in any city. One house in five
 * or so also has a building number, as in 12 корп. 3.
 */
export const place = (random: Random): Place => ({
  city: random.pick(cities),
  street: random.pick(streets),
  house: `${random.whole(1, 120)}${random.chance(20) ? ` корп. ${random.whole(1, 4)}` : ''}`,
})

export const address = ({ city, street, house }: Place) => `г. ${city}, ${street}, д. ${house}`
