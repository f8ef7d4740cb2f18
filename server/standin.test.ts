/*
 * Tests the server from outside, over HTTP and WebSocket. The start fixture launches servers on
 * free ports and closes them after each test. Most tests sign in, send the token along as a header
 * and check the status and the reply. The door under standin/ lets them grant rights, push
 * messages, fix replies and reset the data.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test as base, expect } from '@playwright/test'
import { WebSocket } from 'ws'
import { type Standin, type StandinOptions, startStandin } from './standin.ts'

/**
 * A test may call start several times, for example to imitate a restart.
 */
const test = base.extend<{ start: (options?: StandinOptions) => Promise<Standin> }>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads the pattern
  start: async ({}, use) => {
    const started: Standin[] = []
    await use(async (options) => {
      // The door is open unless a test says otherwise, since the given options are spread last.
      const standin = await startStandin({ door: true, ...options })
      started.push(standin)
      return standin
    })
    // A server that the test has already closed is closed again here, so close has to bear a
    // second call.
    for (const standin of started) await standin.close()
  },
})

/**
 * The fields are written like a query string. URLSearchParams makes fetch send them as a form,
 * with the matching content type.
 */
const post = (url: string, path: string, fields: string, headers = {}) =>
  fetch(`${url}api/${path}`, { method: 'POST', body: new URLSearchParams(fields), headers })

/**
 * Without a password the login doubles as one, which fits the sample users.
 */
async function signIn(url: string, login = 'admin', password = login) {
  const pwd = Buffer.from(password).toString('base64')
  // Base64 may contain a plus sign, which a form would read as a space, hence the encoding.
  const response = await post(url, 'auth/gettoken', `login=${login}&pwd=${encodeURIComponent(pwd)}`)
  return { status: response.status, reply: await response.json() }
}

test('a session begins with the right password and ends with the sign-out', async ({ start }) => {
  const { url } = await start()
  expect(await signIn(url, 'admin', 'wrong')).toMatchObject({
    status: 403,
    reply: { mess: 'Неверный логин или пароль' },
  })
  // The reply's token is an object, and its own token member is what goes into the header.
  const { token, access, lastChange } = (await signIn(url, 'engineer')).reply
  const data = await (await post(url, 'system/crmlist', 'v=9', { token: token.token })).json()
  // The list repeats the lastChange of the sign-in as its access. RemoteID is the push port
  // without its leading 2.
  expect(data).toMatchObject({ access: lastChange, RemoteID: expect.stringMatching(/^\d{4}$/) })
  expect(access['registers/quality_records/list']).toBe(0)
  await post(url, 'system/logout', '', { token: token.token })
  // An ended session gives 401, unlike the 403 for a missing right.
  expect((await post(url, 'system/crmlist', '', { token: token.token })).status).toBe(401)
})

test('the engineer may do what his screens offer, and is refused the rest', async ({ start }) => {
  const { url } = await start()
  const headers = { token: (await signIn(url, 'engineer')).reply.token.token }
  // The two rows for risks/settings share a path: reading is allowed and saving is not, so the
  // fields count as well as the path.
  const requests: [path: string, fields: string, status: number][] = [
    ['registers/decree/list', '', 200],
    ['registers/decree/info', 'id=1', 200],
    ['system/users/helper', 'd[input]=userslist', 200],
    ['system/myTables/add', 'title=Мои', 200],
    ['registers/environment/add', 'temp=21', 200],
    ['registers/myTime/edit', 'taskinfo=Выезд', 200],
    ['registers/risks/settings', '', 200],
    ['registers/risks/settings', 'save=true&name=notify&val=0', 403],
    ['registers/decree/edit', 'id=1&title=Отменить', 403],
    ['system/users/edit', 'id=2&adm=1', 403],
    ['system/sys/smtp/list', '', 403],
  ]
  // The second argument of expect names the failing row.
  for (const [path, fields, status] of requests)
    expect((await post(url, path, fields, headers)).status, `${path} ${fields}`).toBe(status)

  // The engineer could add a task of his own above, but may not change one that belongs to the
  // administrator.
  const administrator = { token: (await signIn(url)).reply.token.token }
  const { id } = await (await post(url, 'registers/myTime/edit', 'taskinfo=Совещание', administrator)).json()
  expect((await post(url, 'registers/myTime/edit', `id=${id}&taskinfo=`, headers)).status).toBe(403)
})

test('a granted right holds at once, and so does taking it away', async ({ start }) => {
  const { url } = await start()
  // The engineer signs in once, before any change. The same token has to meet the new rights, so
  // they cannot be fixed at sign-in.
  const headers = { token: (await signIn(url, 'engineer')).reply.token.token }
  const method = 'system/ats/blacklist'
  const statusAfter = async (change: object) => {
    // The uid 2 is the engineer's.
    await fetch(`${url}standin/grant`, {
      method: 'POST',
      body: JSON.stringify({ uid: 2, method, ...change }),
    })
    return (await post(url, method, 'action=add&phone=79990000000', headers)).status
  }
  // Access 1 alone does not allow adding. Naming the action add in rx does, and -1 takes the right
  // away again.
  expect(await statusAfter({ access: 1 })).toBe(403)
  expect(await statusAfter({ access: 0, rx: 'add' })).toBe(200)
  const { access } = await (await post(url, 'system/crmlist', 'getAccess=get', headers)).json()
  expect(access).toMatchObject({ [method]: 1, [`rx__${method}`]: ['add'] })
  expect(await statusAfter({ access: -1 })).toBe(403)
})

test('a page of another origin may ask, and sees the file headers', async ({ start }) => {
  const { url } = await start()
  // This is the question a browser asks before it sends a request with its own headers to another
  // origin.
  const asked = await fetch(`${url}api/system/crmlist`, {
    method: 'OPTIONS',
    headers: { Origin: 'http://localhost:5173' },
  })
  expect(asked.headers.get('access-control-allow-origin')).toBe('http://localhost:5173')
  expect(asked.headers.get('access-control-allow-headers')).toContain('TokenID')
  // Page scripts can read such a header of a foreign reply only if it is listed here.
  expect(asked.headers.get('access-control-expose-headers')).toContain('error-title')
})

test('unknown addresses are not found, whatever folder they seem to name', async ({ start }) => {
  const { url } = await start()
  // The slash in the last path is encoded because fetch would resolve a plain ../ before sending
  // it.
  for (const path of ['9.9.9999/', '9.9.9999/index.html', 'api/no/such', '..%2fpackage.json'])
    expect((await fetch(url + path)).status, path).toBe(404)
})

test('the door records, fixes the next replies and forgets', async ({ start }) => {
  const { url } = await start()
  const door = (action: string, content: object) =>
    fetch(`${url}standin/${action}`, { method: 'POST', body: JSON.stringify(content) })
  // Fixed replies to one path are used up in order: this one serves twice, and the next, with
  // times 0, serves without end. It has no status, so it answers 200.
  await door('reply', { path: 'a/b', status: 419, body: { title: 'Вышло время' }, times: 2 })
  await door('reply', { path: 'a/b', body: 'текст', times: 0 })
  const form = new FormData()
  // A repeated name is recorded as a list.
  for (const value of ['1', '2']) form.append('name[]', value)
  form.append('file', new Blob(['abc'], { type: 'text/plain' }), 'a.txt')
  const statuses = []
  for (let time = 0; time < 4; time++)
    statuses.push((await fetch(`${url}api/a/b?x=1`, { method: 'POST', body: form })).status)
  expect(statuses).toEqual([419, 419, 200, 200])
  const recorded = await (await fetch(`${url}standin/requests?path=a/b`)).json()
  // Requests that got a fixed reply are recorded too.
  expect(recorded).toHaveLength(4)
  // A file is recorded by its name, size and type; abc makes 3 bytes.
  expect(recorded[0]).toMatchObject({
    method: 'POST',
    query: { x: '1' },
    fields: { 'name[]': ['1', '2'], file: { name: 'a.txt', size: 3, type: 'text/plain' } },
  })
  // A path with a fixed reply does not count as unknown. After the reset the same path gives 404
  // and appears in the list.
  expect(await (await door('unknown', {})).json()).toEqual([])
  await door('reset', {})
  expect((await fetch(`${url}api/a/b`)).status).toBe(404)
  expect(await (await door('unknown', {})).json()).toEqual([expect.stringContaining('a/b: unknown path')])
})

test('a window hears what is meant for its user, and of a desk only with the right to it', async ({
  start,
}) => {
  const { url } = await start()
  const { token } = (await signIn(url, 'engineer')).reply
  const { RemoteID } = await (await post(url, 'system/crmlist', '', { token: token.token })).json()
  const heard: string[] = []
  // The leading 2 that RemoteID leaves out is put back to get the port.
  const window = new WebSocket(`ws://localhost:2${RemoteID}`)
  window.on('message', (data) => heard.push(JSON.parse(String(data)).cmd))
  await new Promise((resolve) => window.once('open', resolve))
  window.send(Buffer.from(JSON.stringify({ cmd: 'auth', uid: 2, token: token.token })))
  // Pushes reach signed-in windows only, so the test waits for the answer to its sign-in before it
  // sends any.
  await expect.poll(() => heard).toEqual(['auth'])
  const push = (cmd: string, uid?: number) =>
    fetch(`${url}standin/push`, { method: 'POST', body: JSON.stringify({ message: { cmd }, uid }) })
  // Meant for the administrator's uid, so the engineer's window must not get it.
  await push('notMine', 1)
  await push('mine', 2)
  // Addressed to everybody, yet dropped, because the engineer has no right to the requests list at
  // this point.
  await push('dispatcher_add')
  await push('everybody')
  const right = { uid: 2, method: 'maintenance/requests/list', access: 0 }
  await fetch(`${url}standin/grant`, { method: 'POST', body: JSON.stringify(right) })
  // The right to the requests list does not extend to this message.
  await push('dispatcher_intercom_edit')
  await push('dispatcher_edit')
  // One socket keeps its messages in order, so the arrival of the last one proves that the missing
  // ones were dropped and are not merely late.
  await expect.poll(() => heard).toEqual(['auth', 'mine', 'everybody', 'dispatcher_edit'])
})

test("a user's look changes by single members or by whole parts, and a reset empties a part", async ({
  start,
}) => {
  const { url } = await start()
  const headers = { token: (await signIn(url)).reply.token.token }
  const save = (fields: string) => post(url, 'system/users/crm_settings', `type=kv9.0&${fields}`, headers)
  const kept = async () => (await (await post(url, 'system/crmlist', '', headers)).json()).sets.user['kv9.0']
  // With one=true only the named member changes, so sidebar is still there after name has been
  // saved.
  await save('one=true&params[Theme][sidebar]=true')
  await save('one=true&params[Theme][name]=red')
  // Without one the whole part is replaced: the menu of two entries gives way to the menu of one,
  // while Theme stays untouched.
  await save('params[MainMenu][menu][]=registers&params[MainMenu][menu][]=system')
  await save('params[MainMenu][menu][]=system')
  expect(await kept()).toEqual({ Theme: { sidebar: 'true', name: 'red' }, MainMenu: { menu: ['system'] } })
  // An empty list item in place of members empties the part.
  await save('params[Theme][]=')
  expect(await kept()).toMatchObject({ Theme: {} })
})

test('a damaged data file is named without what it holds, and left as it is', async ({ start }) => {
  const data = mkdtempSync(join(tmpdir(), 'korvim-'))
  const file = join(data, 'changes.json')
  // The first text is cut off and does not parse; the second parses but is a list where an object
  // is expected.
  for (const content of ['{"notes":{"token":"secret"', '[]']) {
    writeFileSync(file, content)
    // If the server started after all, failure would be no string and the next check would fail.
    const failure = await start({ data }).catch(String)
    expect(failure).toContain(`Файл ${file} повреждён`)
    // A parser's error message may quote the text it read, so it must not be passed on as it is.
    expect(failure).not.toContain('secret')
    expect(readFileSync(file, 'utf8')).toBe(content)
  }
  rmSync(data, { recursive: true })
})

test('changes and files outlive a restart, a reset ends them', async ({ start }) => {
  const data = mkdtempSync(join(tmpdir(), 'korvim-'))
  const first = await start({ data })
  // The second server gets this same token, so the session has to survive the restart as well.
  const headers = { token: (await signIn(first.url)).reply.token.token }
  const form = new FormData()
  form.append('file', new Blob(['содержимое']), 'Отчёт.txt')
  const upload = await fetch(`${first.url}api/system/preloadfile`, { method: 'POST', body: form, headers })
  const { file } = await upload.json()
  await post(first.url, 'system/departments/edit', 'id=2&name=Лаборатория', headers)
  // Closed before the second server opens the same folder.
  await first.close()

  const second = await start({ data })
  const name = async () =>
    (await (await post(second.url, 'system/departments/info', 'id=2', headers)).json()).res.name
  expect(await name()).toBe('Лаборатория')
  const download = await fetch(`${second.url}api/system/preloadfiledownload?file=${file}`, { headers })
  expect(await download.text()).toBe('содержимое')
  await fetch(`${second.url}standin/reset`, { method: 'POST' })
  // The test signs in again, as the reset also ends the changes that were kept in the folder.
  headers.token = (await signIn(second.url)).reply.token.token
  expect(await name()).toBe('Испытательная лаборатория')
  rmSync(data, { recursive: true })
})
