/*
 * Measures how the dispatcher's desk bears a stream of socket messages while a new request is half
 * written. busyDesk brings the page into that state, push feeds it through the client's own
 * socket, and the exported function reads frames, focus, list requests and heap around three runs
 * of push. The order matters: the burst is timed and the form checked first, then a shorter run
 * warms the page up, and only then is the heap taken as the base for the long run. The runs share
 * window.pushSocket and window.nextId, so each run adds requests with new ids.
 */
import type { Page } from '@playwright/test'
import { heap, type Measurement, milliseconds } from './lib/measure.ts'

const openRequests = 500
/**
 * Here a message is due every 10 ms (2000 / 200), in the shift below every 4 ms (20,000 / 5000).
 */
const burst = { pushes: 200, within: 2000 }
const shift = { pushes: 5000, within: 20_000 }
const longestFrame = 50
/** Browsers draw every 16.7 ms, so a frame of three intervals may measure slightly over 50 ms. */
const clockError = 1
const growth = 1.1

interface DeskWindow extends Window {
  pushSocket: WebSocket
  nextId: number
}

declare const window: DeskWindow

/** Passes messages to the client's own socket, evenly spread over the time, and gives the longest frame meanwhile. */
const push = (page: Page, pace: typeof burst) =>
  page.evaluate(
    async ({ pushes, within, openRequests }) => {
      // The given fields are spread last, so they override the defaults: an edit with conveyed 1
      // replaces the 0 above it.
      const request = (id: number, fields = {}) => ({
        ...{
          id,
          num: id,
          begindat: '2024-03-05 10:15:00',
          address_txt: `ул Лесная, д ${id % 80}`,
          front_txt: '2',
        },
        ...{
          typecomplaint: 3,
          complaint: 'Не закрываются двери',
          conveyed: 0,
          work: 0,
          status: 0,
          ...fields,
        },
      })
      // Each request is added, passed on to a mechanic, and closed eight requests later. The counters follow.
      const life = (id: number) => [
        { cmd: 'dispatcher_add', data: request(id) },
        { cmd: 'dispatcher_edit', data: request(id, { conveyed: 1 }) },
        { cmd: 'dispatcher_edit', data: request(id - 8, { enddat: '2024-03-05 11:00:00' }) },
        {
          cmd: 'dispatcher_info',
          actual: openRequests + (id % 9),
          danger: [{ id: 1, num: 1, time: id % 90, address: 'ул Лесная, д 1' }],
        },
      ]
      // Each request takes four messages, so 200 pushes make 50 requests and 5000 make 1250; keep
      // the numbers divisible by four. Ids start at 10,000, so the first eight closings name 9992
      // to 9999, which were never added. The last eight requests of a run stay open until the next
      // run closes them.
      const messages = Array.from({ length: pushes / 4 }, () => life(window.nextId++)).flat()

      let [longest, last, isDone] = [0, 0, false]
      const watch = (now: number) => {
        // Before the first frame last is 0, and the expression gives 0 instead of the whole time
        // since the page was loaded.
        longest = Math.max(longest, last && now - last)
        last = now
        if (!isDone) requestAnimationFrame(watch)
      }
      requestAnimationFrame(watch)
      const after = (delay: number) => new Promise((done) => setTimeout(done, delay))
      await Promise.all(
        messages.map(async (message, place) => {
          // All timers start together, so time spent on handling messages doesn't add up into
          // later delays. Message 100 of the burst waits 100 × 2000 / 200 = 1000 ms.
          await after((place * within) / pushes)
          window.pushSocket.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message) }))
        }),
      )
      // Frames that draw the last messages still count, because watching goes on for another 200
      // ms.
      await after(200)
      isDone = true
      return longest
    },
    { ...pace, openRequests },
  )

/** The desk with 500 open requests, one of them selected, and a half-written new one. */
async function busyDesk(page: Page): Promise<void> {
  await page.route('**/maintenance/requests/list', async (route) => {
    const { rows: samples } = await (await route.fetch()).json()
    const rows = Array.from({ length: openRequests }, (_, place) => ({
      ...samples[place % samples.length],
      id: samples[place]?.id ?? 1000 + place,
    }))
    await route.fulfill({ json: { rows, records: openRequests, recordsFiltered: openRequests } })
  })
  await page.addInitScript(() => {
    window.nextId = 10_000
    const { send } = WebSocket.prototype
    // The page's socket is caught when it first sends something, and `??=` keeps that one if
    // others follow. Until then push has nothing to dispatch on.
    WebSocket.prototype.send = function (data) {
      window.pushSocket ??= this
      send.call(this, data)
    }
  })
  await page.goto(new URL('#/maintenance/dispatcher', page.url()).href)
  // Going to an address that differs only after the "#" keeps the document. The init script runs
  // only in a new one, so without the reload send would stay unwrapped.
  await page.reload()
  await page.locator('.alarm-bar').waitFor()
  await page.locator('[row-id="423"] [col-id=num]').click()
  await page.locator('.request-number').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Добавить заявку' }).click()
  await page.getByRole('option').first().waitFor()
  await page.locator('[name=complaint]').fill('Не едет')
}

const isUndisturbed = (page: Page) =>
  page.evaluate(() => {
    // Redrawing the form would move the focus or lose the text, and redrawing the list could drop
    // the selection; either makes this false.
    const field = document.activeElement
    const selected = document.querySelector('.ag-row-selected')?.getAttribute('row-id')
    return field instanceof HTMLTextAreaElement && field.value === 'Не едет' && selected === '423'
  })

export default (async ({ signedIn }) => {
  const page = await signedIn()
  await busyDesk(page)
  let listRequests = 0
  // Counting starts after busyDesk, so the list requests of the preparation are left out.
  page.on('request', (request) => request.url().endsWith('requests/list') && listRequests++)

  const frame = await push(page, burst)
  const isKept = await isUndisturbed(page)
  // A fifth of the shift at the same pace, 1000 pushes in 4 s, lets caches and compiled code grow
  // before the first heap reading.
  await push(page, { pushes: shift.pushes / 5, within: shift.within / 5 })
  const before = await heap(page)
  await push(page, shift)
  const after = await heap(page)
  await page.context().close()

  return [
    {
      name: `Desk: longest frame during ${burst.pushes} pushes in 2 s`,
      value: milliseconds(frame),
      target: `≤ ${longestFrame} ms`,
      holds: frame <= longestFrame + clockError,
    },
    {
      name: 'Desk: list requests caused by pushes',
      value: String(listRequests),
      target: '0',
      holds: listRequests === 0,
    },
    {
      name: 'Desk: selection and open form after them',
      value: isKept ? 'kept' : 'disturbed',
      target: 'kept',
      holds: isKept,
    },
    {
      name: `Desk: memory after ${shift.pushes} pushes`,
      value: `${after.toFixed(1)} MB`,
      target: `≤ ${growth} × ${before.toFixed(1)} MB`,
      holds: after <= before * growth,
    },
  ]
}) satisfies Measurement
