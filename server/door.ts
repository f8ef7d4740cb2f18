import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { json } from 'node:stream/consumers'
import type { PushMessage } from './engine/definition/definitions.ts'
import type { ApiParts } from './http/api.ts'
import { sendJson } from './http/reply.ts'

export interface RecordedRequest {
  method: string
  headers: IncomingHttpHeaders
  query: Record<string, string>
  /** Under the names as they were sent; a list where a name came more than once. */
  fields: Record<string, unknown>
}

export interface FixedReply {
  path: string
  status?: number
  body?: unknown
  headers?: Record<string, string>
  /** Milliseconds. */
  delay?: number
  /** 0: until the reset. */
  times?: number
}

/** What tests see of the stand-in and change in it. */
export class Door {
  private readonly requests = new Map<string, RecordedRequest[]>()
  private readonly nextReplies = new Map<string, FixedReply[]>()
  private readonly lastingReplies = new Map<string, FixedReply>()

  record(path: string, request: RecordedRequest) {
    this.requests.set(path, [...this.requestsTo(path), request])
  }

  requestsTo(path: string): RecordedRequest[] {
    return this.requests.get(path) ?? []
  }

  fix({ times = 1, ...reply }: FixedReply) {
    const next = this.nextReplies.get(reply.path) ?? []
    if (times === 0) this.lastingReplies.set(reply.path, reply)
    else this.nextReplies.set(reply.path, [...next, ...Array<FixedReply>(times).fill(reply)])
  }

  replyFor(path: string): FixedReply | undefined {
    return this.nextReplies.get(path)?.shift() ?? this.lastingReplies.get(path)
  }

  reset() {
    this.requests.clear()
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
  switch (`${request.method} ${url.pathname}`) {
    case 'POST /standin/reset':
      door.reset()
      firm.startAnew()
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
    default:
      return sendJson(response, 404, {})
  }
}
