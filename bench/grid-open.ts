import type { Page } from '@playwright/test'
import { type Bench, type Figure, type Measurement, milliseconds, trimmedMean } from './lib/measure.ts'

const farthest = { first: 1.2, later: 1.15 }

/** A list of the client, and the bare grid component with the same columns and data. */
interface Pair {
  name: string
  ours: string
  bare: string
  /** A column that is filled in every row. */
  column: string
}

const lifts: Pair = {
  name: 'Click to first rows',
  ours: '#/gallery/grid',
  bare: '#/gallery/grid-bare',
  column: 'city',
}

const journal: Pair = {
  name: 'Journal of protocols to first rows',
  ours: '#/laboratory/protocols',
  bare: '#/gallery/journal-bare',
  column: 'idnum',
}

/** Milliseconds from the change of the address to the first frame with rows in it. */
const opening = (page: Page, address: string, column: string) =>
  page.evaluate(
    ({ address, column }) =>
      new Promise<number>((resolve) => {
        // Skips the journal's first filter, so that it lists all protocols as the bare grid does.
        sessionStorage.setItem('ProtocolsListCLX', 'true')
        const start = performance.now()
        location.hash = address
        const look = () => {
          const cell = document.querySelector(`.page-content .ag-row .ag-cell[col-id=${column}]`)
          if (cell?.textContent) resolve(performance.now() - start)
          else requestAnimationFrame(look)
        }
        requestAnimationFrame(look)
      }),
    { address, column },
  )

async function leave(page: Page): Promise<void> {
  await page.evaluate(() => {
    location.hash = '#/404'
  })
  await page.getByText('Ошибка 404').waitFor()
}

/** Measures the two pages in turn, so that other load on the machine affects both. */
async function inTurn(pair: Pair, rounds: number, measure: (address: string) => Promise<number>) {
  const times = { ours: [] as number[], bare: [] as number[] }
  for (let round = 0; round < rounds; round++)
    for (const side of ['ours', 'bare'] as const) times[side].push(await measure(pair[side]))
  return { ours: trimmedMean(times.ours), bare: trimmedMean(times.bare) }
}

async function compare(pair: Pair, signedIn: Bench['signedIn']): Promise<Figure[]> {
  const page = await signedIn()
  async function again(address: string) {
    const time = await opening(page, address, pair.column)
    await leave(page)
    return time
  }
  await inTurn(pair, 2, again)
  const later = await inTurn(pair, 15, again)
  const first = await inTurn(pair, 5, async (address) => {
    const fresh = await signedIn()
    const time = await opening(fresh, address, pair.column)
    await fresh.context().close()
    return time
  })
  await page.context().close()

  const figure = (name: string, { ours, bare }: typeof first, target: number): Figure => ({
    name: `${pair.name}, ${name}`,
    value: `${(ours / bare).toFixed(2)} × bare grid`,
    target: `≤ ${target} (${milliseconds(ours)} : ${milliseconds(bare)})`,
    holds: ours / bare <= target,
  })
  return [
    figure('first list of a session', first, farthest.first),
    figure('a later list', later, farthest.later),
  ]
}

export default (async ({ signedIn, withSamples }) => {
  // Not every lift has a protocol.
  const longJournal = await withSamples({
    'laboratory/requests/protocols': 100_000,
    'laboratory/requests/data': 150_000,
  })
  return [...(await compare(lifts, signedIn)), ...(await compare(journal, longJournal))]
}) satisfies Measurement
