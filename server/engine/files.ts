import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, extname, join } from 'node:path'
import { pdf } from '../documents/pdf.ts'
import { picture } from '../documents/picture.ts'
import { sheet } from '../documents/sheet.ts'
import { word } from '../documents/word.ts'
import { textOf } from '../http/fields.ts'
import { FileReply, Refusal } from './definition/definitions.ts'
import { takes } from './definition/takes.ts'

/** Uploaded files and generated documents, by their stored names. */
export interface Files {
  /** Gives the stored name, which is also the download token of a document. */
  keep(name: string, bytes: Buffer): string
  read(stored: string): FileReply | undefined
  clear(): void
}

export function filesIn(folder: string | undefined): Files {
  const names = new Map<string, string>()
  const held = new Map<string, Buffer>()
  const place = (stored: string) => join(folder ?? '', basename(stored))
  return {
    keep(name, bytes) {
      const stored = `${randomUUID().slice(0, 8)}${extname(name).toLowerCase()}`
      if (folder) mkdirSync(folder, { recursive: true })
      if (folder) writeFileSync(place(stored), bytes)
      else held.set(stored, bytes)
      names.set(stored, name)
      return stored
    },
    read(stored) {
      const bytes = folder && existsSync(place(stored)) ? readFileSync(place(stored)) : held.get(stored)
      return bytes && new FileReply(names.get(stored) ?? stored, bytes)
    },
    clear() {
      held.clear()
      if (folder) rmSync(folder, { recursive: true, force: true })
    },
  }
}

export function storedFile({ files }: { files: Files }, stored: string): FileReply {
  const file = files.read(stored)
  if (!file) throw new Refusal(404, { title: 'Файл не найден' })
  return file
}

/** Answers a download path: `name` is the field with the document's token. */
export const keptFile = (token = 'file') =>
  takes([token], ({ fields, firm }) => storedFile(firm, textOf(fields[token])))

/** The content of a sample record's file: a small document of the type that its name says. */
export function sampleFile(name: string): Buffer {
  switch (extname(name).toLowerCase()) {
    case '.pdf':
      return pdf([name])
    case '.docx':
      return word([name])
    case '.xlsx':
      return sheet([[name]])
    case '.png':
    case '.jpg':
    case '.svg':
      return picture(name)
    default:
      return Buffer.from(name)
  }
}
