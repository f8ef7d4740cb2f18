import { GConf } from '../config.ts'
import { fromJson } from '../text/json.ts'
import type { Visit } from '../visit.ts'
import { type Fields, jsonBody, multipart, urlEncoded } from './fields.ts'

export interface SessionHeaders extends Record<string, string> {
  Lang: string
  Out: string
}

/** Sent with every request; `uid`, `token` and `TokenID` join when a session starts. */
export const header: SessionHeaders = { Lang: 'ru', Out: 'json' }

/** The headers for a JSON message, where the ids are numbers as in the token record. */
export const headerRecord = () => ({ ...header, uid: Number(header.uid), TokenID: Number(header.TokenID) })

/** The server in use: its base address and the base of its API. */
export const connection = { url: '', apiurl: '' }

export function useServer(address: string): void {
  GConf.server = address
  connection.url = address
  connection.apiurl = `${address}api/`
}

/** What the core itself reads of a reply; every path adds its own fields. */
export interface Reply {
  ok?: boolean | number
  error?: unknown
  title?: string
  mess?: string
  status?: string
  field?: string
  item?: { id?: string; mess?: string }
  id?: number | string
  res?: unknown
  rows?: Row[]
  [field: string]: unknown
}

/** Whether a reply says no: by `error`, by an `ok` that is off, or by a bare `false`. One without `ok` doesn't. */
export const isRefusal = (reply: Reply | false | null | undefined) =>
  reply === false || Boolean(reply?.error) || Number(reply?.ok ?? 1) === 0

/** The reply to a change. One of `null` confirms none, whatever else the server may mean by it. */
export function accepted<T extends Reply>(reply: T | null): T {
  if (!reply || isRefusal(reply) || reply.res === false) throw new RequestFailure(200, '', reply || {})
  return reply
}

/**
 * A record as lists know it. Records with fields of their own are a `type`, not an `interface`: it fits wherever a `Row`
 * is taken, and a misspelt field doesn't compile.
 */
export type Row = { id: number | string; [field: string]: unknown }

/** A request that failed or was refused; status 0 means that no reply came. */
export class RequestFailure extends Error {
  status: number
  text: string
  reply?: Reply
  /** The session that sent the request; a reply may come after the next sign-in. */
  token?: string
  /** The form whose submission failed. */
  form?: HTMLFormElement
  /** Something was to be changed; without an answer nobody knows whether it was. */
  isChange?: boolean

  constructor(status: number, text: string, reply?: Reply, token?: string) {
    super(reply?.mess || reply?.title || text)
    this.status = status
    this.text = text
    this.reply = reply
    this.token = token
  }
}

/** The server no longer accepts the session: only the common reporter may handle that. */
export const isSessionEnd = (failure: unknown): boolean =>
  failure instanceof RequestFailure && [401, 419].includes(failure.status)

/** Says of a failure that something was to be changed, unless its request has said otherwise. */
export function ofChange<T>(failure: T): T {
  if (failure instanceof RequestFailure) failure.isChange ??= true
  return failure
}

export interface RequestOptions {
  /** After the visit has ended the request's outcome is dropped. */
  visit?: Visit
  as?: 'form' | 'multipart' | 'json'
  method?: 'POST' | 'GET'
  headers?: Record<string, string>
  /** The request outlives the page, as the notice of a sign-out must. */
  keepalive?: boolean
  /** How long the answer may take, in milliseconds. Files and other long bodies have the time they need. */
  limit?: number
  /** The `uid` of the user whose work it is, when it may have waited: only his session sends it, also after a lock. */
  by?: string
  /**
   * A change that must not be made twice: after a lost answer the user is told to look before he repeats it. What a
   * form, a question or an action over rows sends counts as one, unless this is `false`.
   */
  isChange?: boolean
  /** What a refusal without words of its own says. */
  refused?: string
  /** A reply without `ok` is a refusal. */
  needsOk?: boolean
  /** The caller reads `ok` itself: a no is an ordinary answer there. */
  readsOk?: boolean
}

const usualLimit = 60_000

/** For a request that the server answers only when long work is done. */
export const longWork = { limit: Number.POSITIVE_INFINITY }

const longText = 100_000

/** Files take long to send, and so do pictures, which travel as text. */
const isLong = (body: FormData | URLSearchParams | Blob) =>
  !(body instanceof Blob) &&
  [...body.values()].some((value) => value instanceof Blob || value.length > longText)

const isReason = (error: unknown): error is string =>
  typeof error === 'string' && /\p{L}/u.test(error) && error !== 'true'

/** The reply that a text holds. A refusal may give its reason in `error` itself, and `rows` without any be null. */
export function parsed(text: string): Reply | undefined {
  const reply = fromJson<Reply>(text)
  if (reply?.rows === null) delete reply.rows
  if (reply && !reply.mess && isReason(reply.error)) reply.mess = reply.error
  return reply
}

const encodings = {
  form: urlEncoded,
  multipart,
  json: jsonBody,
}

const waiting: (() => void)[] = []

/** Somebody has signed in: what has waited for its user goes on. */
export function sendWaiting(): void {
  for (const goOn of waiting.splice(0)) goOn()
}

async function sessionOf(uid: string): Promise<void> {
  while (!header.uid) await new Promise<void>((goOn) => waiting.push(goOn))
  if (header.uid !== uid) throw new RequestFailure(419, '', undefined, '')
}

async function exchange(path: string, body: Fields | FormData, options: RequestOptions): Promise<Reply> {
  const { as = 'form', method = 'POST', headers = header, keepalive } = options
  const sent = body instanceof FormData ? body : encodings[as](body)
  const { limit = isLong(sent) ? Number.POSITIVE_INFINITY : usualLimit } = options
  const query = method === 'GET' && String(sent) ? `${path.includes('?') ? '&' : '?'}${sent}` : ''
  const address = /^https?:/.test(path) ? path : connection.apiurl + path
  if (options.by && options.by !== header.uid) await sessionOf(options.by)
  // One that was sent without a session says nothing about the next one.
  const { token = '' } = headers
  const { status, text } = await fetched(address + query, limit, {
    method,
    headers,
    keepalive,
    ...(method === 'POST' && { body: sent }),
  })
  const reply = parsed(text)
  if (status >= 200 && status < 300 && reply !== undefined) return reply
  const failure = new RequestFailure(status, text, reply, token)
  failure.isChange = options.isChange
  throw failure
}

/** An answer counts only when it has come whole and in time. */
async function fetched(address: string, limit: number, request: RequestInit) {
  const stopping = new AbortController()
  const timer = Number.isFinite(limit) ? setTimeout(() => stopping.abort(), limit) : undefined
  try {
    const response = await fetch(address, { ...request, signal: stopping.signal })
    return { status: response.status, text: await response.text() }
  } catch {
    return { status: 0, text: '' }
  } finally {
    clearTimeout(timer)
  }
}

/** Sends a request and gives the reply as it came, for callers to whom a refusal is an ordinary answer. */
export function send<T = Reply>(
  path: string,
  body: Fields | FormData = {},
  options: RequestOptions = {},
): Promise<T> {
  if (options.method !== 'GET') clearErrorMarks()
  const work = exchange(path, body, options) as Promise<T>
  return options.visit ? options.visit.keep(work) : work
}

/**
 * Sends a request and gives the reply, an empty one for `null`: servers answer so where nothing of a reply is read. A
 * refusal is a failure like any other. A failure that nobody catches reaches the common reporter, once: so callers
 * write only the good path.
 */
export async function post<T = Reply>(
  path: string,
  body?: Fields | FormData,
  options: RequestOptions = {},
): Promise<T> {
  const reply = await send<T & Reply>(path, body, options)
  const { needsOk, readsOk, refused } = options
  const isRefused = readsOk ? reply?.error : isRefusal(reply) || (needsOk && !reply?.ok)
  if (isRefused) throw new RequestFailure(200, '', { mess: refused, ...reply })
  return reply ?? {}
}

export const get = <T = Reply>(path: string, fields?: Fields, options?: RequestOptions) =>
  post<T>(path, fields, { ...options, method: 'GET' })

/** The result, or undefined on a failure that needn't be reported. */
export const quietly = <T>(work: Promise<T>): Promise<T | undefined> => work.catch(() => undefined)

/**
 * For requests that the user has not asked for: he hears of the end of his session, and of no other failure. Tells
 * whether they went through.
 */
export async function unasked(work: unknown): Promise<boolean> {
  try {
    await work
    return true
  } catch (failure) {
    if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
    return false
  }
}

/** The reply's `res`, or else the reply itself. */
export const recordOf = <T>(reply: { res?: unknown }): T => (reply.res ?? reply) as T

function clearErrorMarks(): void {
  for (const marked of document.querySelectorAll('.has-error')) marked.classList.remove('has-error')
}
