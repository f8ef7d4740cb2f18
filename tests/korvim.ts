import { test as base, expect, type Page } from '@playwright/test'
import type { FixedReply, PushOrder, RecordedRequest } from '../server/door.ts'
import { type Standin, startStandin } from '../server/standin.ts'

export { expect }

/** The stand-in's door: what the client asked, and what it hears. */
export interface Door {
  requests(path: string): Promise<RecordedRequest[]>
  reply(reply: FixedReply): Promise<void>
  push(message: PushOrder['message'], uid?: number): Promise<void>
  reset(): Promise<void>
}

interface TestFixtures {
  door: Door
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
    },
    { auto: true },
  ],

  page: async ({ page }, use) => {
    const errors: Error[] = []
    page.on('pageerror', (error) => errors.push(error))
    await use(page)
    expect(errors, 'errors that nobody caught in the page').toEqual([])
  },
})

const passwords = { admin: 'admin', engineer: 'engineer' }

export async function signIn(page: Page, who: keyof typeof passwords = 'admin') {
  await page.goto('/')
  await page.getByRole('textbox', { name: 'Логин' }).fill(who)
  await page.getByLabel('Пароль', { exact: true }).fill(passwords[who])
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await expect(page.locator('body')).not.toHaveClass(/account/)
}

function doorOf(url: string): Door {
  const send = async (action: string, content: object) => {
    const response = await fetch(`${url}standin/${action}`, { method: 'POST', body: JSON.stringify(content) })
    expect(response.ok, `the door's ${action}`).toBe(true)
  }
  return {
    requests: async (path) => (await fetch(`${url}standin/requests?${new URLSearchParams({ path })}`)).json(),
    reply: (reply) => send('reply', reply),
    push: (message, uid) => send('push', { message, uid }),
    reset: () => send('reset', {}),
  }
}
