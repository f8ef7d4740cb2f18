/*
 * Sends requests through `tryout` to one small `orders` module and checks three things: undeclared
 * names are reported, double definitions throw, and records are saved in the shape their entity
 * asks for. The table of slips pairs an accepted request with one that must fail. Every `tryout`
 * call builds its own Firm, so tests share no records, while requests sent through one returned
 * function see each other's changes.
 */
import { expect, test } from '@playwright/test'
import { type Actions, defineModule, entity } from './definition/definitions.ts'
import { flag, reference, text } from './definition/field-kinds.ts'
import { takes } from './definition/takes.ts'
import { tryout } from './tryout.ts'

/**
 * Only the actions and `addsByEdit` vary between tests; the single sample is the record that the
 * tests address as id 1.
 */
const ordersWith = (actions: Actions, addsByEdit = false) =>
  entity({
    path: 'orders',
    actions,
    addsByEdit,
    fields: { title: text(), respon: reference('system/users'), isUrgent: flag() },
    // `letters` is computed and not declared as a field, which is why sorting by it is accepted
    // while `numb` is refused. The sample's title gives 9.
    joins: ({ title }) => ({ letters: title.length }),
    scopes: { archive: () => true },
    feeds: { signers: { of: 'system/users', takes: ['year'] } },
    samples: [{ title: 'Об аудите', isUrgent: 1 }],
  })

/**
 * `orders/sign` declares `id`; `orders/count` is a bare function, so any field sent to it counts
 * as unknown.
 */
const module = defineModule({
  entities: [ordersWith({ list: 'rows', info: 'res', add: true, edit: 'form', helper: true })],
  settings: { orders: { values: { prefix: '' } } },
  handlers: { 'orders/sign': takes(['id'], () => ({})), 'orders/count': () => ({}) },
})

/**
 * `told` need only be a part of the error message, since `toThrow` with a string looks for a
 * substring.
 */
const slips: [path: string, right: string, wrong: string, told: string][] = [
  ['orders/add', 'title=А', 'titel=А', 'field "titel"'],
  ['orders/add', 'addmore=1', 'tmpFile[1]=a.pdf', 'field "tmpFile"'],
  ['orders/edit', 'id=1&field=title&val=А', 'id=1&field=titel&val=А', 'field "titel"'],
  ['orders/info', 'id=1', 'oid=1', 'field "oid"'],
  ['orders/helper', 'd[input]=respon', 'd[input]=responn', 'feed "responn"'],
  ['orders/helper', 'd[input]=signers&d[year]=1', 'd[input]=signers&d[yaer]=1', 'field "d[yaer]"'],
  ['orders/list', 'archive=1&respon=1', 'archiv=1', 'scope "archiv"'],
  ['orders/list', 'sortModel[0][colId]=letters', 'sortModel[0][colId]=numb', 'sort column "numb"'],
  ['orders/list', 'filterModel[respon_txt][type]=blank', 'filterModel[title_txt][type]=blank', '"title_txt"'],
  ['orders/list', 'rowGroupCols[0][field]=respon', 'rowGroupCols[0][field]=numb', 'group column "numb"'],
  ['orders/settings', 'save=true&name=prefix&val=П', 'save=true&name=prefx&val=П', 'setting "prefx"'],
  ['orders/sign', 'id=1', 'ids[]=1', 'field "ids"'],
  ['orders/count', '', 'year=2026', 'field "year"'],
]

for (const [path, right, wrong, told] of slips)
  test(`${path} notices ${wrong}`, () => {
    // The right request goes first: if it threw, the failure of the wrong one would prove nothing
    // about the misspelt name.
    const ask = tryout(module)
    ask(path, right)
    expect(() => ask(path, wrong)).toThrow(told)
  })

test('an action that the entity does not declare is an unknown path', () => {
  expect(() => tryout(module)('orders/delete', 'id=1')).toThrow('unknown path')
})

test('an entity or a path defined twice throws', () => {
  // The second entity has no actions and so makes no route; the error must come from the repeated
  // entity path itself.
  expect(() => tryout(module, { entities: [ordersWith({})] })).toThrow('entity orders is defined twice')
  expect(() => tryout(module, { handlers: { 'orders/list': () => [] } })).toThrow(
    'orders/list is defined twice',
  )
})

test('a record is read and saved as its entity declares, however it was sent', () => {
  const asForm = tryout({ entities: [ordersWith({ info: 'res', edit: 'form' })] })
  // A form leaves out unticked boxes, so with `form` the missing `isUrgent` turns the sample's 1
  // into 0.
  asForm('orders/edit', 'id=1&title=А', false)
  expect(asForm('orders/info', 'id=1')).toEqual({ res: expect.objectContaining({ title: 'А', isUrgent: 0 }) })
  // Without an id there is nothing to edit, and this entity does not set `addsByEdit`.
  expect(asForm('orders/edit', 'title=Б')).toMatchObject({ error: 1 })

  const asPatch = tryout({ entities: [ordersWith({ info: 'bare', edit: 'patch' }, true)] })
  // With `patch` a field that was not sent keeps its value, so `isUrgent` stays 1.
  asPatch('orders/edit', 'id=1&title=А', true)
  expect(asPatch('orders/info', 'id=1')).toMatchObject({ title: 'А', isUrgent: 1 })
  expect(asPatch('orders/info', 'id=1')).not.toHaveProperty('res')
  // The sample holds id 1, so the record added by this edit gets 2.
  expect(asPatch('orders/edit', 'title=Б')).toMatchObject({ id: 2, action: 'add' })
})
