/*
 * Checks that a push message is shown once however many windows are open, and that the browser is
 * registered with the server. The browser's Notification class is replaced by one that notes title
 * and body in window.shown, a separate list in each window. Messages come either through the
 * developer tools protocol, which hands them to the service worker, or from a small push library
 * served by the test. noteNotifications must run before a page loads, because it works through an
 * init script.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { configure } from '../surroundings.ts'

type Shown = { title: string; body?: string }

/** Records the notifications that the client shows. */
async function noteNotifications(page: Page) {
  await page.addInitScript(() => {
    const shown: Shown[] = []
    class Noted {
      static requestPermission = async () => 'granted'
      constructor(title: string, { body }: { body?: string }) {
        shown.push({ title, body })
      }
    }
    Object.assign(window, { shown, Notification: Noted })
  })
}

const shownIn = (page: Page) => page.evaluate(() => (window as unknown as { shown: Shown[] }).shown)

/** Gives the background worker a message the way the browser does. */
async function deliver(page: Page, message: object) {
  const devtools = await page.context().newCDPSession(page)
  // The listener is attached before the domain is enabled, or the first report of the registration
  // could be missed. Reports with an empty list are passed over.
  const registered = new Promise<string>((resolve) =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      const [registration] = registrations
      if (registration) resolve(registration.registrationId)
    }),
  )
  await devtools.send('ServiceWorker.enable')
  const origin = new URL(page.url()).origin
  const registrationId = await registered
  // Returns a sender instead of sending at once, so a test can deliver the same message several
  // times.
  return () =>
    devtools.send('ServiceWorker.deliverPushMessage', {
      origin,
      registrationId,
      data: JSON.stringify(message),
    })
}

test('one message over three open windows is shown once; the browser is registered', async ({
  page,
  door,
}) => {
  await page.clock.install()
  await noteNotifications(page)
  await signIn(page)
  const pages = [page, await page.context().newPage(), await page.context().newPage()]
  for (const other of pages.slice(1)) {
    await noteNotifications(other)
    await other.goto('/')
    await expect(other.locator('.korvim-connection-ico')).toBeVisible()
  }
  // The two marks end up seven hours and one hour old. Only the younger one survives the clean-up
  // checked below, so the age limit lies somewhere between them.
  const hourAgo = Date.now() - 60 * 60 * 1000
  await page.evaluate((hourAgo) => {
    localStorage.setItem('push_mess_old', String(hourAgo - 6 * 60 * 60 * 1000))
    localStorage.setItem('push_mess_new', String(hourAgo))
  }, hourAgo)
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  const send = await deliver(page, {
    id: 'm1',
    notification: { title: 'Новая заявка', body: 'Лесная, 1' },
    data: { title: 'Срочная заявка' },
  })
  // Two deliveries over three windows leave room for repeats, yet one notification is expected.
  // Its title comes from data, which wins over notification, and its body from notification, since
  // data has none.
  await send()
  await send()
  const shown = async () => (await Promise.all(pages.map(shownIn))).flat()
  await expect.poll(shown).toEqual([{ title: 'Срочная заявка', body: 'Лесная, 1' }])
  // Lets three more seconds pass on the installed clock, so that a delayed repeat would show up
  // too.
  await page.clock.runFor(3000)
  expect(await shown()).toHaveLength(1)
  const marks = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('push_mess_')))
  expect((await marks()).toSorted()).toEqual(['push_mess_m1', 'push_mess_new'])

  await expect.poll(() => door.requests('system/users/pusher')).not.toEqual([])
  const [request] = await door.requests('system/users/pusher')
  expect(request?.fields.subscribe).toMatch(/^push:::KV:::./)
})

test('a deployment brings a push service of its own', async ({ page, door }) => {
  await noteNotifications(page)
  await configure(page, "GConf.outside.pushLibrary = '/own-push.js'")
  // The library calls act with a message as soon as it is started. Its token T-1 reappears behind
  // the fixed prefix as push:::KV:::T-1 in the request that registers the browser.
  await page.route('**/own-push.js', (route) =>
    route.fulfill({
      contentType: 'text/javascript',
      body: `window.pushService = {
        start: async (act) => act({ id: 'm2', data: { title: 'Своя служба' } }),
        token: async () => 'T-1',
      }`,
    }),
  )
  await signIn(page)
  // The message has no body, so the noted one is undefined, which toEqual treats as absent.
  await expect.poll(() => shownIn(page)).toEqual([{ title: 'Своя служба' }])
  await expect.poll(() => door.requests('system/users/pusher')).toHaveLength(1)
  const [request] = await door.requests('system/users/pusher')
  expect(request?.fields).toEqual({ subscribe: 'push:::KV:::T-1' })
})
