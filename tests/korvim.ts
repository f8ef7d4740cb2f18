import { type BrowserContext, test as base, expect, type Page, type Route } from '@playwright/test'
import type { FixedReply, PushOrder, RecordedRequest } from '#server/door.ts'
import { isRecord } from '#server/engine/definition/field-kinds.ts'
import type { Grant } from '#server/engine/rights.ts'
import { type Standin, startStandin } from '#server/standin.ts'
import { version } from '../version.ts'
import {
  missingColumn,
  strayWord,
  submittedForm,
  typedWord,
  watchColumns,
  watchForms,
  watchWords,
} from './page-checks.ts'

export { expect }

/** The stand-in's door: reads the client's requests, fixes replies and sends pushes. */
export interface Door {
  requests(path: string): Promise<RecordedRequest[]>
  reply(reply: FixedReply): Promise<void>
  push(message: PushOrder['message'], uid?: number): Promise<void>
  /** Changes a right of the sample engineer. The client reads the rights when he signs in. */
  grant(change: Grant): Promise<void>
  /**
   * What the client has sent and the stand-in doesn't know. A test that reads this itself doesn't fail because of it.
   */
  unknown(): Promise<string[]>
  reset(): Promise<void>
  /** The test has fixed rows of its own, which may lack columns. */
  hasFixedRows: boolean
}

interface TestFixtures {
  door: Door
  /** The page of a second user in a browser of his own, watched for errors like `page`. */
  secondPage: Page
}

interface WorkerFixtures {
  standin: Standin
}

export const test = base.extend<TestFixtures, WorkerFixtures>({
  standin: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the pattern
    async ({}, use) => {
      const standin = await startStandin({ door: true })
      await use(standin)
      await standin.close()
    },
    { scope: 'worker' },
  ],

  baseURL: ({ standin }, use) => use(standin.url),

  door: [
    async ({ standin }, use) => {
      const door = doorOf(standin.url)
      await door.reset()
      await use(door)
      expect(await door.unknown(), 'what the client sent and the stand-in does not know').toEqual([])
    },
    { auto: true },
  ],

  context: async ({ context, door, standin }, use) => {
    const check = await watch(context, door, standin)
    await use(context)
    await check()
    // A request may still be running when the test is over.
    for (const page of context.pages()) await page.unrouteAll({ behavior: 'ignoreErrors' })
  },

  secondPage: async ({ browser, baseURL, door, standin }, use) => {
    const context = await browser.newContext({ baseURL })
    const check = await watch(context, door, standin)
    await use(await context.newPage())
    await check()
    await context.close()
  },
})

/** Collects errors in the pages of a browser. The returned function fails the test if there are any. */
async function watch(context: BrowserContext, door: Door, standin: Standin) {
  const errors: Error[] = []
  const columns: string[] = []
  const forms: string[] = []
  const words: string[] = []
  const typed: string[] = []
  context.on('weberror', (failure) => errors.push(failure.error()))
  context.on('console', (line) => {
    const text = line.text()
    if (text.startsWith(missingColumn)) columns.push(text)
    if (text.startsWith(strayWord)) words.push(text.slice(strayWord.length))
    if (text.startsWith(typedWord)) typed.push(text.slice(typedWord.length))
    if (text.startsWith(submittedForm)) forms.push(text.slice(submittedForm.length))
  })
  await context.addInitScript(watchColumns, missingColumn)
  await context.addInitScript(watchForms, submittedForm)
  await context.addInitScript(watchWords, [strayWord, typedWord] as const)

  return async () => {
    for (const body of forms) await fetch(`${standin.url}standin/form`, { method: 'POST', body })
    expect(errors, 'errors that nobody caught in the page').toEqual([])
    const stray = words.filter((text) => !typed.some((one) => text.includes(one)))
    expect(stray, 'missing values that the page shows as words').toEqual([])
    if (!door.hasFixedRows) expect(columns, 'columns that stay empty').toEqual([])
  }
}

export type SampleUser = 'admin' | 'engineer'

/**
 * Signs in through the API and opens a route. A test that then goes back in the history has to open the route itself.
 */
export async function signIn(page: Page, who: SampleUser = 'admin', route = '') {
  await page.goto('/standin/blank')
  await page.evaluate(
    async ([file, login, address]) => {
      await (await import(file)).signIn(login)
      location.replace(address)
    },
    ['/gallery.js', who, route ? `/#${route}` : '/'] as const,
  )
  await page.locator('.page-content .page').waitFor({ state: 'attached' })
}

/** Unlocks the administrator's session. */
export async function unlock(page: Page) {
  await expect(page).toHaveURL(/#\/auth\/lock/)
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
}

/** Lets whoever awaits `passed` go on once `release` is called. */
export function gate() {
  let release = () => {}
  const passed = new Promise<undefined>((resolve) => {
    release = () => resolve(undefined)
  })
  return { passed, release }
}

/**
 * Holds back the replies of a path or of files, which the server has sent, until the returned function is called.
 * That function resolves when the page has the first reply. With `times: 1` only that one is held.
 */
export async function holdReplies(page: Page, what: string | RegExp, options?: { times: number }) {
  const address = typeof what === 'string' ? `**/${what}` : what
  const { passed, release } = gate()
  const holding = async (route: Route) => {
    const response = await route.fetch()
    await passed
    await route.fulfill({ response })
  }
  const first = page.waitForRequest(address)
  await page.route(address, holding, options)
  return async () => {
    release()
    await (await (await first).response())?.finished()
  }
}

/** Versions of other servers: a later patch of the client's own, and one that the client can't work with. */
export const laterPatch = version.replace(/\d+$/, (patch) =>
  `${Number(patch) + 1}`.padStart(patch.length, '0'),
)
export const foreignVersion = version.replace(/^\d+/, (major) => `${Number(major) + 1}`)

const engineerId = 2

function doorOf(url: string): Door {
  const send = async (action: string, content: object) => {
    const response = await fetch(`${url}standin/${action}`, { method: 'POST', body: JSON.stringify(content) })
    expect(response.ok, `the door's ${action}`).toBe(true)
  }
  const door: Door = {
    hasFixedRows: false,
    requests: async (path) => (await fetch(`${url}standin/requests?${new URLSearchParams({ path })}`)).json(),
    reply(reply) {
      const { body } = reply
      door.hasFixedRows ||= Array.isArray(body) || (isRecord(body) && 'rows' in body)
      return send('reply', reply)
    },
    push: (message, uid) => send('push', { message, uid }),
    grant: (change) => send('grant', { uid: engineerId, ...change }),
    unknown: async () => (await fetch(`${url}standin/unknown`, { method: 'POST' })).json(),
    reset: () => send('reset', {}),
  }
  return door
}
