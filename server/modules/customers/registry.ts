import { type Row, recordOf, type Sent, textOf } from '#server/authoring.ts'
import { registeredParty } from '#server/outside/suggestions/parties.ts'

const codes = ['okato', 'oktmo', 'okpo', 'okogu', 'okfs', 'okved']

/** The statistical codes in the record of a picked company. */
export const codesOf = (party: Sent | undefined) =>
  Object.fromEntries(codes.map((code) => [code, textOf(recordOf(party)[code])]))

/** The values of the state register that differ from the counterparty's record. */
export function differencesFromRegistry(counterparty: Row): Record<string, string> {
  const { inn, cname, fname, rname, oname, okato, oktmo } = counterparty
  const party = registeredParty(inn)
  if (!party) return {}
  const head = [fname, rname, oname].filter(Boolean).join(' ')
  const compared: [field: string, stored: unknown, registered: string][] = [
    ['ceo', head, party.data.management?.name ?? head],
    ['cname', cname, party.value],
    ['okato', okato, party.data.okato],
    ['oktmo', oktmo, party.data.oktmo],
  ]
  return Object.fromEntries(
    compared
      .filter(([, stored, registered]) => stored !== registered)
      .map(([field, , value]) => [field, value]),
  )
}
