import { GConf } from '../config.ts'
import { fromJson } from '../text/json.ts'
import type { Visit } from '../visit.ts'
import { type Fields, jsonBody, multipart, urlEncoded } from './fields.ts'

export interface SessionHeaders extends Record<string, string> {
  Lang: string
  Out: string
}

/** Sent with every request; during a session also `uid`, `token` and `TokenID`. */
export const header: SessionHeaders = { Lang: 'ru', Out: 'json' }

/** The same headers for a JSON message, which has the ids as numbers. */
export const headerRecord = () => ({ ...header, uid: Number(header.uid), TokenID: Number(header.TokenID) })

/** The server in use: its base address and the base of its API. */
export const connection = { url: '', apiurl: '' }

export function useServer(address: string): void {
  GConf.server = address
  connection.url = address
  connection.apiurl = `${address}api/`
}

/** The fields that the core reads in replies; each path has its own besides. */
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

/**
 * Whether a reply is a refusal: it has an `error`, a false `ok`, or is just `false`. A reply without `ok` isn't one.
 */
export const isRefusal = (reply: Reply | false | null | undefined) =>
  reply === false || Boolean(reply?.error) || Number(reply?.ok ?? 1) === 0

/** Checks the reply to a change: here `null` counts as a refusal too. */
export function accepted<T extends Reply>(reply: T | null): T {
  if (!reply || isRefusal(reply) || reply.res === false) throw new RequestFailure(200, '', reply || {})
  return reply
}

/**
 * A record in a list. Records with fields of their own are declared as `type`, not `interface`: only then do they fit
 * where a `Row` is expected.
 */
export type Row = { id: number | string; [field: string]: unknown }

/** A request that failed or was refused; status 0 means that no reply came. */
export class RequestFailure extends Error {
  status: number
  text: string
  reply?: Reply
  /** The token that the request was sent with. The reply may arrive after the next sign-in. */
  token?: string
  /** The form whose submission failed. */
  form?: HTMLFormElement
  /** The request was to change something. Without an answer it is unknown whether it did. */
  isChange?: boolean

  constructor(status: number, text: string, reply?: Reply, token?: string) {
    super(reply?.mess || reply?.title || text)
    this.status = status
    this.text = text
    this.reply = reply
    this.token = token
  }
}

/** The server no longer accepts the session. Only the common reporter may handle such a failure. */
export const isSessionEnd = (failure: unknown): boolean =>
  failure instanceof RequestFailure && [401, 419].includes(failure.status)

/** Marks a failed request as one that was to change something, unless it says otherwise itself. */
export function ofChange<T>(failure: T): T {
  if (failure instanceof RequestFailure) failure.isChange ??= true
  return failure
}

export interface RequestOptions {
  /** When the visit ends, the promise never settles. */
  visit?: Visit
  as?: 'form' | 'multipart' | 'json'
  method?: 'POST' | 'GET'
  headers?: Record<string, string>
  /** The request goes on when the window is closed, as a sign-out must. */
  keepalive?: boolean
  /** The longest wait for the answer, in milliseconds. Files and long texts have no limit. */
  limit?: number
  /**
   * The `uid` of the user who made the change. If he is signed out, the request waits for his next sign-in, and fails
   * if somebody else signs in.
   */
  by?: string
  /**
   * The request changes something, so after a lost answer the user is told to look before he repeats it. Forms,
   * questions and actions over rows set this by default.
   */
  isChange?: boolean
  /** The message for a refusal without one. */
  refused?: string
  /** A reply without `ok` is a refusal. */
  needsOk?: boolean
  /** The caller handles a false `ok` itself. */
  readsOk?: boolean
}

const usualLimit = 60_000

/** For requests that are only answered when long work is done. */
export const longWork = { limit: Number.POSITIVE_INFINITY }

const longText = 100_000

/** Files take long to send, and so do pictures sent as text. */
const isLong = (body: FormData | URLSearchParams | Blob) =>
  !(body instanceof Blob) &&
  [...body.values()].some((value) => value instanceof Blob || value.length > longText)

const isReason = (error: unknown): error is string =>
  typeof error === 'string' && /\p{L}/u.test(error) && error !== 'true'

/** Parses a reply. Normalises two variants: `error` with the reason as its text, and `rows` that are null. */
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

/** Continues the requests that have waited for a sign-in. */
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
  // A request without a session must not end the next one when it is refused.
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

/** The whole answer must arrive in time. */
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

/** Sends a request and returns the reply as it came, even a refusal. */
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
 * Sends a request and returns the reply, `{}` for `null`. Throws a `RequestFailure` for a refusal too. If nobody
 * catches it, the common reporter tells the user.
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

/** The result, or undefined after a failure that nobody needs to hear of. */
export const quietly = <T>(work: Promise<T>): Promise<T | undefined> => work.catch(() => undefined)

/**
 * For requests that the user didn't ask for: he only hears of the end of his session. False when the request failed.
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
