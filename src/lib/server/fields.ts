export type FieldValue =
  string | number | boolean | null | undefined | Blob | FieldValue[] | { [name: string]: FieldValue }
export type Fields = { [name: string]: FieldValue }

/** What an emptied list is sent as, because an empty list would not be sent at all. */
export const emptied: FieldValue[] = ['']

const isRecord = (value: FieldValue): value is Fields | FieldValue[] =>
  typeof value === 'object' && value !== null && !(value instanceof Blob)

function* named(name: string, value: FieldValue): Generator<[string, string | Blob]> {
  if (Array.isArray(value))
    for (const [place, entry] of value.entries())
      yield* named(`${name}[${isRecord(entry) ? place : ''}]`, entry)
  else if (isRecord(value))
    for (const [key, member] of Object.entries(value)) yield* named(`${name}[${key}]`, member)
  else yield [name, value instanceof Blob ? value : String(value ?? '')]
}

/** The fields in their sent form: `a[b]` for records, `a[]` for lists, `a[0][b]` for lists of records. */
export const sentFields = (fields: Fields): [string, string | Blob][] =>
  Object.entries(fields).flatMap(([name, value]) => [...named(name, value)])

export const urlEncoded = (fields: Fields): URLSearchParams =>
  new URLSearchParams(sentFields(fields).map(([name, value]) => [name, String(value)]))

export const jsonBody = (fields: Fields) => new Blob([JSON.stringify(fields)], { type: 'application/json' })

export function multipart(fields: Fields): FormData {
  const body = new FormData()
  for (const [name, value] of sentFields(fields)) body.append(name, value)
  return body
}
