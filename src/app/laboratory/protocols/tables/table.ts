import type { Content } from '../../../../lib/dialog/question.ts'
import type { Block } from '../../../../lib/page/panel.ts'
import { isFilled, type TestDocument } from '../document/document.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import type { ProtocolRecord } from '../record.ts'
import type { MainTab } from '../running-kind.ts'

/** Why a protocol can't go to work. */
export interface Problem {
  title: string
  text: Content
}

/** What a table does; each function gets the table's block as the document holds it at that moment. */
interface Behaviour<Stored> {
  /** Runs once, as a write of defaults: completes a stored block, starts requests. */
  start?(block: Stored): unknown
  /** The content of its pane, asked at every redraw. It writes nothing. */
  view?(block: Stored): Block
  /** What it adds to the main tab. */
  main?(block: Stored): MainTab
  /** The check before the step to in work. */
  test?(block: Stored): Problem | undefined | Promise<Problem | undefined>
  /** The server has changed these fields of the record. */
  onChange?(block: Stored, upd: Partial<ProtocolRecord>, before: ProtocolRecord): unknown
}

export interface TableDefinition<Key extends string> extends Behaviour<NonNullable<TestDocument[Key]>> {
  /** Its key in the document. */
  key: Key
  /** Its block in a document that has none, or an empty one. */
  fresh(): NonNullable<TestDocument[Key]>
}

/** A table of one open protocol. */
export interface Table {
  view(): Block
  main(): MainTab
  test(): Promise<Problem | undefined>
  onChange(upd: Partial<ProtocolRecord>, before: ProtocolRecord): unknown
}

/** Starts a table in a protocol. A table's file exports `(protocol, params) => table(protocol, { … })` as its default. */
export function table<Key extends string>(protocol: OpenProtocol, definition: TableDefinition<Key>): Table {
  const { key, fresh, start, view, main, test, onChange } = definition
  const { document } = protocol
  const block = () => document[key]!
  protocol.writeDefaults(() => {
    if (!isFilled(document[key])) document[key] = fresh()
    start?.(block())
  })
  return {
    view: () => view?.(block()),
    main: () => main?.(block()) ?? {},
    test: async () => test?.(block()),
    onChange: (upd, before) => onChange?.(block(), upd, before),
  }
}
