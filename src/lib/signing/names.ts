/** A certificate's subject or issuer. */
export interface CertificateName {
  name?: string
  country?: string
  region?: string
  city?: string
  address?: string
  company?: string
  postType?: string
  post?: string
  ogrn?: string
  snils?: string
  inn?: string
  email?: string
  /** Surname. */
  sname?: string
  /** Given name and patronymic. */
  pname?: string
}

const fields = new Map<string, keyof CertificateName>([
  ['CN', 'name'],
  ['C', 'country'],
  ['S', 'region'],
  ['L', 'city'],
  ['STREET', 'address'],
  ['O', 'company'],
  ['OU', 'postType'],
  ['T', 'post'],
  ['OGRN', 'ogrn'],
  ['ОГРН', 'ogrn'],
  ['SNILS', 'snils'],
  ['СНИЛС', 'snils'],
  ['INN', 'inn'],
  ['ИНН', 'inn'],
  ['E', 'email'],
  ['SN', 'sname'],
  ['G', 'pname'],
])

/** A comma only ends a value outside quotes, and before another tag. */
const entry =
  /\s*([\p{L}\d_.][\p{L}\d_. ]*)=((?:"(?:[^"]|"")*"|[^",]|,(?!\s*[\p{L}\d_.][\p{L}\d_. ]*=)|")*),?/gu

const unquoted = (value: string) =>
  value
    .trim()
    .replace(/^"(.*)"$/s, '$1')
    .replaceAll('""', '"')

/** Parses a distinguished name. Unknown tags are ignored; the first of several equal ones counts. */
export function certificateName(text: string): CertificateName {
  const found: CertificateName = {}
  for (const [, tag = '', value = ''] of text.matchAll(entry)) {
    const field = fields.get(tag.trim())
    if (field) found[field] ??= unquoted(value)
  }
  return found
}
