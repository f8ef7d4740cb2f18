import type { Fields } from '../../../../../lib/server/fields.ts'
import { post } from '../../../../../lib/server/request.ts'
import { type Entries, listed } from '../../document/entries.ts'
import { Criticality, type Hint, heldIn, type Requirement } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type Numeric, protocols } from '../../record.ts'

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

/** By the request that brought them; kept until the client is loaded again. */
const LabModHList = new Map<string, Lists>()

const ascending = <T extends { id: number | string }>(entries: Entries<T> | undefined) =>
  listed(entries).sort((one, other) => Number(one.id) - Number(other.id))

/** A reply without requirements gives nothing. */
async function fetchLists(request: Fields): Promise<Lists | undefined> {
  const key = JSON.stringify(request)
  if (!LabModHList.has(key)) {
    const { req, non, nid } = (await post<ListsReply>(`${protocols}/mods/ndlist`, request))?.res ?? {}
    if (req) LabModHList.set(key, { req: ascending(req), non: ascending(non), nid })
  }
  return LabModHList.get(key)
}

/** The hints of a periodic inspection's parameter set, when a protocol has loaded them. */
export const loadedHints = (set: number): Hint[] | undefined =>
  [...LabModHList].find(([request]) => Number(JSON.parse(request).id) === set)?.[1].non

/** The requirements and hints of one protocol, which its Table 2 and its act share. */
export class RequirementLists {
  state: 'idle' | 'loading' | 'failed' = 'idle'
  #lists: Lists = { req: [], non: [] }
  readonly #protocol: OpenProtocol

  constructor(protocol: OpenProtocol) {
    this.#protocol = protocol
  }

  /** Gives the requirements, or nothing when the reply has none; then the earlier lists stay. */
  async load(request: Fields): Promise<Requirement[] | undefined> {
    let lists: Lists | undefined
    this.#show('loading')
    try {
      lists = await this.#protocol.visit.latest('requirements', fetchLists(request))
      if (lists) this.#lists = lists
      return lists?.req
    } finally {
      this.#show(lists ? 'idle' : 'failed')
    }
  }

  #show(state: RequirementLists['state']): void {
    this.state = state
    this.#protocol.redraw()
  }

  /** The rows of Table 2. */
  get rows(): Requirement[] {
    return heldIn(this.#protocol.document.tab2, this.#lists.req)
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
