import { expect, test } from '@playwright/test'
import { isConnectionKey } from './key.ts'

test('only a key that names an account is taken from the clipboard', () => {
  const keyWith = (lk: unknown) => btoa(JSON.stringify({ lk }))
  const keys = [{ id: 0 }, { id: 12 }, { id: '12' }].map(keyWith)
  const others = [{ id: -1 }, { id: null }, { id: '' }, {}, undefined].map(keyWith)
  expect([...keys, ...others, 'пароль', btoa('not JSON'), ''].filter(isConnectionKey)).toEqual(keys)
})
