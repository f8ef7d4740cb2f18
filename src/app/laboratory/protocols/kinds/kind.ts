import type { CopyingKind } from '../copy/boxes.ts'
import type { Catalogue } from '../document/contradictions.ts'
import type { OlderKeys } from '../document/document.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import type { MainTab, ProtocolTab } from '../running-kind.ts'
import type { TableUse } from '../tables/mods.ts'
import type { Problem } from '../tables/table.ts'

export interface KindTable {
  table: TableUse
  /** The key under which older documents hold the table. */
  dv?: string
  /** Its tab; a table without one is shown on the main tab. */
  tab?: Omit<ProtocolTab, 'view'>
  /** Whether a link leads to the tab now. A table without one keeps its data. */
  shown?(): boolean
}

export interface KindDefinition {
  /** The lists that its findings were made from. */
  catalogue: Catalogue
  /** In the order of their tabs and of their checks. */
  tables: KindTable[]
  main?: Omit<MainTab, 'panels'>
  /** The dialog that copies from another protocol, where the kind has one. */
  copies?: CopyingKind
  /** The check before a draft goes to work; by default that of the tables. */
  test?(ofTables: () => Promise<Problem | undefined>): Promise<Problem | undefined>
}

export const olderKeysOf = (tables: KindTable[]): OlderKeys =>
  Object.fromEntries(tables.flatMap(({ table, dv }) => (dv ? [[table.name, dv]] : [])))

/** What a kind's file exports as its default. */
export type Kind = (protocol: OpenProtocol) => KindDefinition

export const tab = (key: string, sname: string, title: string) => ({
  id: `list-tab-${key}`,
  ico: 'fas fa-table',
  sname,
  title,
})

export const actTab = { id: 'list-act', ico: 'fas fa-file-signature', sname: 'Акт' }

export const technicalRecordsTab = {
  id: 'list-tech-records',
  ico: 'fas fa-ruler',
  sname: 'ТЗ',
  menuName: 'Тех.записи',
  title: 'Технические записи',
}
