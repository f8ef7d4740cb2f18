import type { Fields } from '#lib/server/fields.ts'

type Id = string | number

/** A record of the federal address register, kept whole. */
export type FiasRecord = Fields & { id: Id }

/** The register's ids of an address's parts, as our server knows them. */
export interface AddressParts {
  city: {
    country_iso_code?: string
    region_fias_id?: Id | null
    area_fias_id?: Id | null
    city_fias_id?: Id | null
    settlement_fias_id?: Id | null
  }
  street?: { street_fias_id?: Id | null } | null
  house?: { house_fias_id?: Id | null } | null
}

const Level = { subject: 1, district: 3, city: 4, settlement: 6, street: 7 } as const

export interface AddressRegister {
  russia(): Promise<Fields>
  objects(level: number, parent?: Id): Promise<FiasRecord[]>
  houses(street: Id): Promise<FiasRecord[]>
}

/** What was found, level by level; district and city are `null` where the city is the subject itself. */
interface Found {
  idCodeOksm: Fields
  idSubject: FiasRecord
  idDistrict?: FiasRecord | null
  idCity?: FiasRecord | null
  idLocality?: FiasRecord
  idStreet?: FiasRecord
  idHouse?: FiasRecord
}

const isSame = (id: Id, wanted?: Id | null) => Boolean(wanted) && String(id) === String(wanted)

/** Goes down from the country to the house as far as the register knows; undefined without a subject in Russia. */
export async function matchAddress(
  parts: AddressParts,
  register: AddressRegister,
): Promise<Found | undefined> {
  const { country_iso_code, region_fias_id, area_fias_id, city_fias_id, settlement_fias_id } = parts.city
  const find = async (level: number, wanted?: Id | null, parent?: FiasRecord) =>
    (await register.objects(level, parent?.id)).find(({ id }) => isSame(id, wanted))

  if (country_iso_code !== 'RU') return undefined
  const idCodeOksm = await register.russia()
  const idSubject = await find(Level.subject, region_fias_id)
  if (!idSubject) return undefined

  const found: Found = { idCodeOksm, idSubject }
  const isOwnSubject = !city_fias_id || isSame(idSubject.id, city_fias_id)
  if (isOwnSubject) Object.assign(found, { idDistrict: null, idCity: null })
  const steps = [
    ['idDistrict', Level.district, area_fias_id, !isOwnSubject && area_fias_id],
    ['idCity', Level.city, city_fias_id, !isOwnSubject],
    ['idLocality', Level.settlement, settlement_fias_id, !isOwnSubject && settlement_fias_id],
    ['idStreet', Level.street, parts.street?.street_fias_id, true],
  ] as const

  let parent = idSubject
  for (const [name, level, wanted, applies] of steps) {
    if (!applies) continue
    const record = await find(level, wanted, parent)
    if (!record) return found
    found[name] = record
    parent = record
  }
  const houses = await register.houses(parent.id)
  return { ...found, idHouse: houses.find(({ id }) => isSame(id, parts.house?.house_fias_id)) }
}

/** The fields of the save. A level that was not found is an empty record, which sends nothing. */
export function savedFields(found: Found): Fields {
  const {
    idCodeOksm,
    idSubject,
    idDistrict = {},
    idCity = {},
    idLocality = {},
    idStreet = {},
    idHouse,
  } = found
  return {
    actual: idHouse ? 1 : 0,
    id_city: idCity,
    id_code_oksm: idCodeOksm,
    id_district: idDistrict,
    id_house: idHouse ?? {},
    id_locality: idLocality,
    id_street: idStreet,
    id_subject: idSubject,
  }
}
