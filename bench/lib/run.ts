import { readdirSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { startStandin } from '../../server/standin.ts'
import type { Bench, Figure, Measurement } from './measure.ts'

/** Pages of `tests/gallery` that the measurements visit. */
const pages = ['grid', 'grid-bare', 'grid-long', 'journal-bare']

const folder = new URL('../', import.meta.url)
const only = process.argv.slice(2)
const files = readdirSync(folder).filter((file) => file.endsWith('.ts'))
/**
 * Arguments are beginnings of file names: `grid` selects grid-memory, grid-open and grid-scroll.
 * Without arguments all files run.
 */
const wanted = files.filter((file) => !only.length || only.some((name) => file.startsWith(name)))

const standin = await startStandin({ samples: { 'samples/lifts': 100_000 } })
const browser = await chromium.launch({ executablePath: process.env.KORVIM_CHROMIUM })

const standins = [standin]

async function signedIn(url: string) {
  const context = await browser.newContext({ viewport: { width: 1280, height: 900 }, locale: 'ru-RU' })
  const page = await context.newPage()
  // The TypeScript runner calls `__name` in each function, also in those that run in the page.
  await page.addInitScript('globalThis.__name = (made) => made')
  // Registers the gallery pages before the client's own scripts run. The function runs in the page
  // and can't see the constants of this module, so the names are passed in.
  await page.addInitScript((names) => {
    window.GMods ??= [] as unknown as NonNullable<typeof window.GMods>
    for (const name of names) {
      const file = '/gallery.js'
      window.GMods.push({ [`/gallery/${name}`]: { load: async () => (await import(file)).load(name) } })
    }
  }, pages)
  await page.goto(url)
  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  // Signing in is over when the body has lost its account class; a page returned earlier could
  // still show the form.
  await page.locator('body:not(.account)').waitFor()
  return page
}

const bench: Bench = {
  browser,
  url: standin.url,
  signedIn: () => signedIn(standin.url),
  async withSamples(samples) {
    const own = await startStandin({ samples })
    standins.push(own)
    return () => signedIn(own.url)
  },
}

const figures: Figure[] = []
for (const file of wanted) {
  const measure: Measurement = (await import(new URL(file, folder).href)).default
  // Awaited one by one, so that measurements don't slow each other down.
  figures.push(...(await measure(bench)))
}
await browser.close()
for (const started of standins) await started.close()

const widest = Math.max(...figures.map(({ name }) => name.length))
for (const { name, value, target = '', holds = true } of figures)
  console.log(`${name.padEnd(widest)}  ${value.padStart(18)}  ${target.padEnd(20)} ${holds ? '' : 'MISSED'}`)
// A figure without a limit counts as held, so only a missed one gives exit code 1.
process.exitCode = figures.every(({ holds = true }) => holds) ? 0 : 1
