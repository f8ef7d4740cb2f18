/*
 * Generates fixed lists of addresses, firms and people from numbered seeds, adds a few banks and
 * passport offices, and answers suggestion requests from them. Each kind has a request path of its
 * own, bound to a handler that splits the query into words and keeps the entries containing all of
 * them. E-mail addresses are the exception, being built from the typed text.
 */
import { inDictionary } from '../engine/list/columns.ts'
import { numberOf, type SentRecord, textOf } from '../http/fields.ts'
import { company } from '../samples/companies.ts'
import { fullName, person } from '../samples/people.ts'
import { place } from '../samples/places.ts'
import { Random } from '../samples/random.ts'
import type { OutsidePiece } from './pieces.ts'

/** The service that completes addresses, firms, names and the like; it writes kinds of places without full stops. */
interface Suggestion {
  value: string
  unrestricted_value?: string
  data: Record<string, unknown>
}

function someAddress(random: Random): Suggestion {
  const { city, street, house } = place(random)
  // The capturing group keeps the rest of the street in the result: "ул. Лесная" splits into "ул"
  // and "Лесная", and the full stop is lost.
  const [type = '', name = ''] = street.split(/\. ?(.*)/s)
  // "5 корп. 2" becomes number 5 and block 2, written as "д 5 к 2". Without a block, `block` is
  // undefined and that part is left out.
  const [number = '', block] = house.split(' корп. ')
  const value = `г ${city}, ${type} ${name}, д ${number}${block ? ` к ${block}` : ''}`
  return {
    value,
    unrestricted_value: `${random.whole(101_000, 143_999)}, ${value}`,
    data: {
      city,
      city_with_type: `г ${city}`,
      street: name,
      house: number,
      house_type: 'д',
      block,
      fias_level: '8',
    },
  }
}

/**
 * Makes a street from a house by cutting the text at its last ", д " and blanking the house
 * fields. The postal form is not carried over, so `answer` fills it with the shortened value.
 */
const streetOf = ({ value, data }: Suggestion): Suggestion => ({
  value: value.slice(0, value.lastIndexOf(', д ')),
  data: { ...data, house: null, house_type: null, block: null, fias_level: '7' },
})

/**
 * The address is a whole suggestion, with its own `value` and `data`, nested in the firm's data.
 * All parts draw from one `random`, so changing the order of the draws changes the firms.
 */
function someFirm(random: Random): Suggestion {
  const { name, inn, kpp, ogrn } = company(random)
  const address = someAddress(random)
  const management = { name: fullName(person(random)), post: 'Генеральный директор' }
  const names = { full_with_opf: name, short_with_opf: name }
  return {
    value: name,
    data: { inn, kpp, ogrn, type: 'LEGAL', name: names, management, address, state: { status: 'ACTIVE' } },
  }
}

function someName(random: Random): Suggestion {
  const { fname, name, oname, gender } = person(random)
  return {
    value: fullName({ fname, name, oname }),
    data: { surname: fname, name, patronymic: oname, gender: gender === 2 ? 'FEMALE' : 'MALE' },
  }
}

const banks = ['ПАО Сбербанк', 'АО «АЛЬФА-БАНК»', 'Банк ВТБ (ПАО)', 'АО «Россельхозбанк»']
const offices = ['ГУ МВД России по г. Москве', 'ГУ МВД России по Московской области']

/**
 * Seeds run from 1 to 400, one for each entry, so an entry depends on its own seed and not on its
 * neighbours.
 */
const many = (make: (random: Random) => Suggestion) =>
  Array.from({ length: 400 }, (_, number) => make(new Random(number + 1)))

const addresses = many(someAddress)

/**
 * Order decides what is offered first, as answers are cut from the front. Streets of the first 40
 * houses therefore precede all the houses.
 */
const known: Record<string, Suggestion[]> = {
  address: [...addresses.map(streetOf).slice(0, 40), ...addresses],
  party: many(someFirm),
  fio: many(someName),
  bank: banks.map((value, place) => ({
    value,
    data: { bic: `04452522${place}`, correspondent_account: `3010181040000000022${place}` },
  })),
  fms_unit: offices.map((value, place) => ({ value, data: { code: `770-00${place + 1}`, name: value } })),
}

const emails = (typed: string): Suggestion[] =>
  ['mail.example', 'post.example'].map((domain) => ({ value: `${typed.split('@')[0]}@${domain}`, data: {} }))

const answer = (kind: string) => (asked: SentRecord) => {
  const typed = textOf(asked.query)
  if (kind === 'email') return { suggestions: emails(typed) }
  // Query and entry both go through `inDictionary`, so they are compared in the same form.
  // Splitting at full stops lets "ул. Лесная" match entries written without them.
  const words = inDictionary(typed).split(/[\s,.]+/)
  const text = ({ value, data }: Suggestion) => inDictionary(`${value} ${data.inn ?? ''} ${data.bic ?? ''}`)
  // Words may come in any order and match inside longer ones. A tax number or bank code counts as
  // part of the text, and an unknown kind finds nothing.
  const found = (known[kind] ?? []).filter((one) => words.every((word) => text(one).includes(word)))
  const suggestions = found.slice(0, numberOf(asked.count) || 10)
  // The spread comes last, so an entry's own `unrestricted_value` wins over the default.
  return { suggestions: suggestions.map((one) => ({ unrestricted_value: one.value, ...one })) }
}

export const suggestions: OutsidePiece = {
  names: () => ({ suggestions: '/outside/' }),
  answers: Object.fromEntries(
    [...Object.keys(known), 'email'].map((kind) => [`suggestions/api/4_1/rs/suggest/${kind}`, answer(kind)]),
  ),
}
