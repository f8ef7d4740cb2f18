/*
 * Records the length of every frame in the page while the test process turns the wheel at three
 * speeds and then makes the list jump. The recorder must be running before the first turn, and it
 * leaves its array on window, where a later call fetches it. One frame over the limit is enough to
 * miss the target; the number of late frames is only reported.
 */
import { type Measurement, milliseconds } from './lib/measure.ts'

const longest = 50
const secondsEach = 3
/** Pixels that the wheel turns with each event: slowly, quickly and wildly. */
const turns = [60, 400, 2500]
const jumps = 40

/** Frames while a million records scroll by under the wheel, and while the list jumps from one end to the other. */
export default (async ({ signedIn }) => {
  const page = await signedIn()
  await page.evaluate(() => {
    location.hash = '#/gallery/grid-long'
  })
  const cell = page.locator('.ag-cell[col-id=city]').first()
  await cell.waitFor()
  await cell.hover()
  // Lets the frames of the opening pass before recording starts.
  await page.waitForTimeout(1500)
  await page.evaluate(() => {
    const frames: number[] = []
    let last = performance.now()
    const next = (now: number) => {
      frames.push(now - last)
      last = now
      requestAnimationFrame(next)
    }
    requestAnimationFrame(next)
    Object.assign(window, { frames })
  })
  for (const turn of turns) {
    const end = performance.now() + secondsEach * 1000
    while (performance.now() < end) await page.mouse.wheel(0, turn)
  }
  for (let jump = 0; jump < jumps; jump++) {
    // Steps of 0.37 modulo 1 give 0, 0.37, 0.74, 0.11 and so on, so each jump lands far from the
    // one before.
    const part = (jump * 0.37) % 1
    await page.locator('.ag-grid-viewport').evaluate((viewport, to) => {
      viewport.scrollTop = to * viewport.scrollHeight
    }, part)
    await page.waitForTimeout(50)
  }
  // The first entry counts from the start of the recorder and not from a frame, so the first two
  // are dropped.
  const frames = await page.evaluate(() => (window as unknown as { frames: number[] }).frames.slice(2))
  await page.context().close()
  const worst = Math.max(...frames)
  const late = frames.filter((length) => length > longest).length
  return [
    {
      name: 'Longest frame while scrolling a million records',
      value: milliseconds(worst),
      target: `≤ ${longest} ms (${late} of ${frames.length} over)`,
      holds: Math.round(worst) <= longest,
    },
  ]
}) satisfies Measurement
