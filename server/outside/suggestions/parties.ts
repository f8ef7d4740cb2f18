/*
 * Builds a register of companies and sole traders, made of generated strangers and the firm's
 * sample counterparties. Both are first brought to one flat shape and then turned into
 * suggestions, once per process. Company counterparties with ids such as 3, 10 and 17, which leave
 * 3 when divided by seven, get a generated head in place of the stored one.
 */
import { sampleCounterparties } from '../../modules/customers/samples.ts'
import { company, personalRegistration, taxOffice } from '../../samples/companies.ts'
import { house } from '../../samples/houses.ts'
import { fullName, person } from '../../samples/people.ts'
import { Random } from '../../samples/random.ts'
import { once, times } from '../../samples/records.ts'
import { houseSuggestion } from './addresses.ts'

/**
 * The common shape of both sources. `kpp` also carries the kind: `partySuggestion` treats a party
 * without one as a sole trader.
 */
interface Registered {
  cname: string
  fullcname: string
  inn: string
  kpp: string
  ogrn: string
  head: string
  funct: string
  address: { value: string; data: object }
  okato: string
  oktmo: string
  status: string
}

const entrepreneur = 'Индивидуальный предприниматель'

/**
 * What is not destructured, such as the tax number and the address, passes into the data
 * unchanged.
 */
function partySuggestion({ cname, fullcname, kpp, head, funct, status, ...party }: Registered) {
  // The pattern removes everything up to the opening «, and the closing » as well: "ООО «Лифт»"
  // becomes "Лифт". A sole trader's full name is the person's own.
  const name = {
    short: cname.replace(/^.*«|»/g, ''),
    short_with_opf: cname,
    full_with_opf: fullcname,
    full: kpp ? fullcname.replace(/^.*«|»/g, '') : head,
  }
  // Null for a sole trader, whose `head` and `funct` are then not given as management.
  const management = kpp ? { name: head, post: funct } : null
  // Cuts the full name before its first «, which leaves the legal form.
  const opf = { full: kpp ? fullcname.replace(/ «.*/, '') : entrepreneur }
  const type = kpp ? 'LEGAL' : 'INDIVIDUAL'
  return {
    value: cname,
    data: { ...party, kpp: kpp || null, type, name, opf, management, state: { status } },
  }
}

/** Every seventh counterparty that is a company has a new head, of whom the firm doesn't know yet. */
const counterparties = () =>
  sampleCounterparties().map(
    ({
      id,
      cname,
      fullcname,
      inn,
      kpp,
      ogrn,
      funct,
      okato,
      oktmo,
      address,
      fname,
      rname,
      oname,
    }): Registered => ({
      ...{ cname, fullcname, inn, kpp, ogrn, funct, okato, oktmo },
      head: fullName(kpp && id % 7 === 3 ? person(new Random(id)) : { fname, name: rname, oname }),
      address: { value: address, data: { country: 'Россия', postal_code: address.slice(0, 6) } },
      status: 'ACTIVE',
    }),
  )

/**
 * The index fixes the kind and the state: 9, 19 and 29 are sole traders, 23 and 48 are being
 * liquidated, 24 and 49 are liquidated. So 49 is a liquidated sole trader.
 */
function stranger(index: number): Registered {
  // One generator serves the head, the seat and the registration in turn. Reordering these draws,
  // or adding one between them, changes the parties that come out.
  const random = new Random(1000 + index)
  const head = fullName(person(random))
  const seat = house(random)
  // The company is drawn for a sole trader too, but its name and registration are then not used.
  const { name, ...registration } = company(random)
  return {
    ...(index % 10 === 9
      ? {
          cname: `ИП ${head}`,
          fullcname: `${entrepreneur} ${head}`,
          ...personalRegistration(random, taxOffice(random)),
        }
      : {
          cname: name,
          fullcname: name.replace('ООО', 'Общество с ограниченной ответственностью'),
          ...registration,
        }),
    head,
    funct: 'Генеральный директор',
    address: houseSuggestion(seat),
    okato: seat.okato,
    oktmo: seat.oktmo,
    status: index % 25 === 23 ? 'LIQUIDATING' : index % 25 === 24 ? 'LIQUIDATED' : 'ACTIVE',
  }
}

/** The state register: firms that are not counterparties yet, then the sample counterparties. */
export const parties = once(() => [...times(300, stranger), ...counterparties()].map(partySuggestion))

/**
 * Compares strictly with a string, so a tax number passed as a number finds nothing. An unknown
 * one gives `undefined`.
 */
export const registeredParty = (inn: unknown) => parties().find(({ data }) => data.inn === inn)
