/*
 * Turns the kind name stored in a protocol into a running kind that the page can work with. The
 * kind's module is imported and called with the open protocol, then the code of its tables is
 * fetched in parallel and started. The result wraps these tables in one object, which passes
 * checks, copies and record changes on to them and builds tabs and names from their entries. A
 * failed import shows a message and yields undefined instead of a rejection.
 */
import { tell } from '#lib/dialog/question.ts'
import { emptyState } from '#lib/page/states.ts'
import { copyButton } from '../copy/button.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { type MainTab, mainTabName, type RunningKind } from '../running-kind.ts'
import type { Problem, Table } from '../tables/table.ts'
import { actTab, type Kind, type KindDefinition, type KindTable, olderKeysOf } from './kind.ts'

const kinds: Record<string, () => Promise<{ default: Kind }>> = {
  per1: () => import('./per1.ts'),
  chast1: () => import('./chast1.ts'),
  full1: () => import('./full1.ts'),
  obsled1: () => import('./obsled1.ts'),
}

/** A table whose code did not arrive is missing here; the others work without it. */
type Started = KindTable & { running?: Table }

const notLoaded = (name: string) => `Не удалось загрузить модуль ${name}`

/** Loads the protocol's kind and starts its tables. Returns undefined for a kind that can't be loaded. */
export async function loadmodule(protocol: OpenProtocol): Promise<RunningKind | undefined> {
  const name = protocol.record.mname ?? ''
  // The own-property check keeps inherited names such as "toString" from being called as loaders.
  // An unknown or empty name becomes a rejection, so it ends in the same message as a failed
  // import.
  const code = Object.hasOwn(kinds, name) ? kinds[name]!() : Promise.reject()
  const file = await loaded(protocol, name, code)
  if (!file) return
  const kind = file.default(protocol)
  const actions = () => copyButton(protocol, kind)
  return { ...running(kind, await startTables(protocol, kind.tables)), actions }
}

const loaded = <T>({ visit }: OpenProtocol, name: string, code: Promise<T>): Promise<T | undefined> =>
  visit.keep(code).catch(() => void tell('error', 'Ошибка!', notLoaded(name)))

async function startTables(protocol: OpenProtocol, tables: KindTable[]): Promise<Started[]> {
  const starts = await Promise.all(tables.map(({ table }) => loaded(protocol, table.name, table.load())))
  // Has to come before the starts below, so that a table finds its block under the present key. It
  // covers the entries whose code did not arrive too.
  protocol.takeOlderKeys(olderKeysOf(tables))
  return tables.map((entry, place) => ({ ...entry, running: starts[place]?.(protocol) }))
}

function running(kind: KindDefinition, started: Started[]): RunningKind {
  const tables = started.flatMap(({ running }) => running ?? [])

  async function testTables(): Promise<Problem | undefined> {
    for (const table of tables) {
      const problem = await table.test()
      if (problem) return problem
    }
  }

  async function lacking() {
    // Walks the entries rather than the tables, because the pane's id is in the entry. For a table
    // on the main tab the pane is undefined.
    for (const { running, tab } of started) {
      const problem = await running?.missing()
      if (problem) return { problem, pane: tab?.id }
    }
  }

  return {
    catalogue: kind.catalogue,
    copied: (key, source) => tables.find((table) => table.key === key)?.copied(source),
    lacking,
    tabs: () =>
      started.flatMap(({ table, tab, shown, running }) =>
        tab
          ? {
              ...tab,
              isHidden: !(shown?.() ?? true),
              view: running?.view ?? (() => emptyState(notLoaded(table.name))),
            }
          : [],
      ),
    tables,
    // Joins the tab's short name and the row's name, such as "Таб.4, " and the row; an empty row
    // name is dropped together with its comma.
    nameOf([key, row = '']) {
      const found = started.find(({ running }) => running?.key === key)
      // The act's tab also shows blocks that belong to no table.
      const name = found ? (found.tab?.sname ?? mainTabName) : actTab.sname
      return [name, found?.running?.rowName?.(row)].filter(Boolean).join(', ')
    },
    main: () => joined([kind.main ?? {}, ...tables.map((table) => table.main())]),
    paneOf: (name) => started.find(({ table }) => table.name === name)?.tab?.id,
    async test() {
      // A kind with its own test gets the tables' check as a function and so decides when it runs.
      const problem = await (kind.test ? kind.test(testTables) : testTables())
      if (problem) tell('error', problem.title, problem.text)
      return !problem
    },
    onChange(before, adapts) {
      for (const table of tables) table.onChange(before, adapts)
    },
  }
}

/**
 * Later parts overwrite equal fields of earlier ones, except for these two: pressure is shown if
 * one part wants it, and panels keep one entry per part in order.
 */
const joined = (parts: MainTab[]): MainTab => ({
  ...Object.assign({}, ...parts),
  showsPressure: parts.some(({ showsPressure }) => showsPressure),
  panels: parts.map(({ panels }) => panels),
})
