/*
 * Sends requests to a module of two small entities and a settings pane, and compares the replies.
 * Each test starts with its own tryout and calls it with a path and form-encoded fields. A third
 * argument of true sends them as a form, which makes boxes and lists missing from a mailbox edit
 * count as emptied. Several tests follow an edit with a second request, to see what was stored.
 */
import { expect, test } from '@playwright/test'
import { defineModule, entity, Refusal } from '../definition/definitions.ts'
import { date, flag, list, number, reference, secret, text } from '../definition/field-kinds.ts'
import { tryout } from '../tryout.ts'
import { attached } from './attachments.ts'

/**
 * These samples name no ids, so they get 1 to 60 by place: 1 to 30 are in Химки, 31 to 60 in
 * Москва. The select test relies on these numbers.
 */
const staff = entity({
  path: 'staff',
  actions: {},
  fields: { name: text(), city: text() },
  entry: ({ city }) => ({ hint: city }),
  samples: Array.from({ length: 60 }, (_, index) => ({
    name: `Иванов ${index + 1}`,
    city: index < 30 ? 'Химки' : 'Москва',
  })),
})

const mailboxes = entity({
  path: 'mailboxes',
  actions: { list: 'rows', info: 'res', add: true, edit: 'formIfMultipart', delete: true, helper: true },
  fields: {
    name: text(),
    owner: reference('staff'),
    limit: number(),
    since: date(),
    isOpen: flag(),
    days: list(),
    password: secret(),
  },
  attachments: true,
  feeds: { locals: { of: 'staff', takes: ['town'], where: ({ city }, { town }) => city === town } },
  // Throwing is what stops a save; a returned value would be ignored.
  check: ({ name }) => {
    if (name === 'занято') throw new Refusal(400, { title: 'Имя занято', field: 'name' })
  },
  samples: [
    {
      name: 'Приёмная',
      owner: 7,
      limit: 5,
      isOpen: 1,
      days: ['пн', 'ср'],
      password: 'тайна',
      ufiles: [attached('Акт.v2.pdf', '2024-03-05'), attached('План.pdf', '2024-03-05')],
    },
  ],
})

const module = defineModule({
  entities: [staff, mailboxes],
  settings: {
    mail: {
      values: { openSI: { for: 10, name: 1 }, days: ['1'], isOn: true, pwd: 'тайна' },
      secret: ['pwd'],
    },
  },
})

/**
 * The sample mailbox starts with owner 7, limit 5, isOpen 1 and two days. An expected isOpen of 1
 * therefore shows that a field which wasn't sent was left alone, while 0 shows that a form emptied
 * it.
 */
const edits: [what: string, fields: string, isForm: boolean, changed: object][] = [
  ['one field leaves the others alone', 'id=1&limit=7', false, { limit: 7, isOpen: 1, days: ['пн', 'ср'] }],
  ['a cell of a grid', 'id=1&field=owner&val=8', false, { owner: 8, owner_txt: 'Иванов 8', isOpen: 1 }],
  [
    'a form without its box and list',
    'id=1&name=Архив',
    true,
    { name: 'Архив', isOpen: 0, days: [], limit: 5 },
  ],
  ['five values, and no more', 'id=1&name=А&owner=1&limit=2&since=&password=', false, { isOpen: 1 }],
  ['a list emptied on purpose', 'id=1&days[]=', false, { days: [], isOpen: 1 }],
  ['a date as people write it', 'id=1&since=05.03.2024', false, { since: '2024-03-05' }],
]

for (const [what, fields, isForm, changed] of edits)
  test(`an edit stores ${what}`, () => {
    const ask = tryout(module)
    expect(ask('mailboxes/edit', fields, isForm)).toMatchObject({
      ok: true,
      id: 1,
      action: 'edit',
      rows: [changed],
    })
    // Asks again, since the reply to the edit alone wouldn't prove that the change was stored.
    expect(ask('mailboxes/info', 'id=1')).toMatchObject({ res: changed })
  })

test('a new record comes back as a row, and what a check refuses is not stored', () => {
  const ask = tryout(module)
  expect(ask('mailboxes/add', 'name=Склад&isOpen=on', true)).toMatchObject({
    id: 2,
    action: 'add',
    rows: [{ id: 2, name: 'Склад', isOpen: 1, owner_txt: '', files: 0 }],
  })
  expect(() => ask('mailboxes/add', 'name=занято', true)).toThrow(Refusal)
  ask('mailboxes/delete', 'id=1')
  // The sample is deleted and the refused record was never added, which leaves only the one with
  // id 2.
  expect(ask('mailboxes/list', '')).toMatchObject({ records: 1, rows: [{ id: 2 }] })
  expect(ask('mailboxes/info', 'id=1')).toEqual({})
})

test('a new record takes no id that a sample has, in whatever order these stand', () => {
  const letters = entity({
    path: 'letters',
    actions: { add: true },
    fields: { name: text() },
    samples: [{ id: 5 }, { id: 4 }],
  })
  // The highest sample id counts, not the last one: max(5, 4) + 1 = 6.
  expect(tryout(defineModule({ entities: [letters] }))('letters/add', 'name=Новое')).toMatchObject({ id: 6 })
})

test('a password is kept when its field comes back empty, and is never shown', () => {
  const ask = tryout(module)
  // The whole reply is searched, as a secret could turn up in res as well as in rows.
  const reply = ask('mailboxes/edit', 'id=1&password=&name=Новая', true)
  expect(JSON.stringify(reply)).not.toContain('тайна')
  // Filtering by the secret column mustn't bring it into the reply either.
  expect(
    JSON.stringify(
      ask('mailboxes/list', 'filterModel[password][type]=contains&filterModel[password][filter]=та'),
    ),
  ).not.toContain('тайна')
})

test('a save removes, renames and adds files by the names that its form uses', () => {
  const ask = tryout(module)
  const { ufiles } = (ask('mailboxes/info', 'id=1') as { res: { ufiles: { file: string }[] } }).res
  // Strips the dots as rowKey does, because the form has to name the files that way.
  const [act = '', plan = ''] = ufiles.map(({ file }) => file.replaceAll('.', ''))
  const fields = `id=1&name=А&newFName[${act}]=Акт 3&removeFile[]=${plan}&tmpFile[u-1]=x1.png&tmpName[u-1]=Фото`
  // One file is renamed, one removed and one added, so two remain. The value of files is still 1,
  // as it tells whether there are any and not how many.
  expect(ask('mailboxes/edit', fields, true)).toMatchObject({
    res: { files: 1, ufiles: [{ name: 'Акт 3' }, { file: 'x1.png', name: 'Фото', mini: true }] },
  })
})

test('a select finds, pages and narrows its entries', () => {
  const ask = tryout(module)
  const feed = (request: string) =>
    ask('mailboxes/helper', request) as { items: { title: string }[]; total_count: number }
  // Two pages of 25 come before page 3, so 60 - 50 = 10 entries are left for it.
  expect(feed('q=&page=3&lim=25&d[input]=owner')).toMatchObject({ total_count: 60, items: { length: 10 } })
  // The words are found in different places, 12 in the title and химки in the hint, whatever their
  // case.
  expect(feed('q=химки 12&page=1&lim=25&d[input]=owner').items).toEqual([
    { id: 12, title: 'Иванов 12', hint: 'Химки' },
  ])
  // The town narrows the feed to ids from 31 on, and addStart puts its own entry with id '0'
  // before them.
  expect(
    feed('q=&page=1&lim=25&d[input]=locals&d[town]=Москва&d[addStart][0]=-').items.slice(0, 2),
  ).toMatchObject([{ id: '0', title: '-' }, { id: 31 }])
})

test('a settings pane keeps nested values in their kind', () => {
  const ask = tryout(module)
  ask('mail/settings', 'save=true&name=openSI[name]&val=false')
  ask('mail/settings', 'save=true&name=days&val[]=')
  ask('mail/settings', 'save=true&name=isOn&val=false')
  // The kind of the earlier value decides: the text false becomes 0 where a number stood and false
  // where a boolean stood. The secret pwd doesn't come back.
  expect(ask('mail/settings', '')).toEqual({ res: { openSI: { for: 10, name: 0 }, days: [], isOn: false } })
})
