/*
 * Opens an address, waits until the page is quiet, and records as text whatever is wrong with each
 * view. `visit` looks at the page as it opens, then goes through its tabs and the tables behind an
 * arrow, with `#look` after each step. `#look` settles the page, clears its messages, and only
 * then examines the layout, links and accessibility. Faults add up in `faults` over all visits,
 * and the caller decides what to do with them. `barriersOf` can also be used alone.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { Locator, Page, Request } from '@playwright/test'
import type Axe from 'axe-core'
import { routeTable } from '#lib/page/route-table.ts'
import { expect } from '../korvim.ts'
import { button, open, question } from '../locators.ts'

/**
 * Undefined until `barriersOf` has put the library into the document.
 */
declare global {
  interface Window {
    axe: typeof Axe
  }
}

const axeSource = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** The folder for a picture of every view; without it none are taken. */
const { KORVIM_PICTURES } = process.env

/** An address such as `#/system/users/undefined` matches a route too. */
const lostValue = /[/=](undefined|null|NaN)\b/

export const routesOf = (page: Page) => page.evaluate(() => window.GRoute!.map(({ url }) => url))

/** Opens pages with all their tabs, and collects what is wrong with them. */
export class Walk {
  readonly faults: string[] = []
  readonly #page: Page
  readonly #name: string
  readonly #mayBeRefused: boolean
  /**
   * Requests that have neither finished nor failed; `#settle` doesn't call the page quiet while
   * any are left.
   */
  readonly #underWay = new Set<Request>()

  constructor(page: Page, name: string, mayBeRefused: boolean) {
    this.#page = page
    this.#name = name
    this.#mayBeRefused = mayBeRefused
    page.on('request', (request) => this.#underWay.add(request))
    page.on('requestfinished', (request) => this.#underWay.delete(request))
    page.on('requestfailed', (request) => this.#underWay.delete(request))
  }

  async visit(address: string): Promise<void> {
    // `dispatchEvent` returns false as long as a handler cancels the event, as pages do with
    // unsaved changes. Leaving waits until none objects, so the move to the next address isn't
    // held up by a question.
    await this.#page.waitForFunction(() =>
      window.dispatchEvent(new Event('beforeunload', { cancelable: true })),
    )
    await open(this.#page, address)
    await this.#look(address)
    await this.#openTabs(address, this.#page.locator('.page-content'), new Set())
    await this.#leafThroughTables(address)
  }

  /** Instead of tabs, a protocol with many tables has arrows, and so has any protocol on a phone. */
  async #leafThroughTables(address: string): Promise<void> {
    const next = button(this.#page, 'Следующая таблица')
    if (!(await next.isVisible())) return
    const tables = await this.#page.locator('.prttabs [role=tab]').count()
    // The first table has been looked at already, so 5 tables take 4 clicks, numbered 1 to 4.
    for (let number = 1; number < tables; number++) {
      await next.click()
      await this.#look(`${address} table ${number}`)
    }
  }

  /** A tab may contain further tabs, which are opened before the next one. */
  async #openTabs(address: string, within: Locator, seen: Set<string>): Promise<void> {
    const unopened = within.locator('[role=tab][data-id][aria-selected=false]:not([aria-disabled]):visible')
    const ids = await unopened.evaluateAll((tabs) => tabs.map((tab) => tab.dataset.id!))
    // Later tabs go first: tabs within the pane shown at the start, where they follow the outer
    // ones in the document, are clicked before an outer tab hides them.
    const fresh = ids.filter((id) => !seen.has(id)).reverse()
    // All are marked before the first is opened, so that a nested call doesn't take them up again.
    for (const id of fresh) seen.add(id)
    for (const id of fresh) {
      await within.locator(`[role=tab][data-id="${id}"]`).click()
      await this.#look(`${address} ${id}`)
      await this.#openTabs(address, within.locator(`[id="${id}"]`), seen)
    }
  }

  async #look(view: string): Promise<void> {
    await this.#settle()
    // The order matters: `#messages` closes the dialogs that would otherwise cover the page in the
    // picture and in the later checks.
    const found = [...(await this.#messages()), ...(await this.#inPage()), ...(await this.#deadLinks())]
    if (KORVIM_PICTURES)
      await this.#page.screenshot({
        path: join(KORVIM_PICTURES, this.#name, `${view.slice(1).replace(/\W+/g, '_')}.png`),
      })
    found.push(...(await barriersOf(this.#page)))
    this.faults.push(...found.map((fault) => `${view}: ${fault}`))
  }

  /** Waits until nothing has been loading for a few frames, because a reply often starts the next request. */
  async #settle(): Promise<void> {
    const isLoading = () =>
      this.#page.evaluate(async () => {
        await new Promise(requestAnimationFrame)
        await new Promise((done) => requestIdleCallback(done, { timeout: 200 }))
        // Only visible signs count, as a hidden pane may keep its own for as long as it stays
        // closed.
        const signs = document.querySelectorAll('[aria-busy=true], [data-rows=asked], [data-rows=loading]')
        return [...signs].some((sign) => sign.checkVisibility())
      })
    const deadline = Date.now() + 20_000
    // Four calm rounds in a row are needed: after 1, 2, 3 a single busy round sets `calm` back to
    // 0. After 20 seconds it throws, which ends the test rather than adding a fault.
    for (let calm = 0; calm < 4; calm = (await isLoading()) || this.#underWay.size ? 0 : calm + 1)
      if (Date.now() > deadline) throw new Error(`${this.#page.url()} doesn't finish loading`)
  }

  async #messages(): Promise<string[]> {
    const texts: string[] = []
    while (await question(this.#page).count()) {
      // The handle stays with this one question. A locator would find the next question once this
      // one is closed, and the wait below would never see it disappear.
      const shown = await question(this.#page).elementHandle()
      texts.push((await shown!.innerText()).replace(/\s+/g, ' '))
      await this.#page.keyboard.press('Escape')
      await expect.poll(() => shown!.isVisible()).toBe(false)
    }
    // A refusal is dropped only for a walker who may be refused; any other message is a fault.
    return texts.filter((text) => !(this.#mayBeRefused && /доступ/i.test(text))).map((text) => `says ${text}`)
  }

  #inPage(): Promise<string[]> {
    return this.#page.evaluate((mayBeEmpty) => {
      const visible = (selector: string) =>
        [...document.querySelectorAll(selector)].filter((one) => one.checkVisibility())
      const { scrollWidth, clientWidth } = document.documentElement
      // The address `#/404` itself is meant to show this text.
      const isMissing = location.hash !== '#/404' && document.body.textContent.includes('Ошибка 404')
      // A list counts as empty when its grid is there without a single cell.
      const empty = mayBeEmpty ? [] : visible('[data-rows]:has(.ag-root):not(:has(.ag-cell))')
      return [
        ...(scrollWidth > clientWidth ? [`scrolls sideways by ${scrollWidth - clientWidth} px`] : []),
        ...(isMissing ? ['is not found'] : []),
        ...empty.map(({ id }) => `the list ${id} is empty`),
      ]
    }, this.#mayBeRefused)
  }

  /** Menu entries, tiles, badges, crumbs and every other link into the client. */
  async #deadLinks(): Promise<string[]> {
    const find = routeTable((await routesOf(this.#page)).map((path) => [path, true]))
    const links = this.#page.locator('a[href^="#/"], a[href^="/#/"]')
    const addresses = await links.evaluateAll((all: HTMLAnchorElement[]) => all.map(({ hash }) => hash))
    // The query is cut off before the lookup, so `#/a/1?x=2` is sought as `/a/1`. An address with
    // a lost value is reported even if a route matches it.
    return [...new Set(addresses)]
      .filter((address) => lostValue.test(address) || !find(address.slice(1).split('?')[0]!))
      .map((address) => `links to ${address}`)
  }
}

/** The serious problems that axe-core finds, on the page or within a selector. */
export async function barriersOf(page: Page, within = 'html'): Promise<string[]> {
  // The library is lost with each reload, hence the check. The closing `0` becomes the result of
  // the script, so nothing of the library is sent back.
  if (await page.evaluate(() => !window.axe)) await page.evaluate(`${axeSource};0`)
  return page.evaluate(async (include) => {
    // The first rows of a list are enough.
    const exclude = [...document.querySelectorAll('.ag-row[row-index]')].filter(
      (row) => Number(row.getAttribute('row-index')) > 3,
    )
    const { violations } = await window.axe.run({ include, exclude }, { resultTypes: ['violations'] })
    // Each rule gives one line with the number of its places, but only the first place is quoted,
    // cut to 200 characters.
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(
        ({ id, nodes }) =>
          `${id} (${nodes.length}): ${nodes[0]!.html.slice(0, 200)} ${nodes[0]!.any[0]?.message ?? ''}`,
      )
  }, within)
}
