/*
 * Compares the text of public/config.js with the names that the client's code uses, without
 * running either.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from '@playwright/test'
import { outsideNames } from './config.ts'

/**
 * Splits the file into the settings before the outside record and the names within it. The marker
 * must keep this exact spelling, or the second part is empty and the first test fails.
 */
const [own = '', outside = ''] = readFileSync('public/config.js', 'utf8').split('outside: {')

const namesIn = (text: string, pattern: RegExp) => Array.from(text.matchAll(pattern), ([, name]) => name!)

test('the deployment is told of every outside service', () => {
  expect(namesIn(outside, /(\w+): '/g).toSorted()).toEqual([...outsideNames].toSorted())
})

test('the deployment is told of every other setting that the client reads', () => {
  const code = ['src', 'public'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.[jt]s$/.test(file) && !file.endsWith('.test.ts'))
      .map((file) => readFileSync(`${folder}/${file}`, 'utf8')),
  )
  const read = new Set(namesIn(code.join('\n'), /GConf\??\.(\w+)/g))
  // The split cut this name away, so it is added by hand.
  const told = [...namesIn(own, /(\w+): /g), 'outside']
  const setByTheClient = ['ver', 'ConfBack']
  // The lists must be equal, so a name that the client no longer reads also fails here.
  expect([...read].filter((name) => !told.includes(name)).toSorted()).toEqual(setByTheClient.toSorted())
})
