/*
 * Runs a small HTTP server on the local machine that takes relay requests from a page and answers
 * them from the registry code. A request's body is read into fields, checked for version and key,
 * and passed on by type and path. Results and refusals both go back as JSON.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Refusal } from '../../engine/definition/definitions.ts'
import type { Firm } from '../../engine/firm.ts'
import { readBody } from '../../http/body.ts'
import { listOf, recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import { send, sendJson } from '../../http/reply.ts'
import type { OutsidePiece } from '../pieces.ts'
import { sampleKey, sampleToken } from './key.ts'
import { askRegistry } from './registry.ts'

const format = '18'

function forward(firm: Firm, { headers, type, url, data, key, vers }: SentRecord): unknown {
  if (vers !== format) throw new Refusal(403, { mess: 'Неизвестная версия запроса' })
  // The key check comes before the header check, since here the key travels in the body. It
  // answers true or false instead of refusing.
  if (type === 'CHECK_KEY') return key === sampleToken
  if (!listOf(headers).includes(`Authorization: Bearer ${sampleToken}`)) throw new Refusal(401, {})
  return askRegistry(firm, textOf(type), textOf(url), recordOf(data))
}

/** The relay on the user's machine, on an origin of its own, with the registry behind it. */
export async function registryRelay(firm: Firm): Promise<OutsidePiece> {
  async function answer(request: IncomingMessage, response: ServerResponse) {
    // Set before anything can fail, so that a page on another origin can read the error replies
    // too.
    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', 'Content-Type')
    // Browsers send this preflight before a cross-origin request with a JSON content type; it has
    // to succeed without a body.
    if (request.method === 'OPTIONS') return send(response, 204)
    try {
      if (request.url !== '/api.php') throw new Refusal(404, {})
      sendJson(response, 200, forward(firm, (await readBody(request)).fields))
    } catch (failure) {
      if (failure instanceof Refusal) sendJson(response, failure.status, failure.reply)
      else sendJson(response, 500, { mess: String(failure) })
    }
  }

  const server = createServer(answer)
  // Port 0 lets the system pick a free port. The wait is needed because `address()` has no port to
  // give until the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  return {
    names: () => ({
      registryRelay: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
      sampleRegistryKey: sampleKey,
    }),
    close() {
      // `close` alone would wait for connections that are still active.
      server.closeAllConnections()
      server.close()
    },
  }
}
