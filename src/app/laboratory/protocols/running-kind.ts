import type { Block } from '#lib/page/panel.ts'
import type { Catalogue } from './document/contradictions.ts'
import type { TestDocument } from './document/document.ts'
import type { MergedTable, Place } from './document/merging.ts'
import type { ProtocolRecord } from './record.ts'
import type { Problem } from './tables/table.ts'

export interface ProtocolTab {
  /** The id of its pane, such as `list-tab-4` or `list-act`. */
  id: string
  /** Its name in the strip and in the drop-down. */
  sname: string
  /** Its name in the drop-down, where that differs. */
  menuName?: string
  title?: string
  ico?: string
  /** No link leads to it. It opens only where a check sends the user. */
  isHidden?: boolean
  /** Called at every redraw while the tab is the open one. */
  view(): Block
}

/** The name of the tab that every kind has. */
export const mainTabName = 'Основное'

/** What a kind changes on the main tab. */
export interface MainTab {
  showsServiceLife?: boolean
  showsPressure?: boolean
  showsModel?: boolean
  /** `ystart` is the year of manufacture. */
  isYearOfManufacture?: boolean
  /** Whether the chosen instruments may be used in these conditions; no entry, no verdict. */
  ambient?: Partial<Record<'temp' | 'hum' | 'pressure', boolean>>
  /** Panels after the page's own: instruments, main parameters, documents. */
  panels?: Block
}

/** What the page asks of the kind that has been loaded for a protocol. */
export interface RunningKind {
  /** The tabs after the main one, the act among them; asked at every redraw. */
  tabs(): ProtocolTab[]
  main(): MainTab
  /** Buttons of the page's header. */
  actions?(): Block
  /** How their blocks are merged when several pages fill them. */
  tables: MergedTable[]
  /** The table and the row at a place of the document, as shown to the user. */
  nameOf(place: Place): string
  /** The id of the pane that holds a table. */
  paneOf(table: string): string | undefined
  /** The checks before a draft goes to work. False stops the step; the kind has then told the user why. */
  test(): boolean | Promise<boolean>
  /** The lists that the findings were made from. */
  catalogue: Catalogue
  /** The first table that still lacks the server's list; one that is on its way is waited for a little. */
  lacking(): Promise<{ problem: Problem; pane: string | undefined } | undefined>
  /** What a table takes from the document of another lift. */
  copied(key: string, source: TestDocument): unknown
  /** The record has changed. With `adapts` the tables change the document accordingly. */
  onChange(before: ProtocolRecord, adapts: boolean): unknown
}
