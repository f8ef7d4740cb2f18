import { type Call, FileReply, type Firm, Refusal, sampleFile, type Value } from '#server/authoring.ts'

/** Keeps the Word template that a request brings, and gives its stored name. */
export function keepTemplate({ files, firm }: Pick<Call, 'files' | 'firm'>): string {
  const template = files.find(({ field }) => field === 'doc')
  if (!template) throw new Refusal(400, { title: 'Файл не получен' })
  return firm.files.keep(template.name, template.bytes)
}

/** The file that a record names; that of a sample record is made on the spot. */
export function recordFile(firm: Firm, stored: Value | undefined): FileReply {
  if (typeof stored !== 'string' || !stored) throw new Refusal(404, { title: 'Файл не найден' })
  return firm.files.read(stored) ?? new FileReply(stored, sampleFile(stored))
}
