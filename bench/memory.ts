import type { Page } from '@playwright/test'
import { heap, type Measurement } from './lib/measure.ts'

const visits = 100
const warmUp = 150
/** Compiled code and the browser's notes of requests let the heap grow a little; a page that leaks adds megabytes. */
const growth = 1.1

const cell = (column: string) => `.page-content .ag-cell[col-id=${column}]`

/** The pages of a working day, each with what shows that it has loaded. */
const round: [address: string, loaded: string][] = [
  ['/laboratory/protocols', cell('idnum')],
  ['/laboratory/protocols/4', '#UseListSI input'],
  ['/system/customers', cell('cname')],
  ['/system/customers/info/1', '.page-content .facts'],
  ['/maintenance/dispatcher', cell('num')],
  ['/laboratory/list/id/1', cell('idnum')],
  ['/dashboard', '.counter-tile'],
  ['/laboratory/protocols/14', '#UseListSI input'],
  ['/maintenance/dispatcher?id=15', '.request-number'],
  ['/gallery/grid-long', cell('city')],
]

async function visit(page: Page, [address, loaded]: (typeof round)[number]): Promise<void> {
  await page.evaluate((hash) => {
    location.hash = hash
  }, address)
  await page.locator(loaded).first().waitFor()
  // A protocol that is opened for the first time saves its new tables.
  await page.waitForFunction(() => !window.GConf?.ConfBack)
}

/** Memory before and after a hundred visits. */
export default (async ({ signedIn }) => {
  const page = await signedIn()
  const measured: number[] = []
  for (let number = 1; number <= warmUp + visits; number++) {
    await visit(page, round[number % round.length]!)
    if (number === warmUp || number === warmUp + visits) measured.push(await heap(page))
  }
  await page.context().close()
  const [before = 0, after = 0] = measured
  return [
    {
      name: `Memory after ${visits} visits to lists, protocols, cards and the desk`,
      value: `${after.toFixed(1)} MB`,
      target: `≤ ${growth} × ${before.toFixed(1)} MB`,
      holds: after <= before * growth,
    },
  ]
}) satisfies Measurement
