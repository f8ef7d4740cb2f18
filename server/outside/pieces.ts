import type { IncomingMessage, ServerResponse } from 'node:http'
import { Refusal } from '../engine/definition/definitions.ts'
import type { Firm } from '../engine/firm.ts'
import { readBody } from '../http/body.ts'
import type { SentRecord } from '../http/fields.ts'
import { send, sendJson, sendRefusal } from '../http/reply.ts'
import type { PushChannel } from '../push.ts'
import { chat } from './chat.ts'
import { exchange } from './exchange/exchange.ts'
import { labInfo } from './lab-info.ts'
import { registryProgram } from './registry-program.ts'
import { registryRelay } from './registry-relay/relay.ts'
import { remoteConsole } from './remote-console.ts'
import { scriptNamed } from './scripts.ts'
import { signature } from './signature.ts'
import { suggestions } from './suggestions/service.ts'
import { tiles } from './tiles.ts'

/** A stand-in for something outside the client and its server: a plug-in, a program, another service. */
export interface OutsidePiece {
  /** Its addresses and identifiers for the client's `config.js`. */
  names?: () => Record<string, string>
  /** Its answers under `/outside/`, by name. A text is sent as an SVG picture. */
  answers?: Record<string, (fields: SentRecord) => unknown>
  close?: () => void
}

/** The sync extension, and the push service's key for this client. */
const browser: OutsidePiece = { names: () => ({ syncExtension: 'korvim-sync', pushKey: 'standin' }) }

export async function openOutsidePieces(firm: Firm, push: PushChannel['send']) {
  const pieces: OutsidePiece[] = [
    browser,
    signature,
    labInfo,
    remoteConsole,
    suggestions,
    tiles,
    await chat(firm),
    await registryProgram(firm),
    await registryRelay(firm),
    await exchange(firm, push),
  ]
  const answers = new Map(pieces.flatMap((piece) => Object.entries(piece.answers ?? {})))

  async function answer(request: IncomingMessage, response: ServerResponse, url: URL) {
    const name = url.pathname.slice('/outside/'.length)
    if (/^[a-z-]+\.(js|html)$/.test(name)) return sendScript(response, name)
    const act = answers.get(name)
    if (!act) return sendJson(response, 404, {})
    const { fields } = await readBody(request)
    try {
      const said = act({ ...Object.fromEntries(url.searchParams), ...fields })
      if (typeof said !== 'string') return sendJson(response, 200, said)
      response.setHeader('Content-Type', 'image/svg+xml')
      send(response, 200, said)
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure
      sendRefusal(response, failure)
    }
  }

  return {
    answer,
    names: (): Record<string, string> => Object.assign({}, ...pieces.map((piece) => piece.names?.())),
    /** Runs in the page before the client, and provides what a browser with the extension, or a phone, would have. */
    script: scriptNamed('machine.js'),
    close() {
      for (const piece of pieces) piece.close?.()
    },
  }
}

function sendScript(response: ServerResponse, name: string) {
  response.setHeader('Content-Type', `text/${name.endsWith('.js') ? 'javascript' : 'html'}; charset=utf-8`)
  send(response, 200, scriptNamed(name))
}
