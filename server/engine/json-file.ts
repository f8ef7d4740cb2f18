import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** One JSON value in a file. Several changes in a row are written once. */
export interface JsonFile<T> {
  read(): T | undefined
  write(content: () => T): void
  close(): void
}

const pause = 300

/** The error message leaves the content out, because it holds tokens. */
export class DamagedFile extends Error {
  constructor(file: string) {
    super(`Файл ${file} повреждён: исправьте его или уберите, чтобы начать заново с образцов.`)
  }
}

type Check<T> = (read: unknown) => read is T

/** Without a file nothing is kept. */
export function jsonFile<T>(file: string | undefined, isContent: Check<T>): JsonFile<T> {
  if (!file) return { read: () => undefined, write: () => undefined, close: () => undefined }
  let unwritten: (() => T) | undefined
  let timer: NodeJS.Timeout | undefined

  const writeNow = () => {
    clearTimeout(timer)
    timer = undefined
    if (!unwritten) return
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(`${file}.new`, JSON.stringify(unwritten()))
    renameSync(`${file}.new`, file)
    unwritten = undefined
  }

  return {
    read: () => (existsSync(file) ? contentOf(file, isContent) : undefined),
    write: (content) => {
      unwritten = content
      timer ??= setTimeout(writeNow, pause)
    },
    close: writeNow,
  }
}

function contentOf<T>(file: string, isContent: Check<T>): T {
  const text = readFileSync(file, 'utf8')
  let read: unknown
  try {
    read = JSON.parse(text)
  } catch {}
  if (!isContent(read)) throw new DamagedFile(file)
  return read
}
