import { listOf, type Sent } from '../http/fields.ts'
import type { Firm } from './firm.ts'

/** Stores the picture that a crop area sent and gives its file name; empty when none was sent. */
export function keepCropped(firm: Firm, sent: Sent | undefined): string | undefined {
  const [record] = listOf(sent)
  if (!record) return undefined
  const { output }: { output: { name: string; image: string } } = JSON.parse(record)
  return firm.files.keep(output.name, Buffer.from(output.image.split(',')[1] ?? '', 'base64'))
}
