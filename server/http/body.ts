/*
 * Reads a whole request body and brings JSON, multipart and URL-encoded forms to one shape.
 * `fields` holds nested texts whatever the encoding was, `files` is filled by multipart bodies,
 * and `written` keeps the names as they were sent, for the door's record.
 */
import type { IncomingMessage } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { fromJson, nested, recordOf, type SentRecord } from './fields.ts'

export interface SentFile {
  field: string
  name: string
  type: string
  bytes: Buffer
}

export interface Body {
  fields: SentRecord
  files: SentFile[]
  isMultipart: boolean
  /** The fields as they were sent: with brackets in their names, and a list where a name was sent several times. */
  written: Record<string, unknown>
}

export async function readBody(request: IncomingMessage): Promise<Body> {
  const bytes = await buffer(request)
  const type = request.headers['content-type'] ?? ''
  if (type.includes('json')) {
    // An empty body counts as no fields; malformed JSON makes the promise reject.
    const written = bytes.length ? JSON.parse(bytes.toString('utf8')) : {}
    // A top-level list becomes a record keyed by index, and a bare text or number gives no fields.
    // `written` keeps the parsed values with their types.
    return { fields: recordOf(fromJson(written)), files: [], isMultipart: false, written }
  }
  const isMultipart = type.includes('multipart')
  const { pairs, files } = isMultipart
    ? await readMultipart(bytes, type)
    : { pairs: [...new URLSearchParams(bytes.toString('utf8'))], files: [] }
  // Files appear in `written` by name, size and type, without their bytes; `fields` does not
  // mention them.
  const described = files.map(
    ({ field, name, type, bytes }) => [field, { name, size: bytes.length, type }] as const,
  )
  return { fields: nested(pairs), files, isMultipart, written: gathered([...pairs, ...described]) }
}

async function readMultipart(bytes: Buffer, type: string) {
  // Response does the multipart parsing and finds the boundary in the content type, so the header
  // must be passed on unchanged.
  const form = await new Response(new Uint8Array(bytes), { headers: { 'Content-Type': type } }).formData()
  const pairs: [string, string][] = []
  const files: SentFile[] = []
  for (const [field, value] of form)
    if (typeof value === 'string') pairs.push([field, value])
    else
      files.push({ field, name: value.name, type: value.type, bytes: Buffer.from(await value.arrayBuffer()) })
  return { pairs, files }
}

/**
 * `a=1&a=2&b=3` gives a list of 1 and 2 under `a` and a plain 3 under `b`, whereas in `nested` the
 * last `a` wins.
 */
function gathered(pairs: Iterable<readonly [string, unknown]>): Record<string, unknown> {
  const values = new Map<string, unknown[]>()
  for (const [name, value] of pairs) values.set(name, [...(values.get(name) ?? []), value])
  return Object.fromEntries([...values].map(([name, all]) => [name, all.length > 1 ? all : all[0]]))
}
