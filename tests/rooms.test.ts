import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { expect, test } from '@playwright/test'

const order = [
  ['text'],
  ['config', 'cookies', 'marked', 'preference', 'registry', 'signal', 'visit'],
  ['device'],
  ['dialog'],
  ['server'],
  ['session'],
  ['data'],
  ['page'],
  ['routes'],
  ['widgets'],
  ['form'],
  ['signing'],
  ['grid'],
  ['zurizi'],
]

const roomOf = (file: string) => file.split('/')[0]!.replace(/\.ts$/, '')
const floorOf = (file: string) => order.findIndex((rooms) => rooms.includes(roomOf(file)))

const files = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .map((file) => join(folder, file))

const importsOf = (file: string) =>
  [...readFileSync(file, 'utf8').matchAll(/(?:from|import) '(\.[^']+)'|import\('(\.[^']+)'\)/g)].map(
    (found) => join(dirname(file), (found[1] ?? found[2])!),
  )

test('the core never uses the modules, and its rooms use each other one way', () => {
  const wrong: string[] = []
  for (const file of files('src/lib')) {
    const from = relative('src/lib', file)
    expect(floorOf(from), `${from} stands in no room`).toBeGreaterThanOrEqual(0)
    for (const used of importsOf(file)) {
      const to = relative('src/lib', used)
      if (to.startsWith('..') ? !used.startsWith('src/assets') : floorOf(to) > floorOf(from))
        wrong.push(`${from} → ${to}`)
    }
  }
  for (const file of files('src/layout'))
    for (const used of importsOf(file)) if (used.startsWith('src/app')) wrong.push(`${file} → ${used}`)
  expect(wrong).toEqual([])
})
