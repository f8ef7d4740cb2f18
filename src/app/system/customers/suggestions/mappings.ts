/** From the suggestion service's records to the fields of our forms. A field that is left out keeps its value. */
import { DaDataAdd } from '#lib/text/address-text.ts'

type Text = string | null

type Address = { value?: Text; data?: Record<string, Text> }

/**
 * `changeFields` copies these by key, so each name must be both the record's key and the form
 * field's name.
 */
const identifiers = ['okato', 'oktmo', 'okpo', 'okogu', 'okfs', 'okved', 'kpp', 'ogrn', 'inn'] as const

/**
 * Null and a missing key both mean no value, yet `changeFields` treats them differently for the
 * identifiers.
 */
export type Party = Partial<Record<(typeof identifiers)[number], Text>> & {
  type?: string
  name?: { full_with_opf?: Text; full?: Text }
  /** The legal form. */
  opf?: { full?: Text }
  management?: { name?: Text; post?: Text } | null
  address?: Address | null
  state?: { status?: string }
}

export type PersonName = { surname?: Text; name?: Text; patronymic?: Text; gender?: Text }

export interface Bank {
  bic?: Text
  name?: { short?: Text; full?: Text; payment?: Text } | null
  payment_city?: Text
  correspondent_account?: Text
  treasury_accounts?: string[] | null
  address?: Address | null
}

export type Filled = Record<string, string>

export const isEntrepreneur = ({ type }: Party) => type === 'INDIVIDUAL'

/**
 * A named manager wins whatever the type. Without one, an entrepreneur is their own head with the
 * legal form as the post, and any other party gets two empty texts.
 */
function headOf(party: Party): Filled {
  const { management, opf, name } = party
  if (management?.name) return { funct: management.post ?? '', ceo: management.name }
  return isEntrepreneur(party) ? { funct: opf?.full ?? '', ceo: name?.full ?? '' } : { funct: '', ceo: '' }
}

/** Has every field, so that nothing is left of a company that was picked before. */
export const newCounterpartyFields = (party: Party): Filled => ({
  fullcname: party.name?.full_with_opf ?? '',
  inn: party.inn ?? '',
  kpp: isEntrepreneur(party) ? '' : (party.kpp ?? ''),
  ogrn: party.ogrn ?? '',
  address: party.address?.value ?? '',
  ...headOf(party),
})

/**
 * Leaves out what the record doesn't tell, except `fullcname`, which is emptied when the name is
 * missing. An identifier counts as told once its key exists: `kpp: null` gives an empty `kpp`,
 * while a record without `okato` yields no such field. A post is taken only together with a
 * manager's name.
 */
export function changeFields(party: Party): Filled {
  const { name, address, management } = party
  return {
    fullcname: name?.full_with_opf ?? '',
    ...(address?.value && { address: DaDataAdd(address.value) }),
    ...Object.fromEntries(identifiers.filter((key) => key in party).map((key) => [key, party[key] ?? ''])),
    ...(management?.name && { ceo: management.name, ...(management.post && { funct: management.post }) }),
  }
}

const genders: Record<string, string> = { MALE: '1', FEMALE: '2' }

/**
 * Returns all four keys whatever the input, so an empty record clears the three names and sets the
 * gender to '0'.
 */
export const nameFields = ({ surname, name, patronymic, gender }: PersonName): Filled => ({
  fname: surname ?? '',
  rname: name ?? '',
  oname: patronymic ?? '',
  gender: genders[gender ?? ''] ?? '0',
})

export function bankFields({
  bic,
  name,
  payment_city,
  correspondent_account,
  treasury_accounts,
  address,
}: Bank): Filled {
  // `||` lets an empty text fall through as well as null. With no correspondent account and
  // treasury accounts 401 and 402, `ks` becomes 401.
  const found = {
    bik: bic,
    bank: name?.short || name?.full || name?.payment,
    city: DaDataAdd(payment_city),
    ks: correspondent_account || treasury_accounts?.[0],
    address: DaDataAdd(address?.value),
  }
  // Empty values are dropped instead of being returned as empty texts, so they can't wipe what a
  // form already holds.
  return Object.fromEntries(
    Object.entries(found).flatMap(([field, value]) => (value ? [[field, value]] : [])),
  )
}
