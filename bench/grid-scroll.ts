import { type Measurement, milliseconds } from './lib/measure.ts'

const longest = 50
const seconds = 12

/** Frames while a million records scroll by: slowly, by pages, and with jumps across the whole list. */
export default (async ({ signedIn }) => {
  const page = await signedIn()
  await page.evaluate(() => {
    location.hash = '#/gallery/grid-long'
  })
  await page.locator('.ag-cell[col-id=city]').first().waitFor()
  await page.waitForTimeout(1500)
  const frames = await page.evaluate((time) => {
    const viewport = document.querySelector('.ag-grid-viewport')!
    const steps = [60, 400, 2500, 20_000, 1_000_000]
    return new Promise<number[]>((resolve) => {
      const lengths: number[] = []
      const start = performance.now()
      let last = start
      const next = (now: number) => {
        lengths.push(now - last)
        last = now
        const part = (now - start) / (time * 1000)
        if (part >= 1) return resolve(lengths.slice(1))
        viewport.scrollTop += steps[Math.floor(part * steps.length)]!
        if (viewport.scrollTop + viewport.clientHeight >= viewport.scrollHeight - 1) viewport.scrollTop = 0
        requestAnimationFrame(next)
      }
      requestAnimationFrame(next)
    })
  }, seconds)
  await page.context().close()
  const worst = Math.max(...frames)
  const late = frames.filter((length) => length > longest).length
  return [
    {
      name: 'Longest frame while scrolling a million records',
      value: milliseconds(worst),
      target: `≤ ${longest} ms (${late} of ${frames.length} over)`,
      holds: worst <= longest,
    },
  ]
}) satisfies Measurement
