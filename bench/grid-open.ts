import type { Page } from '@playwright/test'
import { type Measurement, median, milliseconds } from './lib/measure.ts'

const farthest = 1.3

/** Milliseconds from the change of the address to the first frame with rows in it. */
const opening = (page: Page, name: string) =>
  page.evaluate(
    (address) =>
      new Promise<number>((resolve) => {
        const start = performance.now()
        location.hash = address
        const look = () => {
          const cell = document.querySelector('.page-content .ag-row .ag-cell[col-id=city]')
          if (cell?.textContent) resolve(performance.now() - start)
          else requestAnimationFrame(look)
        }
        requestAnimationFrame(look)
      }),
    `#/gallery/${name}`,
  )

async function leave(page: Page): Promise<void> {
  await page.evaluate(() => {
    location.hash = '#/404'
  })
  await page.getByText('Ошибка 404').waitFor()
}

/** The two pages in turn, so that whatever else the machine does falls on both. */
async function inTurn(rounds: number, measure: (name: string) => Promise<number>) {
  const times = { grid: [] as number[], 'grid-bare': [] as number[] }
  for (let round = 0; round < rounds; round++)
    for (const name of ['grid', 'grid-bare'] as const) times[name].push(await measure(name))
  return { ours: median(times.grid), bare: median(times['grid-bare']) }
}

export default (async ({ signedIn }) => {
  const page = await signedIn()
  for (const name of ['grid', 'grid-bare', 'grid', 'grid-bare']) {
    await opening(page, name)
    await leave(page)
  }
  const later = await inTurn(15, async (name) => {
    const time = await opening(page, name)
    await leave(page)
    return time
  })
  const first = await inTurn(5, async (name) => {
    const fresh = await signedIn()
    const time = await opening(fresh, name)
    await fresh.context().close()
    return time
  })
  await page.context().close()

  return Object.entries({ 'first list of a session': first, 'a later list': later }).map(
    ([name, { ours, bare }]) => ({
      name: `Click to first rows, ${name}`,
      value: `${(ours / bare).toFixed(2)} × bare grid`,
      target: `≤ ${farthest} (${milliseconds(ours)} : ${milliseconds(bare)})`,
      holds: ours / bare <= farthest,
    }),
  )
}) satisfies Measurement
