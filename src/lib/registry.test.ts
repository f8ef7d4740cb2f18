/*
 * Checks which dotted paths resolve to a value or a callable handler, and which yield undefined.
 */
import { expect, test } from '@playwright/test'
import { expose, getValue, handlerNamed } from './registry.ts'

test('follows own members and class methods, and nothing inherited from the platform', () => {
  class Grid {
    name = 'ProtocolsList'
    refresh() {
      return this.name
    }
  }
  expose('JT', { ProtocolsList: new Grid(), size: 2 })

  // `refresh` reads `this.name`, so this result also shows that the handler is bound to the grid.
  expect(handlerNamed('JT.ProtocolsList.refresh')?.()).toBe('ProtocolsList')
  expect(getValue('JT.size')).toBe(2)
  // Bypasses `expose`, so the lookup has to find a plain object on the global scope.
  Object.assign(globalThis, { Basket: { items: 3 } })
  expect(getValue('Basket.items'), 'of a deployment’s own object').toBe(3)
  for (const path of [
    'JT.constructor',
    'JT.ProtocolsList.constructor',
    'JT.toString',
    'JT.ProtocolsList.refresh.call',
    'JT.ProtocolsList.__proto__',
    'JT.size',
    'Nobody.knows',
    'alert',
    'fetch',
    'console.log',
    'JSON.stringify',
    '__proto__.hasOwnProperty',
    '',
  ])
    expect(handlerNamed(path), path).toBeUndefined()
})
