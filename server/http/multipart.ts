/**
 * Splits a multipart body at the boundary named in the content type and sorts its parts into text
 * pairs and files, by whether they have a filename. The bytes of a file are a view into the body,
 * not a copy.
 */
export interface SentFile {
  field: string
  name: string
  type: string
  bytes: Buffer
}

export interface Parts {
  pairs: [string, string][]
  files: SentFile[]
}

export function readMultipart(body: Buffer, contentType: string): Parts {
  const parts: Parts = { pairs: [], files: [] }
  const boundary = /boundary="?([^";]+)"?/i.exec(contentType)?.[1]
  if (!boundary) return parts
  const mark = Buffer.from(`--${boundary}`)
  let start = body.indexOf(mark) + mark.length + 2
  for (let end = body.indexOf(mark, start); end > 0; end = body.indexOf(mark, start)) {
    // The two bytes before a mark are a line break, not content.
    readPart(body.subarray(start, end - 2), parts)
    start = end + mark.length + 2
  }
  return parts
}

function readPart(part: Buffer, { pairs, files }: Parts) {
  const headEnd = part.indexOf('\r\n\r\n')
  const head = part.toString('utf8', 0, headEnd)
  const bytes = part.subarray(headEnd + 4)
  const field = parameter(head, 'name') ?? ''
  const name = parameter(head, 'filename')
  if (name === undefined) pairs.push([field, bytes.toString('utf8')])
  else files.push({ field, name, type: /^content-type: *(.+)$/im.exec(head)?.[1] ?? '', bytes })
}

/**
 * The leading `[; ]` keeps `name` from matching inside `filename`.
 */
const parameter = (head: string, name: string) =>
  new RegExp(`[; ]${name}="([^"]*)"`, 'i').exec(head)?.[1]?.replaceAll('%22', '"')
