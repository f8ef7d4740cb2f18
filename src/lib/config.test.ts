import { readFileSync } from 'node:fs'
import { expect, test } from '@playwright/test'
import { outsideNames } from './config.ts'

test('the deployment is told of every outside service', () => {
  const [, outside = ''] = readFileSync('public/config.js', 'utf8').split('outside: {')
  const told = Array.from(outside.matchAll(/(\w+): '/g), ([, name]) => name)
  expect(told.toSorted()).toEqual([...outsideNames].toSorted())
})
