/*
 * Checks what one or two open pages of the same protocol leave on the server. Each test makes a
 * record, has `serve` put a server that keeps it in place of `fetch`, opens `OpenProtocol` pages
 * on copies of it and edits them through `change`. `simulated` owns the clock, so timers run only
 * while the test calls `pass`. The assertions read `record.pdata`, which each save replaces, and
 * so judge what was stored, not what a page holds.
 */
import { mock } from 'node:test'
import { expect, test } from '@playwright/test'
import { Visit } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import type { TestDocument } from './document/document.ts'
import { listed } from './document/entries.ts'
import { OpenProtocol } from './open-protocol.ts'

/** The same numbers for the same seed. */
function chance(seed: number): () => number {
  // Seed 230 gives 230 * 48271 = 11102330 and so about 0.0052 as its first number. A seed of 0
  // would give 0 for ever. The products stay far below 2^53, so they are exact.
  let state = seed
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** A server that keeps one protocol; on a bad line a request or its reply may get lost. */
function serve(record: { pdata: object }, random: () => number) {
  // Returned to the test, which may switch it at any time: the server looks at `isBad` again at
  // each step of a request.
  const line = { isBad: true }
  globalThis.fetch = async (address, request) => {
    const sent = new URLSearchParams(String(request?.body))
    const [isLost, isUnanswered] = [0.1, 0.1].map((part) => line.isBad && random() < part)
    await wait(line.isBad ? random() * 1200 : 30)
    // A lost request leaves the record as it was. The failure after the second wait comes when the
    // record is already written, so the page sees an error for a save that took effect.
    if (isLost) throw new Error('lost')
    const isRead = String(address).endsWith('/info')
    // The whole document is replaced and nothing is merged here, so a page that sent only its own
    // view would wipe out the other's work.
    if (!isRead) record.pdata = JSON.parse(sent.get('pdata')!)
    // The reply is fixed before the second wait, so it may be out of date by the time it arrives.
    const answer = JSON.stringify(isRead ? { res: record } : { ok: 1 })
    await wait(line.isBad ? random() * 1200 : 30)
    if (isUnanswered) throw new Error('no answer')
    return new Response(answer)
  }
  return line
}

/** Runs in virtual time. A question would need more of the page than there is, and so fail. */
async function simulated(run: (pass: (milliseconds: number) => Promise<void>) => Promise<void>) {
  // Taken before the clock is replaced. `setImmediate` stays real and lets `pass` give way to
  // pending promises; `fetch` is kept to be put back at the end.
  const { setImmediate: turn, fetch } = globalThis
  // A request clears the marks of wrong fields.
  Object.assign(globalThis, { document: { querySelectorAll: () => [] } })
  mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() })
  try {
    await run(async (milliseconds) => {
      // Small steps let promise callbacks run and set new timers between ticks: `pass(3000)` makes
      // 60 of them. One large tick would reach only the timers known beforehand.
      for (let passed = 0; passed < milliseconds; passed += 50) {
        mock.timers.tick(50)
        await new Promise((resolve) => turn(resolve))
      }
    })
  } finally {
    mock.timers.reset()
    globalThis.fetch = fetch
    Reflect.deleteProperty(globalThis, 'document')
  }
}

test('two pages that fill different rows, and different cells of the same rows, lose nothing and ask nothing', () =>
  simulated(async (pass) => {
    for (let seed = 230; seed < 250; seed++) {
      const random = chance(seed)
      const wanted = Object.fromEntries([1, 2, 3, 4].map((row) => [row, { ab: 0, bc: 0 }]))
      const record = {
        id: 4,
        status: Status.inWork,
        pdata: { act: {}, caeit: structuredClone(wanted) } as unknown as TestDocument,
      }
      const line = serve(record, random)
      const visit = new Visit()
      const found: string[] = []
      for (const cell of ['ab', 'bc'] as const) {
        const page = new OpenProtocol(structuredClone(record), visit)
        // Rows 2 and 3 are filled by both pages, 1 and 4 by one each, but no cell is typed in by
        // both.
        const rows = cell === 'ab' ? [1, 2, 3] : [2, 3, 4]
        const type = () => {
          if (!line.isBad) return
          const row = rows[Math.floor(random() * rows.length)]!
          wanted[row]![cell] = Math.floor(random() * 100)
          page.change(({ caeit }) => Object.assign(caeit![row]!, { [cell]: wanted[row]![cell] }))
          if (random() < 0.3) {
            // `push` returns the new length, so the text equals the one just stored: after two
            // findings both are "finding 3".
            const text = `finding ${found.push(`finding ${found.length + 1}`)}`
            page.change(({ act }) => {
              act!.crit = [...listed(act!.crit), { text, gost: '', rid: 0, val: 0 }]
            })
          }
          // The next change comes 0.6 to 4 seconds later. The chain ends when `type` finds the
          // line good and returns before this call.
          visit.after(600 + random() * 3400, type)
        }
        type()
      }
      await pass(30_000)
      // From here nobody types, and the pages have 40 seconds on a good line to deliver what is
      // still unsaved.
      line.isBad = false
      await pass(40_000)
      visit.end()
      const { act, caeit } = record.pdata
      const texts = listed(act?.crit).map(({ text }) => text)
      // The findings are compared sorted, because their order depends on whose save came first.
      expect([caeit, texts.toSorted()], `seed ${seed}`).toEqual([wanted, found.toSorted()])
    }
  }))

test('a reading that the second tester empties stays empty, although the first one goes on typing', () =>
  simulated(async (pass) => {
    const empty = { ab: 0, bc: 0, ca: 0 }
    const record = {
      id: 4,
      status: Status.inWork,
      pdata: { act: {}, caeit: { 1: empty } } as unknown as TestDocument,
    }
    // With a good line no random number is drawn, and a request takes two waits of 30 ms.
    serve(record, () => 0.5).isBad = false
    const visit = new Visit()
    const [first, second] = [0, 1].map(() => new OpenProtocol(structuredClone(record), visit))
    for (const [page, typed] of [
      [first, { ab: 20 }],
      [second, { bc: 30 }],
      [second, { ab: 0 }],
      [first, { ca: 40 }],
    ] as const) {
      // The 3 seconds between changes let the pages exchange data, so the 0 is typed after the 20
      // and has to win over it.
      page!.change(({ caeit }) => Object.assign(caeit![1]!, typed))
      await pass(3000)
    }
    await pass(30_000)
    visit.end()
    expect(record.pdata.caeit).toEqual({ 1: { ab: 0, bc: 30, ca: 40 } })
  }))

test('a finished protocol keeps the corrections of both pages that save it', () =>
  simulated(async (pass) => {
    const record = {
      id: 4,
      status: Status.onApproval,
      pdata: { act: {}, caeit: { 1: { ab: 10, bc: 20 } } } as unknown as TestDocument,
    }
    serve(record, () => 0.5).isBad = false
    const visit = new Visit()
    const pages = [0, 1].map(() => new OpenProtocol(structuredClone(record), visit))
    for (const [place, corrected] of [{ ab: 11 }, { bc: 21 }].entries()) {
      pages[place]!.change(({ caeit }) => Object.assign(caeit![1]!, corrected))
      const save = pages[place]!.saving.savedata()
      // The save needs virtual time to finish. Awaiting it before `pass` would hang, as nothing
      // else moves the clock.
      await pass(1000)
      await save
    }
    visit.end()
    expect(record.pdata.caeit).toEqual({ 1: { ab: 11, bc: 21 } })
  }))

test('what another page puts back soon after a change is sent again; later it is meant', () =>
  simulated(async (pass) => {
    const record = {
      id: 4,
      status: Status.inWork,
      pdata: { act: {}, tab2: { 1: 0 } } as TestDocument,
    }
    serve(record, () => 0.5).isBad = false
    const visit = new Visit()
    const page = new OpenProtocol(structuredClone(record), visit)
    page.change(({ tab2 }) => Object.assign(tab2!, { 1: 1 }))
    for (const [wait, kept] of [
      [3000, 1],
      [30_000, 0],
    ] as const) {
      await pass(wait)
      // Stands for a save by another page, 3 seconds after the change in the first round and 40
      // seconds after it in the second. The edit of `act` that follows gives the page something to
      // save, which shows what it now sends for `tab2`.
      record.pdata = { act: {}, tab2: { 1: 0 } }
      await pass(5000)
      page.change(({ act }) => Object.assign(act!, { deftime: String(kept) }))
      await pass(2000)
      expect(record.pdata.tab2).toEqual({ 1: kept })
    }
    visit.end()
  }))
