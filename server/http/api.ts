/*
 * Answers one API request from its headers to its reply. The body and the query are merged into
 * fields, the door, if there is one, records the request and may supply a fixed reply, and then
 * the session and the right are checked before the route's handler runs. A Refusal thrown by the
 * check or the handler becomes a reply; any other failure goes on to the caller.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Door, FixedReply } from '../door.ts'
import { FileReply, Refusal } from '../engine/definition/definitions.ts'
import type { Firm } from '../engine/firm.ts'
import { noteAction } from '../engine/history.ts'
import { runJob } from '../engine/jobs.ts'
import { demandRight } from '../engine/rights.ts'
import { unknownIn } from '../engine/routes.ts'
import { uidOfToken } from '../engine/sessions.ts'
import type { PushChannel } from '../push.ts'
import { readBody } from './body.ts'
import { nested } from './fields.ts'
import { send, sendFile, sendJson, sendRefusal } from './reply.ts'

export interface ApiParts {
  firm: Firm
  channel: PushChannel
  door?: Door
}

/** One request under `/api/`. */
export async function answerApi(
  parts: ApiParts,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  // Set before any reply is sent, so that refusals and errors carry these headers too.
  allowOtherOrigins(request, response)
  // A browser's preflight request carries no token and must be answered before the session check.
  if (request.method === 'OPTIONS') return send(response, 204)
  // `/api/orders/list/` gives `orders/list`, the form in which routes are keyed.
  const path = url.pathname.slice('/api/'.length).replace(/\/$/, '')
  const body = await readBody(request)
  const { firm, channel, door } = parts
  const route = firm.routes.get(path)
  // On equal names the body wins over the query; nested fields are replaced whole, not merged.
  const fields = { ...nested(url.searchParams), ...body.fields }

  // Recorded before the checks, so requests that end in 401 or 404 are recorded as well.
  door?.record(path, {
    method: request.method ?? '',
    headers: request.headers,
    query: Object.fromEntries(url.searchParams),
    fields: body.written,
  })
  const fixed = door?.replyFor(path)
  // A test may invent a path by fixing its reply.
  if (route || !door?.wasFixed(path)) door?.noteUnknown(unknownIn({ path, fields, firm }))
  // A fixed reply needs neither a route nor a session.
  if (fixed) return sendFixed(response, fixed)

  const token = String(request.headers.token ?? '')
  const uid = uidOfToken(firm, token)
  if (!route) return sendJson(response, 404, { title: 'Сервер не знает этого запроса', mess: path })
  if (!uid && route.needs !== 'nothing')
    return sendJson(response, 401, { title: 'Необходимо авторизоваться' })

  // Remembered before the handler runs: a job may outlive a reset of the firm, and its later
  // messages are then dropped.
  const { resets } = firm
  const push = channel.send
  try {
    if (route.needs === 'right') demandRight({ firm, uid, path })
    const answer = await route.handle({
      path,
      fields,
      files: body.files,
      isMultipart: body.isMultipart,
      uid,
      token,
      userAgent: request.headers['user-agent'],
      firm,
      origin: `http://${request.headers.host}`,
      remoteId: channel.remoteId,
      push,
      job: (job) => runJob(job, (message) => firm.resets === resets && push(message, uid)),
    })
    // Reached only when the handler did not throw, so refused actions are not noted.
    if (route.needs === 'right') noteAction({ firm, uid, path, fields })
    if (answer instanceof FileReply) sendFile(response, answer)
    else sendJson(response, 200, answer ?? {})
  } catch (failure) {
    if (!(failure instanceof Refusal)) throw failure
    sendRefusal(response, failure)
  }
}

/**
 * A text is sent as it is, anything else as JSON.
 */
function sendFixed(response: ServerResponse, { status = 200, body = {}, headers }: FixedReply) {
  for (const [name, value] of Object.entries(headers ?? {})) response.setHeader(name, value)
  if (typeof body === 'string') send(response, status, body)
  else sendJson(response, status, body)
}

function allowOtherOrigins(request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*')
  response.setHeader('Access-Control-Allow-Headers', 'Lang, Out, uid, token, TokenID, Content-Type')
  response.setHeader('Access-Control-Expose-Headers', 'FileName, error-title, error-mess')
  response.setHeader('Access-Control-Max-Age', '86400')
}
