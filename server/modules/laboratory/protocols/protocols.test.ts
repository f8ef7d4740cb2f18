/*
 * Sends edits to a try-out of the loaded modules and checks the answers. Each test starts its own
 * try-out, but the calls inside a test build on each other, so their order matters.
 */
import { expect, test } from '@playwright/test'
import { tryout } from '#server/engine/tryout.ts'
import { loadModules } from '#server/modules.ts'
import { path } from './protocols.ts'

const modules = await loadModules()

test('a protocol moves one step at a time and keeps the number that it was issued', () => {
  const ask = tryout(...modules)
  const edit = (fields: string) => ask(`${path}/edit`, `id=5&${fields}`)
  expect(() => edit('status=20&fgisid=10001')).toThrow('переход невозможен')
  expect(edit('status=15&pdate=')).toMatchObject({
    upd: { status: 15, prnum: expect.stringMatching(/^\d+\/\d\d$/), psucc: 1 },
  })
  // Stepping back and approving again must leave `prnum` out of the update, or the protocol would
  // get a second number.
  expect(edit('BackStatus=9')).not.toHaveProperty('upd.prnum')
  expect(edit('status=15&pdate=')).not.toHaveProperty('upd.prnum')
  expect(() => edit('status=20&fgisid=10000')).toThrow('ФГИС')
})

test('another firm takes its representative along, another standard the tables', () => {
  const ask = tryout(...modules)
  expect(ask(`${path}/edit`, 'id=4&owner=270')).toMatchObject({ upd: { owner: 270, uowner: null } })
  // Setting 0 and then 1 makes the last edit a real change whichever standard the sample had.
  for (const gost of [0, 1]) ask(`${path}/edit`, `id=4&gost=${gost}`)
  expect(ask(`${path}/info`, 'id=4')).toMatchObject({ res: { gost: 1, pdata: null } })
})
