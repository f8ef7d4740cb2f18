/*
 * Makes random houses in Moscow and in towns around it, and writes out their addresses. The house
 * function takes a district by index or draws one, picks one of its streets and returns a flat
 * record of address parts, codes and coordinates. The address functions read that record and build
 * on one another: the street part goes into the full address, and that into the postal one.
 */
import type { Random } from './random.ts'

/**
 * The part of a house record that is the same for all houses of one district or town.
 */
interface District {
  city: string
  /** Empty for a town that has no districts. */
  name: string
  postcode: number
  okato: string
  oktmo: string
  /** Kilometres beyond the ring road; 0 within it. */
  beltway: number
  /** With the coordinates of their middle. */
  streets: [type: string, name: string, latitude: number, longitude: number][]
}

/**
 * The numbers are the middle of longer codes: 293_554 becomes 45293554000 and 397 becomes
 * 45397000. A district beyond the ring road sets beltway again after spreading this.
 */
const moscow = (name: string, postcode: number, okato: number, oktmo: number) => ({
  city: 'Москва',
  name,
  postcode,
  okato: `45${okato}000`,
  oktmo: `45${oktmo}000`,
  beltway: 0,
})

/**
 * The code 83 becomes 46483000000 and 46783000001. The empty name leaves the district out of the
 * house record.
 */
const town = (city: string, postcode: number, code: number, beltway: number) => ({
  city,
  name: '',
  postcode,
  okato: `464${code}000000`,
  oktmo: `467${code}000001`,
  beltway,
})

/**
 * The index in this list is what house takes as its district, so a new entry anywhere but at the
 * end shifts the others. Each entry needs at least one street, or the destructuring in house would
 * throw.
 */
const districts: District[] = [
  {
    ...moscow('Академический', 117_292, 293_554, 397),
    streets: [
      ['ул', 'Профсоюзная', 55.6815, 37.567],
      ['ул', 'Дмитрия Ульянова', 55.689, 37.571],
      ['ул', 'Кржижановского', 55.6805, 37.572],
    ],
  },
  {
    ...moscow('Марьино', 109_451, 290_572, 390),
    streets: [
      ['ул', 'Братиславская', 55.658, 37.757],
      ['ул', 'Перерва', 55.6605, 37.748],
      ['б-р', 'Новочеркасский', 55.648, 37.737],
    ],
  },
  {
    ...moscow('Отрадное', 127_273, 280_574, 359),
    streets: [
      ['ул', 'Декабристов', 55.865, 37.606],
      ['ул', 'Хачатуряна', 55.859, 37.598],
      ['б-р', 'Северный', 55.87, 37.61],
    ],
  },
  {
    ...moscow('Строгино', 123_592, 283_577, 370),
    streets: [
      ['ул', 'Таллинская', 55.797, 37.404],
      ['б-р', 'Строгинский', 55.8035, 37.404],
      ['ул', 'Маршала Катукова', 55.8055, 37.409],
    ],
  },
  {
    ...moscow('Измайлово', 105_043, 263_570, 307),
    streets: [
      ['ул', 'Первомайская', 55.7925, 37.787],
      ['б-р', 'Измайловский', 55.7975, 37.792],
    ],
  },
  {
    ...moscow('Раменки', 119_192, 268_579, 325),
    streets: [
      ['пр-кт', 'Мичуринский', 55.698, 37.504],
      ['ул', 'Мосфильмовская', 55.712, 37.512],
    ],
  },
  {
    ...moscow('Чертаново Центральное', 117_525, 296_593, 926),
    streets: [
      ['ул', 'Кировоградская', 55.612, 37.602],
      ['ул', 'Днепропетровская', 55.618, 37.596],
    ],
  },
  {
    ...moscow('Митино', 125_222, 283_559, 367),
    beltway: 3,
    streets: [
      ['ул', 'Митинская', 55.846, 37.361],
      ['ш', 'Пятницкое', 55.85, 37.358],
    ],
  },
  {
    ...town('Химки', 141_407, 83, 2),
    streets: [
      ['пр-кт', 'Юбилейный', 55.888, 37.416],
      ['ул', 'Молодёжная', 55.887, 37.401],
    ],
  },
  {
    ...town('Мытищи', 141_021, 46, 4),
    streets: [
      ['ул', 'Лётная', 55.913, 37.718],
      ['пр-кт', 'Новомытищинский', 55.909, 37.738],
    ],
  },
  {
    ...town('Королёв', 141_080, 34, 7),
    streets: [
      ['пр-кт', 'Космонавтов', 55.914, 37.866],
      ['ул', 'Горького', 55.922, 37.87],
    ],
  },
  {
    ...town('Подольск', 142_100, 60, 16),
    streets: [
      ['ул', 'Кирова', 55.428, 37.527],
      ['пр-кт', 'Революционный', 55.431, 37.552],
    ],
  },
]

export const districtCount = districts.length

/** A house of a district with its codes and coordinates, under the names of the address service. */
export function house(random: Random, district = random.whole(0, districtCount - 1)) {
  // An index outside the list throws here. Passing a district also saves one draw, so the same
  // Random then goes on with different numbers than without it.
  const { city, name, postcode, okato, oktmo, beltway, streets } = districts[district]!
  const [type, street, latitude, longitude] = random.pick(streets)
  // A block of 0 means that there is none, and it is written as an empty string below.
  const [number, block] = [random.whole(1, 80), random.chance(35) ? random.whole(1, 4) : 0]
  // Odd and even numbers lie on opposite sides of the street's middle, and a block moves the house
  // further out. Number 17, block 2 is shifted by 0.0015 in latitude and by -0.0046 in longitude.
  const side = number % 2 ? 0.0005 : -0.0005
  return {
    postal_code: String(postcode),
    country: 'Россия',
    country_iso_code: 'RU',
    federal_district: 'Центральный',
    region_with_type: city === 'Москва' ? 'г Москва' : 'Московская обл',
    city_with_type: `г ${city}`,
    city_district_with_type: name && `р-н ${name}`,
    street_with_type: `${type} ${street}`,
    house: String(number),
    block: block ? String(block) : '',
    okato,
    oktmo,
    beltway_hint: beltway ? 'OUT_MKAD' : 'IN_MKAD',
    beltway_distance: beltway ? String(beltway) : '',
    geo_lat: (latitude + side * (1 + block)).toFixed(6),
    geo_lon: (longitude + (number - 40) * 0.0002).toFixed(6),
  }
}

/**
 * Taken from the function itself, so a field added to or renamed in its record changes this type
 * too.
 */
export type House = ReturnType<typeof house>

/** The address from the street on. */
export const streetAddress = ({ street_with_type, house, block }: House) =>
  [street_with_type, house && `д ${house}${block && ` к ${block}`}`].filter(Boolean).join(', ')

/**
 * Accepts a plain house record as well as one with an area or a settlement.
 */
export function fullAddress(
  parts: House & { area_with_type?: string; settlement_with_type?: string },
): string {
  const { region_with_type, area_with_type, city_with_type, settlement_with_type } = parts
  // Moscow is its own region.
  const levels = new Set([region_with_type, area_with_type, city_with_type, settlement_with_type])
  // The set drops a repeated level and keeps the order, and the filter drops missing ones:
  // Московская обл, г Химки, ул Молодёжная, д 5.
  return [...levels, streetAddress(parts)].filter(Boolean).join(', ')
}

export const postalAddress = (parts: House) => `${parts.postal_code}, ${fullAddress(parts)}`
