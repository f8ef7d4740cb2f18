import { mock } from 'node:test'
import { expect, test } from '@playwright/test'
import { Visit } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import type { Act } from './document/act/act.ts'
import type { TestDocument } from './document/document.ts'
import { listed } from './document/entries.ts'
import { OpenProtocol } from './open-protocol.ts'

const rows = { A: [1, 2, 3], B: [4, 5, 6] }

/** The same numbers for the same seed. */
function chance(seed: number): () => number {
  let state = seed
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** A server that keeps one protocol, at the end of a line that may lose a request or its answer. */
function badLine(record: { pdata: object }, random: () => number) {
  const line = { isBad: true }
  globalThis.fetch = async (address, request) => {
    const sent = new URLSearchParams(String(request?.body))
    const [isLost, isUnanswered] = [0.1, 0.1].map((part) => line.isBad && random() < part)
    await wait(line.isBad ? random() * 1200 : 30)
    if (isLost) throw new Error('lost')
    const isRead = String(address).endsWith('/info')
    if (!isRead) record.pdata = JSON.parse(sent.get('pdata')!)
    const answer = JSON.stringify(isRead ? { res: record } : { ok: 1 })
    await wait(line.isBad ? random() * 1200 : 30)
    if (isUnanswered) throw new Error('no answer')
    return new Response(answer)
  }
  return line
}

/** Runs in virtual time. A question would need more of the page than there is, and so fail. */
async function simulated(
  run: (pass: (milliseconds: number, each?: (passed: number) => void) => Promise<void>) => Promise<void>,
) {
  const { setImmediate: turn, fetch } = globalThis
  // A request clears the marks of wrong fields.
  Object.assign(globalThis, { document: { querySelectorAll: () => [] } })
  mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() })
  try {
    await run(async (milliseconds, each) => {
      for (let passed = 0; passed < milliseconds; passed += 50) {
        each?.(passed)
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

test('two pages that fill different rows and add findings on a bad line lose nothing and ask nothing', () =>
  simulated(async (pass) => {
    for (const sip2 of [0, 2])
      for (let seed = 230; seed < 242; seed++) {
        const random = chance(seed)
        const tab2 = Object.fromEntries(Object.values(rows).flatMap((own) => own.map((row) => [row, 0])))
        const record = { id: 4, status: Status.inWork, sip2, pdata: { act: {} as Act, tab2 } }
        const line = badLine(record, random)
        const visit = new Visit()
        const wanted: Record<string, number> = { ...tab2 }
        const found: string[] = []
        const pages: OpenProtocol[] = []
        for (const own of Object.values(rows)) {
          const page = new OpenProtocol(structuredClone(record), visit)
          pages.push(page)
          const mark = () => {
            if (!line.isBad) return
            const row = own[Math.floor(random() * own.length)]!
            wanted[row] = Math.floor(random() * 2)
            page.change(({ tab2 }) => Object.assign(tab2!, { [row]: wanted[row] }))
            if (random() < 0.3) {
              const text = `finding ${found.push(`finding ${found.length + 1}`)}`
              page.change(({ act }) => {
                act!.crit = [...listed(act!.crit), { text, gost: '', rid: 0, val: 0 }]
              })
            }
            visit.after(600 + random() * 3400, mark)
          }
          mark()
        }
        await pass(70_000, (passed) => {
          line.isBad = passed < 30_000
          if (passed % 5000 || !line.isBad) return
          // A change of the header is no reason to take a crossing save for a meant one.
          const gp = 100 + passed
          Object.assign(record, { gp })
          for (const page of pages) page.take({ gp })
        })
        visit.end()
        const { act, tab2: marks } = record.pdata
        const texts = listed(act.crit).map(({ text }) => text)
        expect([marks, texts.toSorted()], `seed ${seed}, second tester ${sip2}`).toEqual([
          wanted,
          found.toSorted(),
        ])
      }
  }))

test('what another page puts back again and again is meant, in whatever order it is stored', () =>
  simulated(async (pass) => {
    const record = {
      id: 4,
      status: Status.inWork,
      sip2: 0,
      pdata: { act: {}, tab2: { 1: 0 } } as TestDocument,
    }
    badLine(record, () => 0.5).isBad = false
    const visit = new Visit()
    const page = new OpenProtocol(structuredClone(record), visit)
    page.change(({ tab2 }) => Object.assign(tab2!, { 1: 1 }))
    let returns = 0
    await pass(90_000, () => {
      if (!record.pdata.tab2?.[1]) return
      record.pdata = { tab2: { 1: 0 }, act: {} }
      returns++
    })
    visit.end()
    expect([page.document.tab2, returns]).toEqual([{ 1: 0 }, 4])
  }))

test('a second tester marks a row that has come with new data of the lift, and nobody is asked', () =>
  simulated(async (pass) => {
    const pdata: TestDocument = { requirements: { 7: 1 }, pribors: { 1: false } }
    const record = { id: 4, status: Status.inWork, sip2: 2, pdata }
    badLine(record, () => 0.5).isBad = false
    const visit = new Visit()
    const page = new OpenProtocol(structuredClone(record), visit)
    page.take({ maindrive: 1 })
    page.follow((document) => Object.assign(document, { requirements: { 8: 0 } }))
    await pass(5000)
    record.pdata = { ...record.pdata, requirements: { 8: 1 } }
    page.change(({ pribors }) => Object.assign(pribors!, { 1: true }))
    await pass(5000)
    visit.end()
    expect(record.pdata).toEqual({ requirements: { 8: 1 }, pribors: { 1: true } })
  }))
