import type { Page } from '@playwright/test'
import { heap, type Measurement } from './lib/measure.ts'

const visits = 100
const warmUp = 60
/** The engine goes on compiling what runs often, and the browser notes each request; a list that stayed would add megabytes a visit. */
const growth = 1.1
const lists = ['grid', 'grid-long']

async function visit(page: Page, name: string): Promise<void> {
  await page.evaluate((address) => {
    location.hash = address
  }, `#/gallery/${name}`)
  await page.locator(`.page-content .ag-cell[col-id=city]`).first().waitFor()
}

/** Memory before and after a hundred visits to two lists in turn. */
export default (async ({ signedIn }) => {
  const page = await signedIn()
  const measured: number[] = []
  for (let number = 1; number <= warmUp + visits; number++) {
    await visit(page, lists[number % 2]!)
    if (number === warmUp || number === warmUp + visits) measured.push(await heap(page))
  }
  await page.context().close()
  const [before = 0, after = 0] = measured
  return [
    {
      name: `Memory after ${visits} visits to two lists in turn`,
      value: `${after.toFixed(1)} MB`,
      target: `≤ ${growth} × ${before.toFixed(1)} MB`,
      holds: after <= before * growth,
    },
  ]
}) satisfies Measurement
