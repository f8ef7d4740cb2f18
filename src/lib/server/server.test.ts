/*
 * Checks how addresses, fields and replies are converted, and how requests end without the right
 * session or a full answer. The conversions run on tables of cases, while the last two tests talk
 * to real servers on this machine. Requests share `header`, and the sign-in test leaves `uid` 2 in
 * it, so a later test that needs another user must set its own.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from '@playwright/test'
import { pushAddress, serverAddress, shownServer } from './address.ts'
import { emptied, type Fields, sentFields } from './fields.ts'
import { get, header, isRefusal, parsed, post, type RequestOptions, sendWaiting } from './request.ts'

test('the server field takes a host, an account name or an address of this machine', () => {
  const cases: [typed: string, address: string, shown: string][] = [
    ['lift.example.ru', 'https://lift.example.ru/', 'lift.example.ru'],
    ['liftservice', 'https://liftservice.korvim.test/', 'liftservice'],
    ['https://lift.example.ru/', 'https://lift.example.ru/', 'lift.example.ru'],
    ['http://lift.example.ru', 'https://lift.example.ru/', 'lift.example.ru'],
    ['http://127.0.0.1.example.ru', 'https://127.0.0.1.example.ru/', '127.0.0.1.example.ru'],
    ['http://127.0.0.1:8080', 'http://127.0.0.1:8080/', 'http://127.0.0.1:8080'],
    ['http://[::1]:8080/', 'http://[::1]:8080/', 'http://[::1]:8080'],
    ['  ', '', ''],
  ]
  // Each address is also turned back, so `liftservice` must gain the domain and lose it again.
  for (const [typed, address, shown] of cases) {
    expect(serverAddress(typed, 'korvim.test')).toBe(address)
    expect(shownServer(address, 'korvim.test')).toBe(shown)
  }
})

test('the push channel takes the host without its port', () => {
  // The server's 8443 is dropped, and 0715 becomes 20715.
  expect(pushAddress('https://lift.example.ru:8443/', '0715')).toBe('wss://lift.example.ru:20715')
  expect(pushAddress('http://127.0.0.1:8080/', '8080')).toBe('ws://127.0.0.1:28080')
})

test('records and lists are sent in brackets', () => {
  // Records in a list get an index, which keeps their fields together; plain values share `a[]`.
  // An empty list sends nothing, whereas `emptied` sends one empty item.
  const cases: [Fields, string][] = [
    [{ a: { b: 1, c: { d: 'x' } } }, 'a[b]=1 a[c][d]=x'],
    [{ a: ['x', 'y'] }, 'a[]=x a[]=y'],
    [{ a: [{ b: 1 }, { b: 2 }] }, 'a[0][b]=1 a[1][b]=2'],
    [{ a: [], b: {}, c: null, d: undefined, e: true, f: false, g: 0 }, 'c= d= e=true f=false g=0'],
    [{ val: emptied }, 'val[]='],
  ]
  for (const [fields, text] of cases)
    expect(
      sentFields(fields)
        .map(([name, value]) => `${name}=${value}`)
        .join(' '),
    ).toBe(text)
})

test('a reply refuses by an error, an `ok` that is off or a bare false', () => {
  for (const reply of [{ error: 1 }, { ok: false }, { ok: 0 }, false] as const)
    expect(isRefusal(reply), JSON.stringify(reply)).toBe(true)
  // A missing `ok` counts as 1. `null` passes here too; it is `accepted` that refuses it.
  for (const reply of [{}, { ok: true }, { ok: 1 }, { error: '' }, { error: 0 }, null])
    expect(isRefusal(reply), JSON.stringify(reply)).toBe(false)
})

test('a reply whose rows are null has none', () => {
  // The strict comparison tells a missing `rows` from an undefined one.
  expect(parsed('{"rows":null,"res":null}')).toStrictEqual({ res: null })
})

test('work that has waited is not sent without a session, nor by the next user', async () => {
  delete header.uid
  const waiting = get('system/users/access', {}, { by: '1' })
  sendWaiting()
  header.uid = '2'
  sendWaiting()
  // `sessionOf` throws this 419 before anything is fetched, since the user is now 2 and not 1.
  await expect(waiting).rejects.toMatchObject({ status: 419 })
})

test('a change may be answered with null; only who needs an ok misses it there', async () => {
  const server = createServer((_, response) => response.end('null')).listen(0, '127.0.0.1')
  // Port 0 lets the system choose, so the port is known only once the server listens.
  await new Promise((resolve) => server.once('listening', resolve))
  const { port } = server.address() as AddressInfo
  const change = (options: RequestOptions) =>
    post(`http://127.0.0.1:${port}/api/acts/delete`, {}, { method: 'GET', isChange: true, ...options })
  expect(await change({})).toEqual({})
  await expect(change({ needsOk: true })).rejects.toMatchObject({ status: 200 })
  server.close()
})

test('an answer that stops halfway is none', async () => {
  // The response is never ended: its status arrives, but the body stays open until the limit of
  // 300 ms aborts the reading.
  const server = createServer((_, response) => response.write('{"ok":')).listen(0, '127.0.0.1')
  await new Promise((resolve) => server.once('listening', resolve))
  const { port } = server.address() as AddressInfo
  await expect(get(`http://127.0.0.1:${port}/`, {}, { limit: 300 })).rejects.toMatchObject({ status: 0 })
  server.closeAllConnections()
  server.close()
})
