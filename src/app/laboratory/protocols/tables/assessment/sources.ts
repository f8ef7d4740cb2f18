import { ajaxError } from '#lib/server/failure.ts'
import { post } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import type { CheckTable } from '../../document/assessment/check-texts.ts'
import type { DocumentRequirement } from '../../document/assessment/presets.ts'
import type { Catalogue, Linked } from '../../document/contradictions.ts'
import { type Entries, listed } from '../../document/entries.ts'
import type { Marks } from '../../document/marks.ts'
import { type Hint, rowsOf, visualItemOf } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import type { TableUse } from '../mods.ts'
import type { TableSource } from '../table.ts'

declare module '../../document/document.ts' {
  interface TestDocument {
    /** The requirements for the lift in a full inspection or an examination. */
    requirements?: Marks
  }
}

interface Named {
  sname: string
  title: string
}

/** The slot of the regulation card that holds a table's normative document. */
type Slot = number | ((record: ProtocolRecord) => number)

export interface RequirementsSource extends Named {
  mod: 'nd'
  key: 'techdoc' | 'requirements' | 'sedentary' | 'fire'
  ndl: Slot
  /** The main parameter that switches the table off. */
  prm?: 'sedentary' | 'fire'
}

export interface MetalSource extends Named {
  mod: 'metal'
  key: 'metal'
  ndl: Slot
}

export interface ChecksSource extends Named {
  mod: 'tIsp'
  key: CheckTable
  /** The risk of the items that it raises. */
  crit?: number
}

interface OtherSource extends Named {
  mod?: undefined
  key: string
  table: TableUse
  /** The key under which older documents hold the table. */
  dv?: string
}

/** A table with a tab of its own, which an item of the act may belong to. */
export type Source = RequirementsSource | MetalSource | ChecksSource | OtherSource

/** Both in ascending order of their ids. */
interface NormativeDocument {
  req: DocumentRequirement[]
  non: Hint[]
}

interface DocumentsReply {
  res?: Record<string, { req?: Entries<DocumentRequirement>; non?: Entries<Hint> } | null>
}

/** By id; kept until the client is loaded again. */
const LabModNDList = new Map<number, NormativeDocument>()

async function loadND(ids: number[]): Promise<void> {
  const reply = await post<DocumentsReply>(`${protocols}/mods/nd`, { ids })
  for (const [id, document] of Object.entries(reply?.res ?? {}))
    if (document) LabModNDList.set(Number(id), { req: listed(document.req), non: listed(document.non) })
}

const normativeDocument = (id: number | undefined) => LabModNDList.get(Number(id))

/** The tables of a full inspection or an examination, with the normative documents that they share with the act. */
export class Sources implements Catalogue {
  readonly all: Source[]
  /** A request for documents has ended. */
  readonly loaded = signal()
  readonly #protocol: OpenProtocol
  /** The requests under way, by the ids of their documents. */
  readonly #loading = new Map<number, Promise<void>>()
  /** The documents whose last request has failed. One that is missing in a reply is empty. */
  readonly #failed = new Set<number>()

  constructor(protocol: OpenProtocol, all: Source[]) {
    this.#protocol = protocol
    this.all = all
  }

  named(key: string): Source | undefined {
    return this.all.find((source) => source.key === key)
  }

  /** The id of a table's normative document; 0 when it has none. */
  ndID(source: Source | undefined, record = this.#protocol.record): number {
    if (!source || !('ndl' in source)) return 0
    const slot = typeof source.ndl === 'function' ? source.ndl(record) : source.ndl
    return Math.max(0, Number(record.ndl?.[slot]) || 0)
  }

  documentOf(source: Source | undefined, record?: ProtocolRecord): NormativeDocument | undefined {
    return normativeDocument(this.ndID(source, record))
  }

  /** The rows that a table shows. That of the metal structure also shows withdrawn elements. */
  rowsOf(source: Source | undefined): DocumentRequirement[] {
    const { req = [] } = this.documentOf(source) ?? {}
    return source?.mod === 'nd' ? rowsOf(this.#protocol.document[source.key], req) : req
  }

  /** The normative document of a table, as the list that the table is made from. */
  listOf(source: RequirementsSource | MetalSource): TableSource {
    const state = () => this.stateOf(source)
    return {
      get state() {
        return state()
      },
      loaded: this.loaded,
      load: () => this.load(),
    }
  }

  titleOf(table: string, id: number): string | undefined {
    return this.documentOf(this.named(table))?.req.find((requirement) => Number(requirement.id) === id)?.title
  }

  visualItemOf(item: Linked): number {
    return visualItemOf(item, normativeDocument(item.nd)?.non ?? [])
  }

  stateOf(source: Source): 'idle' | 'loading' | 'failed' {
    const id = this.ndID(source)
    if (this.#loading.has(id)) return 'loading'
    return this.#failed.has(id) ? 'failed' : 'idle'
  }

  /** Loads all missing documents with one request, however many tables call this. Reports a failure once. */
  async load(): Promise<void> {
    const missing = this.#missing()
    const ids = missing.filter((id) => !this.#loading.has(id))
    const request = ids.length ? this.#request(ids) : undefined
    if (request) for (const id of ids) this.#loading.set(id, request)
    await Promise.all(missing.map((id) => this.#loading.get(id)))
  }

  #missing(): number[] {
    const wanted = new Set(this.all.map((source) => this.ndID(source)))
    return [...wanted].filter((id) => id && !LabModNDList.has(id))
  }

  async #request(ids: number[]): Promise<void> {
    const { visit, redraw } = this.#protocol
    for (const id of ids) this.#failed.delete(id)
    redraw()
    await visit.keep(loadND(ids)).catch((failure) => {
      for (const id of ids) this.#failed.add(id)
      ajaxError(failure)
    })
    for (const id of ids) this.#loading.delete(id)
    this.loaded.tell()
    redraw()
  }
}
