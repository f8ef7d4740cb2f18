import type { Content } from '#lib/dialog/question.ts'
import type { Block } from '#lib/page/panel.ts'
import type { Signal } from '#lib/signal.ts'
import { isFilled, type TestDocument } from '../document/document.ts'
import type { MergedTable } from '../document/merging.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { hasChanged, type ProtocolRecord } from '../record.ts'
import type { MainTab } from '../running-kind.ts'

/** Why a protocol can't go further. */
export interface Problem {
  title: string
  text: Content
}

/** The server's list that a table is made from. Until it has loaded, the table can't be adapted or checked. */
export interface TableSource {
  readonly state: 'idle' | 'loading' | 'failed'
  /** A request has ended. */
  readonly loaded: Signal<void>
  /** Loads what the present record needs, unless that is loaded. */
  load(): unknown
}

/** What a table does; each function gets the table's block as the document holds it at that moment. */
interface Behaviour<Stored> extends Omit<MergedTable, 'key'> {
  source?: TableSource
  /** Adds what the block lacks: at the start, and whenever its list has loaded. Never runs in a finished protocol. */
  complete?(block: Stored): unknown
  /** The fields of the header on which it depends. */
  follows?: (keyof ProtocolRecord)[]
  /** Adapts the document to a change of these fields. */
  follow?(document: TestDocument, now: ProtocolRecord, before: ProtocolRecord): unknown
  /** What it takes from the block of another lift; by default all of it. */
  copied?(own: Stored, source: Stored): Stored
  /** Runs once, before the block is first completed. It changes the document only through `adapt`. */
  start?(): unknown
  /** The record has changed. For requests and messages; the document is adapted by `follow`. */
  onChange?(before: ProtocolRecord): unknown
  /** The content of its pane, called at every redraw. It changes nothing, and a finished block may lack any part. */
  view?(block: Stored): Block
  /** What it adds to the main tab. */
  main?(block: Stored): MainTab
  /** The check before a draft goes to work. */
  test?(block: Stored): Problem | undefined | Promise<Problem | undefined>
}

interface TableDefinition<Key extends string> extends Behaviour<NonNullable<TestDocument[Key]>> {
  /** Its key in the document. */
  key: Key
  /** Its block in a document that has none, or an empty one. */
  fresh(): NonNullable<TestDocument[Key]>
}

/** A table of one open protocol. */
export interface Table extends MergedTable {
  view(): Block
  main(): MainTab
  test(): Promise<Problem | undefined>
  /** What it takes from the document of another lift. */
  copied(source: TestDocument): unknown
  /** Why the table can't be checked yet. */
  missing(): Promise<Problem | undefined>
  onChange(before: ProtocolRecord, adapts: boolean): unknown
}

/** Milliseconds to wait for a list before the user is told to try later. */
const maxWait = 1500

const stillLoading = {
  title: 'Требования ещё загружаются',
  text: 'Без них протокол нельзя проверить. Повторите через несколько секунд',
}

const notLoaded = {
  title: 'Не удалось загрузить требования',
  text: 'Без них протокол нельзя проверить и передать дальше. Повторите загрузку в таблице',
}

/** Starts a table in a protocol. A table's file exports `(protocol, params) => table(protocol, { … })` as its default. */
export function table<Key extends string>(protocol: OpenProtocol, definition: TableDefinition<Key>): Table {
  const { key, layout, computed, rowName, codeName, fresh, source, copied, complete } = definition
  const { follows = [], follow, start, onChange, view, main, test } = definition
  const block = () => protocol.blockOf(key)
  /** The record that the document was last adapted to, while it waits for the list. */
  let followed: ProtocolRecord | undefined

  function catchUp(): void {
    if (source && source.state !== 'idle') return
    const before = followed
    followed = undefined
    if (before && hasChanged(protocol.record, before, ...follows))
      protocol.adapt((document) => follow?.(document, protocol.record, before))
    protocol.adapt(() => complete?.(block()))
  }

  async function missing(): Promise<Problem | undefined> {
    if (source?.state === 'loading') await endOf(source, protocol)
    if (source?.state === 'loading') return stillLoading
    if (source?.state === 'failed') return notLoaded
  }

  // Creates the block, so that the changes of other tables find it.
  block()
  source?.loaded.on(catchUp, protocol.visit)
  protocol.adapt((document) => {
    if (!isFilled(document[key])) document[key] = fresh()
  })
  source?.load()
  start?.()
  catchUp()

  return {
    key,
    layout,
    computed,
    rowName,
    codeName,
    view: () => view?.(block()),
    main: () => main?.(block()) ?? {},
    test: async () => test?.(block()),
    missing,
    copied: (source) => (copied ? copied(block(), source[key] ?? {}) : source[key]),
    onChange(before, adapts) {
      if (adapts) followed ??= before
      source?.load()
      onChange?.(before)
      catchUp()
    },
  }
}

const endOf = ({ loaded }: TableSource, { visit }: OpenProtocol) =>
  new Promise<void>((resolve) => {
    const waiting = visit.inner()
    const end = () => {
      waiting.end()
      resolve()
    }
    loaded.on(end, waiting)
    waiting.after(maxWait, end)
  })
