import type { SentFile } from '../../http/body.ts'
import type { Sent, SentRecord } from '../../http/fields.ts'
import type { Random } from '../../samples/random.ts'
import type { Firm } from '../firm.ts'
import type { Job } from '../jobs.ts'
import type { AttachedFile } from '../records/shown.ts'
import type { Field, Fields, Value, Values } from './field-kinds.ts'

export type Row = { id: number; [field: string]: Value }

export type RecordOf<F extends Fields> = { id: number } & {
  [Name in keyof F]: F[Name] extends Field<infer T> ? T : never
}

/** One request of a client to the API. */
export interface Call<Sends = SentRecord> {
  path: string
  fields: Sends
  files: SentFile[]
  isMultipart: boolean
  /** The signed-in user's id; 0 on the paths that are open to all. */
  uid: number
  token: string
  userAgent?: string
  firm: Firm
  /** The address of the stand-in: `http://localhost:8080`. */
  origin: string
  /** The last four digits of the push channel's port. */
  remoteId: string
  /** Sends a message to all open windows, or to those of one user. */
  push(message: PushMessage, uid?: number): void
  /** Starts a long job: answers at once, then reports by pushes to the caller's windows. */
  job(job: Job): Promise<unknown>
}

export type PushMessage = { cmd: string; [field: string]: unknown }

/** Returns the reply: anything that JSON can hold, or a `FileReply`. Throws a `Refusal`. */
export type Handler = (call: Call) => unknown

/** A handler that knows which fields it takes. */
export interface Endpoint {
  handle: Handler
  /** Lists what is unknown in a request, and where it would have to be declared. */
  unknown(request: Pick<Call, 'fields' | 'firm'>): string[]
}

/** The server refuses a request. With the status 200 the reply says so by `error`, as most forms expect. */
export class Refusal extends Error {
  readonly status: number
  readonly reply: {
    title?: string
    mess?: string
    /** The name of the rejected field; `item` has the id of its element instead, and a text. */
    field?: string
    /** The same, for fields that are saved one by one. */
    fields?: string | string[]
    item?: { id: string; mess?: string }
  }

  constructor(status: number, reply: Refusal['reply']) {
    super(reply.mess ?? reply.title)
    this.status = status
    this.reply = reply
  }
}

export class FileReply {
  readonly name: string
  readonly bytes: Buffer

  constructor(name: string, bytes: Buffer) {
    this.name = name
    this.bytes = bytes
  }
}

// A method type, so that an entity with its own record type can be used as an `Entity`.
type Rule<R> = { rule(record: R, sent: Sent, call: Call): boolean }['rule']
type Sample<R> = Partial<R> & { ufiles?: AttachedFile[] }
type SampleMaker<R> = { count: number; make(random: Random, id: number, firm: Firm): Sample<R> }

/** One entry of a select list. */
export type Entry = {
  id: number | string
  title: string
  hint?: string
  html?: string
  ava?: string
  titleClass?: string
  hintClass?: string
}

/** The entries of a select: all records of an entity, or those that match the parameters `d` of the select. */
export interface Feed {
  /** The entity's path; several paths only if their ids never overlap. */
  of: string | string[]
  /** The parameters in `d` besides `input`. */
  takes?: string[]
  where?(record: Row, asked: SentRecord, firm: Firm): boolean
}

export type ListReply = { rows: Values[]; records: number; recordsFiltered: number; count: number }

/** The actions that the real server has for an entity. Requests for any other action are unknown paths. */
export interface Actions {
  /** The shape of the reply: `rows` with the counts, a bare array, records by id, or one of its own. */
  list?: 'rows' | 'bare' | 'byId' | ((reply: ListReply, call: Call) => unknown)
  /** The shape of the reply: the record under `res`, the record itself, or one of its own. A missing record is `{}`. */
  info?: 'res' | 'bare' | ((record: Row, call: Call) => unknown)
  add?: true
  /**
   * A 'form' is sent whole: a tick box or list that is missing in it is cleared. A 'patch' changes only what it
   * names. 'formIfMultipart' is for a path that takes both. A grid's cell (`field`, `val`) is always a patch.
   */
  edit?: 'form' | 'patch' | 'formIfMultipart'
  delete?: true
  /** Select feeds; they need no right. */
  helper?: true
  download?: true
  removeFile?: true
}

export type Action = keyof Actions

/** A kind of record. The engine answers `<path>/list` and the other actions from this definition. */
export interface Entity<F extends Fields = Fields> {
  path: string
  fields: F
  actions: Actions
  /** Actions with another name: `{ delete: 'remove' }`, or with a whole path: `{ list: 'system/lists/listparam' }`. */
  paths?: Partial<Record<Action, string>>
  /** An `edit` without `id` adds a record. */
  addsByEdit?: boolean
  /** Further names that its screens send, which the stand-in ignores. */
  alsoTakes?: string[]
  /** The actions that the sample engineer may use from the start; 'read' means `list`, `info` and `download`. */
  engineerMay?: (Action | 'read')[]
  /** The text that stands for a record where others refer to it; by default its `name` or `title`. */
  caption?(record: RecordOf<F>, firm: Firm): string
  /** The record as an entry of a select; by default its caption. */
  entry?(record: RecordOf<F>, firm: Firm): Partial<Entry>
  /** Fields and joined columns that the quick search looks through; by default all texts and references. */
  search?: ((keyof F & string) | (string & {}))[]
  /** Filters by other names than the record's fields, which filter by themselves. A name that was not sent gives ''. */
  scopes?: Record<string, Rule<RecordOf<F>>>
  /** Default sort order. */
  order?: (keyof F & string) | `${(keyof F & string) | 'id'} desc`
  /** Further columns, worked out from other records. */
  joins?(record: RecordOf<F>, firm: Firm): Record<string, Value>
  /** The same for a single column, to filter and sort long lists faster. */
  joinsOne?(record: RecordOf<F>, firm: Firm, column: string): Value | undefined
  /**
   * The kinds of joined columns that are dates, references or codes. They get their `_txt`, and filter and sort as
   * fields do.
   */
  joinedAs?: Fields
  /** The entries of the selects in its forms, by `d[input]`. Reference fields have theirs by default. */
  feeds?: Record<string, string | Feed>
  /** Answers the other requests to `<path>/helper`. */
  queries?: Endpoint
  /**
   * The record has attached files: `ufiles` in its own reply. In lists `files`, or the field named here, is 1 if
   * there are any.
   */
  attachments?: boolean | string
  /** The first values of a new record besides those of its form, such as its author and date. */
  initially?(call: Call): Partial<RecordOf<F>>
  /** Throws a `Refusal` when the record can't be stored. */
  check?(record: RecordOf<F>, call: Call): void
  /** Runs after a record was stored; `before` is missing for a new one. */
  saved?(record: RecordOf<F>, call: Call, before?: RecordOf<F>): void
  /** What the reply to a save holds besides the record, such as a `title` and a `mess`. */
  savedReply?(record: RecordOf<F>, call: Call): object
  /**
   * The sample records, the same at every start: an array, a function that makes them on first use, or one that makes
   * each by its id.
   */
  samples?: Sample<RecordOf<F>>[] | (() => Sample<RecordOf<F>>[]) | SampleMaker<RecordOf<F>>
}

export const entity = <F extends Fields>(definition: Entity<F>): Entity<F> => definition

/** A settings pane with its initial values. */
export interface SettingsPane {
  values: Record<string, Value>
  /** Values that are never sent to the client, such as passwords. */
  secret?: string[]
  /** The key under which all sessions get these values in their settings tree. */
  shared?: string
  /** Values that are left out there. */
  unshared?: string[]
  /** Answers multipart requests to the pane's path, which bring a file. */
  upload?: Endpoint
  /** Answer the requests to the pane's path that have an `action`. */
  actions?: Record<string, Endpoint>
  /** The sample engineer may read the pane; saving needs the sub-right `edit`. */
  engineerMay?: 'read'
}

/** A module's part of the server. It is the default export of a file anywhere under `server/modules`. */
export interface Module {
  entities?: Entity[]
  settings?: Record<string, SettingsPane>
  /** Paths that no entity can describe. A handler that takes fields names them: `takes(['id'], …)`. */
  handlers?: Record<string, Handler | Endpoint>
  /** The same, for paths that need no session. */
  openHandlers?: Record<string, Handler | Endpoint>
  /** Joins the reply of `system/crmlist`: settings (`sets`) and value lists. */
  session?(call: Call): Values
  /** Joins the reply of `dashboard/data/indicators`. */
  indicators?(call: Call): Values
  /** Pushed to every window when it connects, and then once a minute. */
  heartbeat?(firm: Firm): PushMessage[]
  /** API path → push commands that only users with the right to this path get. */
  pushesFor?: Record<string, string[]>
  /** Joins the configuration record of `config.js`. */
  configuration?: Values
  /** Paths that need a session but no right; 'all' means all paths of this module. */
  everybodyMay?: 'all' | string[]
  /** Further rights that the sample engineer has from the start: path → sub-rights. */
  engineerMay?: Record<string, string[]>
  /** What the rights editor offers for a path besides access itself: level → label, sub-right → label. */
  rights?: Record<string, { rt?: Record<number, string>; rx?: Record<string, string> }>
}

export const defineModule = (module: Module): Module => module
