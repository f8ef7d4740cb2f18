import { getValue } from '../../registry.ts'
import { type Fields, multipart } from '../../server/fields.ts'
import { dataWithLocked } from '../lock.ts'
import { type Entry, withNumberedRows } from './rows.ts'

/** The fields as the browser collects them; a multiple select sends a list. */
function entriesOf(form: HTMLFormElement): Entry[] {
  const multiple = [...form.querySelectorAll<HTMLSelectElement>('select[multiple]')].map(({ name }) => name)
  const listName = (name: string) => (multiple.includes(name) && !name.endsWith('[]') ? `${name}[]` : name)
  const isEmptyFile = (value: FormDataEntryValue) => value instanceof File && !value.name
  const entries = [...dataWithLocked(form)]
    .filter(([, value]) => !isEmptyFile(value))
    .map(([name, value]): Entry => [listName(name), value])
  const lists = [...form.querySelectorAll<HTMLElement>('[data-rows]:not(.grid)')].map(
    ({ dataset }) => dataset.rows ?? '',
  )
  return lists.reduce(withNumberedRows, entries)
}

function asRecord(entries: Entry[]): Fields {
  const record: Fields = {}
  for (const [name, value] of entries)
    if (name.endsWith('[]')) {
      const list = record[name.slice(0, -2)]
      record[name.slice(0, -2)] = [...(Array.isArray(list) ? list : []), value]
    } else record[name] = value
  return record
}

const copied = new WeakMap<Fields, Fields>()

/** Merges a form's fields into a record, and removes those of an earlier sending. */
function merge(record: Fields, fields: Fields): Fields {
  for (const [name, value] of Object.entries(copied.get(record) ?? {}))
    if (record[name] === value) delete record[name]
  copied.set(record, fields)
  return Object.assign(record, fields)
}

const carried = new WeakMap<HTMLElement, Fields>()

/** Gives a form a record to send along, such as a picked address. */
export function carry(form: HTMLFormElement, record: Fields): void {
  carried.set(form, record)
}

function recordNamed(path: string | null): Fields | undefined {
  const found = path ? getValue(path) : undefined
  return typeof found === 'object' && found !== null ? (found as Fields) : undefined
}

/** The record that a form sends along; created on first use. */
export function carriedBy(form: HTMLElement): Fields {
  const record = carried.get(form) ?? {}
  carried.set(form, record)
  return record
}

const additions = new WeakMap<HTMLElement, () => Promise<Fields | undefined>>()

/** Adds fields that are computed each time the form is sent. */
export function addOnSending(form: HTMLFormElement, added: () => Promise<Fields | undefined>): void {
  carriedBy(form)
  additions.set(form, added)
}

export const addedFields = (form: HTMLFormElement) => additions.get(form)?.()

/** The fields that a form would send, as a record. */
export const fieldsOf = (form: HTMLFormElement): Fields => ({
  ...carried.get(form),
  ...asRecord(entriesOf(form)),
})

/** The body of a form's request: its fields, merged into the record that it sends along, if there is one. */
export function bodyOf(form: HTMLFormElement, added?: Fields): Fields | FormData {
  const entries = entriesOf(form)
  const record = carried.get(form) ?? recordNamed(form.getAttribute('send-var'))
  if (record) {
    const fields = merge(record, { ...asRecord(entries), ...added })
    return entries.some(([, value]) => value instanceof File) ? multipart(fields) : fields
  }
  const body = new FormData()
  for (const [name, value] of entries) body.append(name, value)
  return body
}
