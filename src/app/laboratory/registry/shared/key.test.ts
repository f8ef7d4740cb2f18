/*
 * Checks which texts pass as a connection key and how a pasted key is decoded.
 */
import { expect, test } from '@playwright/test'
import { isConnectionKey, readKey } from './key.ts'

test('only a key that names an account is taken from the clipboard', () => {
  const keyWith = (lk: unknown) => btoa(JSON.stringify({ lk }))
  const keys = [{ id: 0 }, { id: 12 }, { id: '12' }].map(keyWith)
  // These accounts have a negative, null, empty or missing id; 0 passes above because the id only
  // has to be greater than -1.
  const others = [{ id: -1 }, { id: null }, { id: '' }, {}, undefined].map(keyWith)
  expect([...keys, ...others, 'пароль', btoa('not JSON'), ''].filter(isConnectionKey)).toEqual(keys)
})

const base64 = (text: string) => Buffer.from(text).toString('base64')

test('a key is Base64 of a JSON object in UTF-8', () => {
  const key = {
    lk: { id: 1, orgs: [{ id: 2, name: 'ИЛ «Лифт»', documentNumber: 'RA.RU.21ЛЭ01' }] },
    key: 't',
  }
  expect(readKey(base64(JSON.stringify(key)))).toEqual(key)
  // The last two are valid JSON but not objects, so they are refused as well.
  for (const text of ['не ключ', base64('not json'), base64('null'), base64('5')])
    expect(readKey(text), text).toBeUndefined()
})
