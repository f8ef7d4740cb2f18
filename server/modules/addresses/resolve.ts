import { type Firm, recordOf, type Sent, textOf } from '#server/authoring.ts'
import { addresses } from './addresses.ts'

type Field = keyof typeof addresses.fields

export type AddressParts = Partial<Record<Field, string>>

export const notInRegister = '10'

/** Converts a record of the suggestion service to the directory's fields. Missing ones become empty. */
export function partsOf(picked: Sent | undefined): AddressParts {
  const record = recordOf(picked)
  return Object.fromEntries(Object.keys(addresses.fields).map((field) => [field, textOf(record[field])]))
}

const identifying: Field[] = [
  'region_with_type',
  'city_with_type',
  'settlement_with_type',
  'street_with_type',
  'house',
  'block',
]

export const findAddress = (firm: Firm, parts: AddressParts) =>
  [...firm.table(addresses)].find((one) => identifying.every((field) => one[field] === (parts[field] ?? '')))

/** Reads a text such as "г. Химки, ул. Молодёжная, д. 5 корп. 2"; what has no house number is kept whole. */
export function partsOfText(text: string): AddressParts {
  const plain = text
    .trim()
    .replace(/^\d{6},\s*/, '')
    .replace(/(?<=(?:^|[\s,])[а-я-]{1,6})\.\s*/g, ' ')
  const [, place = plain, house = '', block = ''] =
    /^(.*?)[,\s]+(?:д |дом )?(\d[\dа-я/]*)(?:[,\s]+(?:к|корп|корпус) (\S+))?$/i.exec(plain) ?? []
  const levels = place.split(/,\s*/)
  const [street_with_type, city_with_type = ''] = [levels.pop(), levels.pop()]
  const region_with_type = levels.join(', ') || (city_with_type === 'г Москва' ? city_with_type : '')
  return { region_with_type, city_with_type, street_with_type, house, block, qc_house: notInRegister }
}

/** The directory's entry for a picked suggestion, or else for a typed text; a new one is added. 0 for neither. */
export function addressIdOf(firm: Firm, text: string, picked?: Sent): number {
  const isPicked = Object.keys(recordOf(picked)).length > 0
  if (!isPicked && !text.trim()) return 0
  const parts = isPicked ? partsOf(picked) : partsOfText(text)
  return (findAddress(firm, parts) ?? firm.table(addresses).add(parts)).id
}
