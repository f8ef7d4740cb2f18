/*
 * Checks that a form's key joins area and id and ignores a leading #, so the third registration
 * must throw.
 */
import { expect, test } from '@playwright/test'
import { registerForm } from './registry.ts'

test('two areas may share the id of a form, one area may not use it twice', () => {
  const form = { open: () => Promise.reject() }
  registerForm('orders', 'FormEdit', form)
  registerForm('letters', 'FormEdit', form)
  expect(() => registerForm('orders', '#FormEdit', form)).toThrow('defined twice')
})
