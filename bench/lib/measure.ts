import type { Browser, Page } from '@playwright/test'

export interface Figure {
  name: string
  value: string
  /** What it must stay within. */
  target?: string
  /** False when it does not. */
  holds?: boolean
}

export interface Bench {
  browser: Browser
  /** The stand-in that serves the built client, with its long sample lists. */
  url: string
  /** A signed-in page of the client in a browser profile of its own. */
  signedIn: () => Promise<Page>
  /** The same on a stand-in of its own, whose lists at these paths are so long. */
  withSamples: (counts: Record<string, number>) => Promise<() => Promise<Page>>
}

/** One file of this folder measures one thing, and gives its figures. */
export type Measurement = (bench: Bench) => Promise<Figure[]>

export function median(values: number[]): number {
  const sorted = values.toSorted((one, other) => one - other)
  const middle = sorted.length >> 1
  return sorted.length % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2
}

/** The mean without the slowest and the quickest quarter. A median would jump by whole frames. */
export function usual(values: number[]): number {
  const quarter = values.length >> 2
  const middle = values.toSorted((one, other) => one - other).slice(quarter, values.length - quarter)
  return middle.reduce((sum, value) => sum + value, 0) / middle.length
}

export const milliseconds = (value: number) => `${Math.round(value)} ms`

/** Megabytes in use after a collection. */
export async function heap(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return usedSize / 2 ** 20
}
