/*
 * Starts the whole server on the loopback address and answers every HTTP request by the beginning
 * of its path. The modules are loaded first, then the firm is made from them, then the push
 * channel asks the firm about users and rights, and the outside pieces send through that channel.
 * Only after this does the HTTP server listen. Closing goes through the same parts and ends with
 * the HTTP server.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { version } from '../version.ts'
import { answerDoor, Door } from './door.ts'
import { merged } from './engine/definition/merged.ts'
import { Firm, type FirmOptions } from './engine/firm.ts'
import { mayHear } from './engine/rights.ts'
import { uidOfToken } from './engine/sessions.ts'
import { answerApi } from './http/api.ts'
import { clientFiles } from './http/client.ts'
import { portrait } from './http/portrait.ts'
import { send, sendFile, sendJson } from './http/reply.ts'
import { loadModules } from './modules.ts'
import { openOutsidePieces } from './outside/pieces.ts'
import { openPushChannel } from './push.ts'

export interface StandinOptions extends FirmOptions {
  /** 0: any free port. */
  port?: number
  /** Opens `/standin/…` to tests. */
  door?: boolean
  /** The folder of the built client. */
  dist?: string
  /**
   * Passed on to the client in its configuration.
   */
  debug?: boolean
}

export interface Standin {
  url: string
  port: number
  close(): Promise<void>
}

export async function startStandin(options: StandinOptions = {}): Promise<Standin> {
  // An explicit dist goes before the environment variable, and that before the folder dist.
  const { port = 0, dist = process.env.KORVIM_DIST ?? 'dist', debug = false } = options
  const modules = await loadModules()
  const firm = new Firm(modules, options)
  const channel = await openPushChannel(
    {
      // The rights and sessions are looked up in the firm at each call, so changes made after the
      // start count.
      uidOf: (token) => uidOfToken(firm, token),
      mayHear: (uid, message) => mayHear(firm, uid, message),
      heartbeat: () => modules.flatMap((module) => module.heartbeat?.(firm) ?? []),
    },
    port,
  )
  const outside = await openOutsidePieces(firm, channel.send)
  // Without a door, paths under /standin/ are looked up as client files like any other.
  const door = options.door ? new Door() : undefined
  const parts = { firm, channel, door }
  const clientFile = clientFiles(dist)

  const server = createServer((request, response) => {
    answer(request, response).catch((failure) => {
      console.error(failure)
      // Once the headers are out no other status can be sent, so a later failure is only logged.
      if (!response.headersSent)
        sendJson(response, 500, { title: 'Ошибка на сервере', mess: String(failure) })
    })
  })

  async function answer(request: IncomingMessage, response: ServerResponse) {
    // The origin comes from the Host header, so the configuration names the server by the address
    // under which the client opened it.
    const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
    if (url.pathname.startsWith('/api/')) return answerApi(parts, request, response, url)
    if (url.pathname.startsWith('/standin/') && door) return answerDoor(door, parts, request, response, url)
    if (url.pathname.startsWith('/outside/')) return outside.answer(request, response, url)
    if (url.pathname === '/config.js') return sendConfiguration(response, `${url.origin}/`)
    if (url.pathname.startsWith('/images/users/')) return sendFile(response, portrait(firm, url))
    // Compressing would cost every test worker a second.
    const file = await clientFile(url.pathname, door ? '' : String(request.headers['accept-encoding']))
    // The version tells which client was looked for in vain.
    if (!file) return sendJson(response, 404, { title: 'Страница не найдена', recomend: version })
    for (const [name, value] of Object.entries(file.headers)) response.setHeader(name, value)
    send(response, 200, file.bytes)
  }

  function sendConfiguration(response: ServerResponse, address: string) {
    const names = { ...outside.names(), backOfficeServers: address, helpCentreServers: address }
    const own = { server: address, debug, platform: 'browser', outside: names }
    // Every module may add its own part to the client's configuration.
    const configuration = merged([own, ...modules.map((module) => module.configuration ?? {})])
    response.setHeader('Content-Type', 'text/javascript; charset=utf-8')
    response.setHeader('Cache-Control', 'no-cache')
    // The script must set window.GConf first, since the code of the outside pieces follows it.
    send(response, 200, `window.GConf = ${JSON.stringify(configuration)}\n${outside.script}`)
  }

  await new Promise<void>((resolve, reject) => {
    // A taken port makes startStandin reject.
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  // Port 0 is replaced by the one the system chose, so it is read back here.
  const ownPort = (server.address() as AddressInfo).port
  return {
    url: `http://localhost:${ownPort}/`,
    port: ownPort,
    async close() {
      firm.close()
      channel.close()
      outside.close()
      // The callback of server.close waits for open connections, and a kept-alive one could hold
      // it up.
      server.closeAllConnections()
      // Resolves even if the server was closed before, because the error is passed to the same
      // callback.
      await new Promise((resolve) => server.close(resolve))
    },
  }
}
