/*
 * Checks how form and JSON bodies turn into nested texts, by comparing small bodies with the
 * fields they must give.
 */
import { expect, test } from '@playwright/test'
import { fromJson, listOf, nested, type Sent } from './fields.ts'

/**
 * Indexes that run from 0 make a list, while 5 and 7 stay names. The computed `['__proto__']`
 * creates an ordinary member; written plainly, it would set the prototype.
 */
const bodies: [body: string, fields: Sent][] = [
  ['a=1&b=два слова', { a: '1', b: 'два слова' }],
  ['d[input]=userslist&d[addStart][0]=-', { d: { input: 'userslist', addStart: ['-'] } }],
  ['name[]=1&name[]=2', { name: ['1', '2'] }],
  ['sort[0][id]=x&sort[0][dir]=asc&sort[1][id]=y', { sort: [{ id: 'x', dir: 'asc' }, { id: 'y' }] }],
  [
    'tmpFile[3f-a]=x.pdf&newFName[actv2pdf]=Акт',
    { tmpFile: { '3f-a': 'x.pdf' }, newFName: { actv2pdf: 'Акт' } },
  ],
  ['list[5]=a&list[7]=b', { list: { 5: 'a', 7: 'b' } }],
  ['odd[=1&[x]=2&__proto__[a]=3', { 'odd[': '1', '[x]': '2', ['__proto__']: { a: '3' } }],
]

for (const [body, fields] of bodies)
  test(`a body reads as it was built: ${body}`, () => {
    expect(nested(new URLSearchParams(body))).toEqual(fields)
  })

test('a list that was emptied differs from one that holds a blank and something else', () => {
  // The body nests to a list holding one blank, which `listOf` drops.
  expect(listOf(nested([['name[]', '']]).name)).toEqual([])
  expect(listOf(nested([['name[]', '7']]).name)).toEqual(['7'])
})

test('JSON values arrive as texts, like those of a form', () => {
  expect(fromJson({ long: false, pwd: null, ids: [1, 2], d: { a: 1.5 } })).toEqual({
    long: 'false',
    pwd: '',
    ids: ['1', '2'],
    d: { a: '1.5' },
  })
})
