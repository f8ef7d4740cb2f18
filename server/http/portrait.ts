import { picture } from '../documents/picture.ts'
import { FileReply } from '../engine/definition/definitions.ts'
import type { Firm } from '../engine/firm.ts'

/**
 * A user's picture, requested as `<size>_<file>`: the uploaded one, or a drawing of the initials that the file is
 * named after.
 */
export function portrait(firm: Firm, { pathname }: URL): FileReply {
  const [, file = ''] = /\d+_([^/]+)$/.exec(decodeURIComponent(pathname)) ?? []
  return firm.files.read(file) ?? new FileReply('portrait.svg', picture(file.replace(/\.\w+$/, '')))
}
