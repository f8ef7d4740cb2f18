/*
 * Measures how fast a protocol opens and answers input on a processor slowed down four times, and
 * whether it loads files it doesn't need. The addresses come from the server's sample data, where
 * largest picks the heaviest protocol of a kind. inFreshSession gives each measurement a new
 * profile and slows it down only after start-up; opening and painted then take the times inside
 * the page, so the test runner's own delays stay out of them.
 */
import type { Page } from '@playwright/test'
import { Assessment, Status } from '../server/modules/laboratory/codes.ts'
import { sampleLifts, sampleRequests } from '../server/modules/laboratory/requests/samples.ts'
import { type Figure, type Measurement, median, milliseconds } from './lib/measure.ts'

const slowest = 50
const phoneSlowdown = 4

/** The protocol of this kind that is in work and whose lift has the most stops. */
function largest(assessment: number): string {
  // Lifts don't carry the kind themselves, so the ids of matching requests are collected first and
  // each lift is looked up by its zid.
  const requests = new Set(sampleRequests().flatMap(({ id, tp }) => (tp === assessment ? id : [])))
  const inWork = sampleLifts().filter(({ zid, pstat }) => pstat === Status.inWork && requests.has(zid))
  // Sorted by stops in descending order; with no such lift in the samples, reading the id throws.
  return `#/laboratory/protocols/${inWork.toSorted((one, other) => other.stops - one.stops)[0]!.id}`
}

const usable = '#UseListSI input'

async function slowDown(page: Page): Promise<void> {
  // The session stays attached, because the slowdown ends when it is detached.
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: phoneSlowdown })
}

/** Milliseconds from the change of the address to the first frame that has the element. */
const opening = (page: Page, address: string, selector: string) =>
  page.evaluate(
    ([hash, wanted]) =>
      new Promise<number>((resolve) => {
        const start = performance.now()
        location.hash = hash
        // Looks once per frame, so the result is exact to a frame, and the element is found only
        // after the client has put it into the document.
        const look = () =>
          document.querySelector(wanted) ? resolve(performance.now() - start) : requestAnimationFrame(look)
        requestAnimationFrame(look)
      }),
    [address, selector] as const,
  )

/** Milliseconds from the user's event to the end of the frame that shows it. */
async function painted(page: Page, type: 'keydown' | 'click', act: () => Promise<unknown>): Promise<number> {
  const watch = await page.evaluateHandle((name) => {
    const time = new Promise<number>((resolve) => {
      // The frame callback runs before the page is painted, and the timeout inside it runs after
      // that. The event's time stamp is on the same clock as performance.now(), so waiting in the
      // event queue is included.
      const afterFrame = ({ timeStamp }: Event) =>
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp)))
      // Capturing on the document sees the event before handlers further down can stop it. It
      // listens once, so each call of painted measures its own event.
      document.addEventListener(name, afterFrame, { once: true, capture: true })
    })
    // The promise is wrapped in an object, since evaluateHandle would wait for a bare one, and
    // act, which triggers the event, would never be reached.
    return { time }
  }, type)
  await act()
  return watch.evaluate(({ time }) => time)
}

/** Nine of ten entries must meet the target: the slowest ones show other load on the machine. */
function entries(name: string, times: number[]): Figure {
  // With 30 times the index is 30 × 0.9 − 1 = 26, the 27th fastest, so the three slowest are
  // ignored.
  const most = times.toSorted((one, other) => one - other)[Math.ceil(times.length * 0.9) - 1]!
  const value = `${Math.round(median(times))}, ${milliseconds(most)}`
  return {
    name: `Protocol, ${name}: median, 9 of 10`,
    value,
    target: `≤ ${slowest} ms`,
    holds: most <= slowest,
  }
}

async function typing(page: Page, tab: string, dt: string): Promise<Figure> {
  await page.getByRole('tab', { name: tab }).click()
  // Empties the field and puts the focus into it, which the key presses below depend on. Each
  // round types 225 and deletes it again, so all five start from an empty field.
  await page.locator(`.tab-pane.active input[dt=${dt}]`).first().fill('')
  const times: number[] = []
  for (let round = 0; round < 5; round++)
    for (const key of ['2', '2', '5', 'Backspace', 'Backspace', 'Backspace'])
      times.push(await painted(page, 'keydown', () => page.keyboard.press(key)))
  return entries(`a digit in ${tab}`, times)
}

async function marking(page: Page): Promise<Figure> {
  await page.getByRole('tab', { name: 'Таб.2' }).click()
  const times: number[] = []
  // Two different marks in turn, because clicking a mark that is already set would change nothing.
  // Fifteen rows give 30 times.
  for (let row = 0; row < 15; row++)
    for (const mark of [3, 1]) {
      const radio = page.locator(`#list-tab-2 input[type=radio][value="${mark}"]`).nth(row)
      // Scrolls to the row, which is not part of the click.
      await radio.hover()
      times.push(await painted(page, 'click', () => radio.click()))
    }
  return entries('a clicked mark', times)
}

export default (async ({ signedIn }) => {
  const inFreshSession = async <T>(measure: (page: Page) => Promise<T>) => {
    const page = await signedIn()
    // Loading after the sign-in must be over before the slowdown, or it would compete with what is
    // measured.
    await page.waitForLoadState('networkidle')
    await slowDown(page)
    const result = await measure(page)
    await page.context().close()
    return result
  }

  const periodic = largest(Assessment.periodic)
  // Marking and typing share one session, as the protocol's opening isn't part of their times.
  const entered = await inFreshSession(async (page) => {
    await opening(page, periodic, usable)
    const figures = [await marking(page)]
    for (const [tab, dt] of Object.entries({ 'Таб.4': 'ab', 'Таб.5': 'z', 'Таб.6': 'av', ТЗ: 'grp' }))
      figures.push(await typing(page, tab, dt))
    return figures
  })

  const times = { protocol: [] as number[], list: [] as number[] }
  // Protocol and list take turns, each in a new session, so that neither profits from a cache and
  // other load affects both.
  for (let round = 0; round < 5; round++) {
    times.protocol.push(await inFreshSession((page) => opening(page, periodic, usable)))
    times.list.push(await inFreshSession((page) => opening(page, '#/gallery/grid', '.ag-row .ag-cell')))
  }
  const [protocol, list] = [median(times.protocol), median(times.list)]

  const unused = await inFreshSession(async (page) => {
    const loaded: string[] = []
    // Listening starts when the session is idle, so only requests made by opening the protocol are
    // collected.
    page.on('request', (request) => loaded.push(request.url()))
    await opening(page, largest(Assessment.partial), usable)
    // The name must be followed by a hyphen or a dot: `/periodic-x.js` counts, `/periodicals.js`
    // doesn't.
    return loaded.filter((address) => /\/(techrec|per1|periodic)[-.]/.test(address)).length
  })

  return [
    ...entered,
    {
      name: 'Click to a usable protocol',
      value: `${(protocol / list).toFixed(2)} × first list`,
      target: `≤ 1 (${milliseconds(protocol)} : ${milliseconds(list)})`,
      holds: protocol <= list,
    },
    {
      name: 'Files of another kind that a protocol loads',
      value: String(unused),
      target: '0',
      holds: !unused,
    },
  ]
}) satisfies Measurement
