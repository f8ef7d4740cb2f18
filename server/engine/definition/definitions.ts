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
  /** Where the stand-in was reached: `http://localhost:8080`. */
  origin: string
  /** The last four digits of the push channel's port. */
  remoteId: string
  /** Sends a message to all open windows, or to those of one user. */
  push(message: PushMessage, uid?: number): void
  /** Starts a long job: answers at once, then reports by pushes to the caller's windows. */
  job(job: Job): Promise<unknown>
}

export type PushMessage = { cmd: string; [field: string]: unknown }

/** Answers with anything JSON can hold, a `FileReply`, or by throwing a `Refusal`. */
export type Handler = (call: Call) => unknown

/** A handler that knows which fields it takes. */
export interface Endpoint {
  handle: Handler
  /** Describes everything in a request that it doesn't know, and where that would be declared. */
  unknown(request: Pick<Call, 'fields' | 'firm'>): string[]
}

/** The server will not do it. With the status 200 the reply says so by `error`, as most forms expect. */
export class Refusal extends Error {
  readonly status: number
  readonly reply: {
    title?: string
    mess?: string
    /** The field that is wrong, by its name; or by the id of its element, with a text of its own. */
    field?: string
    /** The same where single fields are saved. */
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

// Written as methods, so that an entity with its own record type still counts as an entity.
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

/** What a select offers: the records of an entity, all of them or those that fit what the select sent as `d`. */
export interface Feed {
  /** The entity's path; several only where their ids never meet. */
  of: string | string[]
  /** The names in `d` that the select may send besides `input`. */
  takes?: string[]
  where?(record: Row, asked: SentRecord, firm: Firm): boolean
}

export type ListReply = { rows: Values[]; records: number; recordsFiltered: number; count: number }

/** The actions that the real server has for an entity; any other is an unknown path. */
export interface Actions {
  /** The reply: `rows` with the counts, a bare array, records by id, or a shape of its own. */
  list?: 'rows' | 'bare' | 'byId' | ((reply: ListReply, call: Call) => unknown)
  /** The reply: the record under `res`, the record itself, or a shape of its own. A missing record is `{}`. */
  info?: 'res' | 'bare' | ((record: Row, call: Call) => unknown)
  add?: true
  /**
   * A whole 'form' clears the tick boxes and lists that it lacks; a 'patch' changes only what it names. A path that
   * takes both a dialog and single fields is 'formIfMultipart'. A grid's cell (`field`, `val`) is always a patch.
   */
  edit?: 'form' | 'patch' | 'formIfMultipart'
  delete?: true
  /** Select feeds; they need no right. */
  helper?: true
  download?: true
  removeFile?: true
}

export type Action = keyof Actions

/** A kind of record: from this the engine answers `<path>/list` and the other actions. */
export interface Entity<F extends Fields = Fields> {
  path: string
  fields: F
  actions: Actions
  /** Actions with another name: `{ delete: 'remove' }`, or a whole path: `{ list: 'system/lists/listparam' }`. */
  paths?: Partial<Record<Action, string>>
  /** An `edit` without `id` adds a record. */
  addsByEdit?: boolean
  /** Names that its screens send although they are neither fields nor scopes. */
  alsoTakes?: string[]
  /** The actions that the sample engineer starts with; 'read' is `list`, `info` and `download`. */
  engineerMay?: (Action | 'read')[]
  /** What other records show of this one; by default its `name` or `title`. */
  caption?(record: RecordOf<F>, firm: Firm): string
  /** How it stands in a select list; by default its caption. */
  entry?(record: RecordOf<F>, firm: Firm): Partial<Entry>
  /** Fields and joined columns that the quick search looks through; by default all texts and references. */
  search?: ((keyof F & string) | (string & {}))[]
  /** Rules for what a list shows, by the name of a sent field ('' when it was not sent). A field of the record needs none. */
  scopes?: Record<string, Rule<RecordOf<F>>>
  /** How a list stands that its screen does not sort. */
  order?: (keyof F & string) | `${(keyof F & string) | 'id'} desc`
  /** Further columns, taken from other records. */
  joins?(record: RecordOf<F>, firm: Firm): Record<string, Value>
  /** One of those columns without making the others, for filtering and sorting a long list. */
  joinsOne?(record: RecordOf<F>, firm: Firm, column: string): Value | undefined
  /** Joined columns that are dates, references or codes: they get their `_txt`, and filter and sort as fields do. */
  joinedAs?: Fields
  /** What the selects of its forms offer, by `d[input]`. A reference field needs none. */
  feeds?: Record<string, string | Feed>
  /** Other requests that screens put to `<path>/helper`. */
  asked?: Endpoint
  /** The record keeps attached files: `ufiles` in its own reply; in lists `files`, or the field named here, is 1 when there are some. */
  attachments?: boolean | string
  /** What a new record has besides its form: its author, its date. */
  initially?(call: Call): Partial<RecordOf<F>>
  /** Looks at a record before it is stored; throws a `Refusal` when it can't be. */
  check?(record: RecordOf<F>, call: Call): void
  /** What else happens when a record was stored; `before` is absent for a new one. */
  saved?(record: RecordOf<F>, call: Call, before?: RecordOf<F>): void
  /** What the reply to a save says besides the record: a `title`, a `mess`. */
  savedReply?(record: RecordOf<F>, call: Call): object
  /** What the list holds at the first start: written out, made on first use, or made for each id; the same every time. */
  samples?: Sample<RecordOf<F>>[] | (() => Sample<RecordOf<F>>[]) | SampleMaker<RecordOf<F>>
}

export const entity = <F extends Fields>(definition: Entity<F>): Entity<F> => definition

/** A settings pane: its path is the key, its values are those it starts with. */
export interface SettingsPane {
  values: Record<string, Value>
  /** Names of values that never come back, such as passwords. */
  secret?: string[]
  /** The key under which every session gets the values in its settings tree. */
  shared?: string
  /** Names of values that only the pane itself gives out. */
  unshared?: string[]
  /** Answers the multipart requests to the pane's path, which bring a file. */
  upload?: Endpoint
  /** Answer the requests to the pane's path that name an `action`. */
  actions?: Record<string, Endpoint>
  /** The sample engineer sees the pane; saving needs the sub-right `edit`. */
  engineerMay?: 'read'
}

/** A module's part of the server. It is the default export of a file anywhere under `server/modules`. */
export interface Module {
  entities?: Entity[]
  settings?: Record<string, SettingsPane>
  /** What no entity can say, by path. A handler that takes fields names them: `takes(['id'], …)`. */
  handlers?: Record<string, Handler | Endpoint>
  /** The same for paths that need no session. */
  openHandlers?: Record<string, Handler | Endpoint>
  /** Joins the reply of `system/crmlist`: `sets` and lists. */
  session?(call: Call): Values
  /** Joins the reply of `dashboard/data/indicators`. */
  indicators?(call: Call): Values
  /** Pushed to every window when it connects, and then once a minute. */
  heartbeat?(firm: Firm): PushMessage[]
  /** Push commands that reach only the holders of a right: its path → the commands. */
  pushesFor?: Record<string, string[]>
  /** Joins the configuration record of `config.js`. */
  configuration?: Values
  /** Paths that need a session but no right; 'all' means all of this module. */
  everybodyMay?: 'all' | string[]
  /** Rights that the sample engineer starts with, besides those that entities name: path → sub-rights. */
  engineerMay?: Record<string, string[]>
  /** What the rights editor offers for a path besides granting it: level → label, sub-right → label. */
  rights?: Record<string, { rt?: Record<number, string>; rx?: Record<string, string> }>
}

export const defineModule = (module: Module): Module => module
