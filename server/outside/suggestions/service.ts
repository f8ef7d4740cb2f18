/** The service that completes addresses, firms, names and the like; it writes kinds of places without full stops. */
import { inDictionary } from '../../engine/list/columns.ts'
import { numberOf, type SentRecord, textOf } from '../../http/fields.ts'
import { banks } from '../../samples/banks.ts'
import { fullName, person } from '../../samples/people.ts'
import { Random } from '../../samples/random.ts'
import { once, times } from '../../samples/records.ts'
import type { OutsidePiece } from '../pieces.ts'
import { addressesFor } from './addresses.ts'
import { parties } from './parties.ts'
import type { Suggestion } from './suggestion.ts'

/**
 * Takes the parts in the order of a typed full name, and derives the gender from the patronymic
 * alone.
 */
const nameSuggestion = (surname: string, name: string, patronymic: string): Suggestion => ({
  value: fullName({ fname: surname, name, oname: patronymic }),
  data: { surname, name, patronymic, gender: genderOf(patronymic) },
})

/**
 * "Ильич" gives MALE and "Викторовна" FEMALE; a patronymic that is missing or ends otherwise gives
 * UNKNOWN.
 */
function genderOf(patronymic: string): string {
  if (patronymic.endsWith('ич')) return 'MALE'
  return patronymic.endsWith('на') ? 'FEMALE' : 'UNKNOWN'
}

/**
 * Seeds depend on the index alone, so the list does not change between starts. It is made on first
 * use and then kept.
 */
const commonNames = once(() =>
  times(400, (index) => person(new Random(index + 1))).map(({ fname, name, oname }) =>
    nameSuggestion(fname, name, oname),
  ),
)

/** A text with a given name in it is offered too, after the common names. */
function names({ query }: SentRecord): Suggestion[] {
  // The first three words are taken as surname, name and patronymic, and further words are
  // ignored.
  const [surname = '', name = '', patronymic = ''] = textOf(query).trim().split(/\s+/)
  const typed = nameSuggestion(surname, name, patronymic)
  // A common name equal to the typed one is taken out first, so it is not offered twice. A surname
  // alone adds no entry of its own.
  return [...commonNames().filter(({ value }) => value !== typed.value), ...(name ? [typed] : [])]
}

const bankSuggestions = () =>
  banks.map(({ bank, bik, ks, address }) => ({
    value: bank,
    data: {
      bic: bik,
      correspondent_account: ks,
      name: { short: null, payment: bank },
      payment_city: 'г Москва',
      address: { value: address },
    },
  }))

const passportOffices = () =>
  ['ГУ МВД России по г. Москве', 'ГУ МВД России по Московской области'].map((value, index) => ({
    value,
    data: { code: `770-00${index + 1}`, name: value },
  }))

/**
 * Only the part before the `@` is kept, and both sample domains are offered with it.
 */
const emails = ({ query }: SentRecord) =>
  ['mail.example', 'post.example'].map((domain) => ({
    value: `${textOf(query).split('@')[0]}@${domain}`,
    data: {},
  }))

/**
 * Gets the whole request and not just the query, because addresses also depend on its bounds and
 * places.
 */
type Source = (asked: SentRecord) => Suggestion[]

/**
 * Wraps a source so that its entries are narrowed by the typed words. The source runs first, and
 * for addresses with bounds the words are therefore sought in the shortened text, such as "ул
 * Лесная" without its city.
 */
const searched =
  (source: Source): Source =>
  (asked) => {
    // A hyphen does not split, so the office code "770-001" stays one word. A trailing space
    // leaves an empty word, which every text contains.
    const words = inDictionary(textOf(asked.query)).split(/[\s,.]+/)
    return source(asked).filter(({ value, data }) => {
      // Lets a party be found by tax number, a bank by its code and a passport office by its own
      // code.
      const text = inDictionary(`${value} ${data.inn ?? ''} ${data.bic ?? data.code ?? ''}`)
      return words.every((word) => text.includes(word))
    })
  }

/**
 * The keys become the last part of the request paths. `email` is not wrapped, since its entries
 * replace the typed domain and a search for that domain could drop them.
 */
const sources: Record<string, Source> = {
  address: searched(addressesFor),
  party: searched(parties),
  fio: searched(names),
  bank: searched(bankSuggestions),
  fms_unit: searched(passportOffices),
  email: emails,
}

/**
 * Cuts the list after the search, to ten entries if the request gives no count or zero. An entry's
 * own `unrestricted_value` overrides the default, because it is spread later.
 */
const answer = (source: Source) => (asked: SentRecord) => ({
  suggestions: source(asked)
    .slice(0, numberOf(asked.count) || 10)
    .map((one) => ({ unrestricted_value: one.value, ...one })),
})

/**
 * Each source is bound to its path once, when the module loads, while the lists behind it are made
 * at the first request that needs them.
 */
export const suggestions: OutsidePiece = {
  names: () => ({ suggestions: '/outside/' }),
  answers: Object.fromEntries(
    Object.entries(sources).map(([kind, source]) => [
      `suggestions/api/4_1/rs/suggest/${kind}`,
      answer(source),
    ]),
  ),
}
