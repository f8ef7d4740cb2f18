/*
 * Delays writing: the latest content function waits for a timer and is called only when that
 * fires, or at once on close. Reads go to the file, so they miss content that still waits.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** Keeps one JSON value in a file; several changes in a row are written once. */
export interface Notebook<T> {
  read(): T | undefined
  write(content: () => T): void
  close(): void
}

const pause = 300

export function notebook<T>(file: string | undefined): Notebook<T> {
  if (!file) return { read: () => undefined, write: () => undefined, close: () => undefined }
  let unwritten: (() => T) | undefined
  let timer: NodeJS.Timeout | undefined

  const writeNow = () => {
    clearTimeout(timer)
    timer = undefined
    if (!unwritten) return
    mkdirSync(dirname(file), { recursive: true })
    // Renaming a finished file over the old one keeps a half-written value from being read.
    writeFileSync(`${file}.new`, JSON.stringify(unwritten()))
    renameSync(`${file}.new`, file)
    unwritten = undefined
  }

  return {
    read: () => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined),
    write: (content) => {
      unwritten = content
      timer ??= setTimeout(writeNow, pause)
    },
    close: writeNow,
  }
}
