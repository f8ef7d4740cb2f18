import type { Browser, Page } from '@playwright/test'

export interface Figure {
  name: string
  value: string
  /** The limit, as text. */
  target?: string
  /** False when the limit was missed. */
  holds?: boolean
}

export interface Bench {
  browser: Browser
  /** The address of the stand-in that serves the built client. */
  url: string
  /** A signed-in page of the client in a browser profile of its own. */
  signedIn: () => Promise<Page>
  /** The same with another stand-in, whose lists have this many records: API path → number. */
  withSamples: (counts: Record<string, number>) => Promise<() => Promise<Page>>
}

/** One file of this folder measures one thing, and gives its figures. */
export type Measurement = (bench: Bench) => Promise<Figure[]>

export function median(values: number[]): number {
  const sorted = values.toSorted((one, other) => one - other)
  const middle = sorted.length >> 1
  return sorted.length % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2
}

/** The mean without the slowest and the fastest quarter. A median would jump by whole frames. */
export function trimmedMean(values: number[]): number {
  const quarter = values.length >> 2
  const middle = values.toSorted((one, other) => one - other).slice(quarter, values.length - quarter)
  return middle.reduce((sum, value) => sum + value, 0) / middle.length
}

export const milliseconds = (value: number) => `${Math.round(value)} ms`

/** Used megabytes after a garbage collection. */
export async function heap(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return usedSize / 2 ** 20
}
