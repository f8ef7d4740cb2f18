/*
 * Works out what is to be printed without talking to the server: which protocols share a document,
 * what the request for one document contains, which addresses can be suggested and what forbids a
 * start. These are pure functions of the chosen protocols and the options, so they can be tested
 * without a page.
 */
import type { Fields } from '#lib/server/fields.ts'
import type { PrintOptions } from './options.ts'

type Id = number | string

export interface Printable {
  id: Id
  /** The protocol's kind. */
  mname?: string | null
  prorab_email?: string | null
  uowner_email?: string | null
}

/** The protocols of each document: one, or with two acts to a sheet two of the same kind. */
export function documentsOf(chosen: Printable[], ffile: PrintOptions['ffile']): Id[][] {
  if (ffile !== 'act2') return chosen.map(({ id }) => [id])
  // Kinds follow in the order of their first appearance. Within a kind each even place starts a
  // pair, so ids 1, 3, 4, 5, 7 give [1, 3], [4, 5] and [7]: an odd one out gets a document of its
  // own.
  return [...new Set(chosen.map(({ mname }) => mname))].flatMap((kind) => {
    const ids = chosen.filter(({ mname }) => mname === kind).map(({ id }) => id)
    return ids.flatMap((_, place) => (place % 2 ? [] : [ids.slice(place, place + 2)]))
  })
}

/**
 * Options that are off are left out of the request, not sent as 0, and so is the second id of an
 * unpaired act.
 */
export const documentRequest = ([id, id2]: Id[], options: PrintOptions): Fields => ({
  gen: 1,
  id,
  ...(id2 && { id2 }),
  type: options.ftype,
  file: options.ffile,
  ...(options.remake && { remake: 1 }),
  ...(options.duplex && { duplex: 1 }),
  ...(options.double && { double: 1 }),
  ...(options.format_a5 && { format_a5: 1 }),
  ...(options.for_etp && { prepare_to_sign: 1 }),
})

export const knownEmails = (chosen: Printable[]): string[] => [
  ...new Set(
    chosen.flatMap(({ prorab_email, uowner_email }) => [prorab_email || [], uowner_email || []].flat()),
  ),
]

const minEmailLength = 4
const maxByMail = 50

/** Why the printing can't start. */
export function obstacle(
  count: number,
  { toEmail, email }: PrintOptions,
): [title: string, text: string] | undefined {
  if (!count)
    return [
      'Не выбраны документы!',
      'Нужно выбрать хотя бы 1 документ. Документы со статусом "новый" не печатаются.',
    ]
  if (toEmail && email.length < minEmailLength)
    return ['Не указан EMail!', 'Укажите на какую почту направить сформированные документы.']
  // The limit holds for mail alone: 50 protocols still pass, 51 don't, while a download may have
  // more.
  if (toEmail && count > maxByMail)
    return ['Слишком много документов!', 'Можно отправлять не более 50 документов!']
  return undefined
}
