/*
 * Lets tests steer and inspect the running server. `Door` holds its state in memory: recorded
 * requests and prepared replies by path, and a set of unknown names. `answerDoor` turns requests
 * under `/standin/` into calls on the door, the firm and the push channel. A reset clears the door
 * and takes the firm back to its samples.
 */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { json } from 'node:stream/consumers'
import type { PushMessage } from './engine/definition/definitions.ts'
import { type Grant, grant, storedRights } from './engine/rights.ts'
import { unknownIn } from './engine/routes.ts'
import type { ApiParts } from './http/api.ts'
import { nested } from './http/fields.ts'
import { send, sendJson } from './http/reply.ts'

export interface RecordedRequest {
  method: string
  headers: IncomingHttpHeaders
  query: Record<string, string>
  /** With the names as they were sent; a list where a name was sent several times. */
  fields: Record<string, unknown>
}

export interface FixedReply {
  path: string
  status?: number
  body?: unknown
  headers?: Record<string, string>
  /** 0: for all requests until the reset. */
  times?: number
}

/** What tests can see and change in the stand-in. */
export class Door {
  private readonly requests = new Map<string, RecordedRequest[]>()
  private readonly nextReplies = new Map<string, FixedReply[]>()
  private readonly lastingReplies = new Map<string, FixedReply>()
  private readonly unknown = new Set<string>()

  record(path: string, request: RecordedRequest) {
    // Stores a new array, so a list that `requestsTo` gave earlier doesn't grow.
    this.requests.set(path, [...this.requestsTo(path), request])
  }

  requestsTo(path: string): RecordedRequest[] {
    return this.requests.get(path) ?? []
  }

  noteUnknown(descriptions: string[]) {
    for (const description of descriptions) this.unknown.add(description)
  }

  /** The unknown paths, fields and the like since the last call of this function. */
  takeUnknown(): string[] {
    // Copied first, because `clear` empties the set itself.
    const unknown = [...this.unknown]
    this.unknown.clear()
    return unknown
  }

  /**
   * Queues the reply behind those already waiting for the path: `times: 2` serves two calls of
   * `replyFor`, and without `times` it serves one. With 0 it replaces the path's lasting reply and
   * leaves the queue alone.
   */
  fix({ times = 1, ...reply }: FixedReply) {
    const next = this.nextReplies.get(reply.path) ?? []
    if (times === 0) this.lastingReplies.set(reply.path, reply)
    else this.nextReplies.set(reply.path, [...next, ...Array<FixedReply>(times).fill(reply)])
  }

  /**
   * Stays true when the queued replies are used up, since an emptied queue keeps its key until
   * `reset`.
   */
  wasFixed(path: string): boolean {
    return this.nextReplies.has(path) || this.lastingReplies.has(path)
  }

  /**
   * Takes the oldest queued reply out of the queue. The lasting reply answers only when none is
   * queued, and undefined means that nothing is prepared.
   */
  replyFor(path: string): FixedReply | undefined {
    return this.nextReplies.get(path)?.shift() ?? this.lastingReplies.get(path)
  }

  reset() {
    this.requests.clear()
    this.unknown.clear()
    this.nextReplies.clear()
    this.lastingReplies.clear()
  }
}

export interface PushOrder {
  message: PushMessage
  uid?: number
}

/** One request under `/standin/`. */
export async function answerDoor(
  door: Door,
  { firm, channel }: Pick<ApiParts, 'firm' | 'channel'>,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  // The method is part of the key, so a GET to a POST path ends in the 404. The query is not, as
  // `pathname` leaves it out.
  switch (`${request.method} ${url.pathname}`) {
    case 'POST /standin/reset':
      door.reset()
      firm.reset()
      return sendJson(response, 200, {})
    case 'POST /standin/push': {
      const { message, uid } = (await json(request)) as PushOrder
      channel.send(message, uid)
      return sendJson(response, 200, {})
    }
    case 'GET /standin/requests':
      return sendJson(response, 200, door.requestsTo(url.searchParams.get('path') ?? ''))
    case 'POST /standin/reply':
      door.fix((await json(request)) as FixedReply)
      return sendJson(response, 200, {})
    case 'GET /standin/blank':
      response.setHeader('Content-Type', 'text/html')
      // The empty icon keeps the browser from requesting a favicon from the server.
      return send(response, 200, '<link rel="icon" href="data:,">')
    case 'POST /standin/unknown':
      return sendJson(response, 200, door.takeUnknown())
    case 'POST /standin/form': {
      const { path, names } = (await json(request)) as { path: string; names: string[] }
      // The form is checked by its names alone, so each gets an empty value.
      const fields = nested(names.map((name) => [name, '']))
      if (firm.routes.has(path)) door.noteUnknown(unknownIn({ path, fields, firm }))
      return sendJson(response, 200, {})
    }
    case 'POST /standin/grant': {
      const { uid, ...change } = (await json(request)) as Grant & { uid: number }
      // Tests only whether there is an entry for the method, whatever its value.
      const isGranted = change.method in storedRights(firm, { to: 'u', id: uid }).access
      // Sub-rights for a method without an entry take two grants: first without `rx`, then the
      // whole change. The reply holds the result of the second.
      if (change.rx && change.access >= 0 && !isGranted)
        grant(firm, { to: 'u', id: uid }, { ...change, rx: undefined })
      return sendJson(response, 200, grant(firm, { to: 'u', id: uid }, change))
    }
    default:
      return sendJson(response, 404, {})
  }
}
