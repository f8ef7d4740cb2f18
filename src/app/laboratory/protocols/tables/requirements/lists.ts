import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import type { Catalogue, Linked } from '../../document/contradictions.ts'
import { type Entries, listed } from '../../document/entries.ts'
import {
  Criticality,
  type Hint,
  type Requirement,
  rowsOf,
  visualItemOf,
} from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type Numeric, type ProtocolRecord, protocols } from '../../record.ts'
import type { TableSource } from '../table.ts'

/** Both in ascending order of their ids. */
interface Lists {
  req: Requirement[]
  non: Hint[]
  /** The normative document that they belong to. */
  nid?: Numeric
}

interface ListsReply {
  res?: { req?: Entries<Requirement>; non?: Entries<Hint>; nid?: Numeric }
}

/** By the fields of their request; kept until the client is loaded again. An empty list is requested again. */
const LabModHList = new Map<string, Lists>()

const ascending = <T extends { id: number | string }>(entries: Entries<T> | undefined) =>
  listed(entries).sort((one, other) => Number(one.id) - Number(other.id))

const keyOf = (request: Fields) => JSON.stringify(request)

async function fetchLists(request: Fields): Promise<Lists> {
  const known = LabModHList.get(keyOf(request))
  if (known) return known
  const { req, non, nid } = (await post<ListsReply>(`${protocols}/mods/ndlist`, request))?.res ?? {}
  const lists = { req: ascending(req), non: ascending(non), nid }
  if (lists.req.length) LabModHList.set(keyOf(request), lists)
  return lists
}

/** The hints of a periodic inspection's parameter set, when a protocol has loaded them. */
export const loadedHints = (set: number): Hint[] | undefined =>
  [...LabModHList].find(([request]) => Number(JSON.parse(request).id) === set)?.[1].non

/** The request for a protocol's lists; undefined while the record lacks the fields for it. */
type ListsRequest = (record: ProtocolRecord) => Fields | undefined

/** The requirements and hints of one protocol, which its Table 2 and its act share. */
export class RequirementLists implements TableSource, Catalogue {
  state: TableSource['state'] = 'idle'
  readonly loaded = signal()
  #lists: Lists = { req: [], non: [] }
  /** The fields of their request. */
  #key: string | undefined
  readonly #protocol: OpenProtocol
  readonly #request: ListsRequest

  constructor(protocol: OpenProtocol, request: ListsRequest) {
    this.#protocol = protocol
    this.#request = request
  }

  async load(): Promise<void> {
    const request = this.#request(this.#protocol.record)
    if (!request || this.#key === keyOf(request)) return
    let isLoaded = false
    this.#key = keyOf(request)
    this.#show('loading')
    try {
      this.#lists = await this.#protocol.visit.latest('requirements', fetchLists(request))
      isLoaded = true
    } finally {
      if (!isLoaded) this.#key = undefined
      this.#show(isLoaded ? 'idle' : 'failed')
      this.loaded.tell()
    }
  }

  /** Waits for the lists: the dialog of a new finding can't be saved without a row to choose. */
  async settled(): Promise<void> {
    if (this.state === 'loading')
      await new Promise<void>((resolve) => this.loaded.on(resolve, this.#protocol.visit))
    if (this.state === 'failed') await this.load()
  }

  #show(state: TableSource['state']): void {
    this.state = state
    this.#protocol.redraw()
  }

  get requirements(): Requirement[] {
    return this.#lists.req
  }

  /** The rows of Table 2. */
  get rows(): Requirement[] {
    return rowsOf(this.#protocol.document.tab2, this.requirements)
  }

  titleOf(table: string, id: number): string | undefined {
    if (table !== 'tab2') return
    return this.requirements.find((requirement) => Number(requirement.id) === id)?.title
  }

  visualItemOf(finding: Linked): number {
    return visualItemOf(finding, this.hints)
  }

  get nid(): Numeric | undefined {
    return this.#lists.nid
  }

  get hints(): Hint[] {
    return this.#lists.non
  }

  hintsOf(...criticalities: number[]): Hint[] {
    return this.hints.filter(({ crit }) => criticalities.includes(Number(crit)))
  }

  get recommendations(): Hint[] {
    const ofFindings = new Set(this.hintsOf(Criticality.crit, Criticality.def))
    return this.hints.filter((hint) => !ofFindings.has(hint))
  }
}
