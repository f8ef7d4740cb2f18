import { DaDataAdd } from '#lib/text/address-text.ts'

/** A firm as the suggestion service knows it. */
interface Party {
  inn?: string
  ogrn?: string
  address?: { value?: string; data?: { country?: string; postal_code?: string } | null } | null
  name?: { short?: string | null; short_with_opf?: string | null; full_with_opf?: string | null } | null
  /** The legal form. */
  opf?: { full?: string } | null
}

/** The fields of a manufacturer that a picked firm fills; what it can't give is left out. */
export const manufacturerOf = (party: Party): Record<string, string> => ({
  inn: party.inn ?? '',
  ogrn: party.ogrn ?? '',
  ...addresses(party),
  ...names(party),
})

function addresses({ address }: Party): Record<string, string> {
  if (!address?.data) return {}
  const text = [address.data.country, address.data.postal_code, DaDataAdd(address.value)]
    .filter(Boolean)
    .join(', ')
  return { address: text, faddress: text }
}

function names({ name, opf }: Party): Record<string, string> {
  const { short: intname, short_with_opf: sname, full_with_opf: full } = name ?? {}
  if (!intname) return {}
  if (!sname) return { intname }
  if (!full) return { intname, sname }
  const legalForm = opf?.full ?? ''
  return { intname, sname, fname: full.replace(legalForm.toUpperCase(), () => legalForm) }
}
