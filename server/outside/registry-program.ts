import type { AddressInfo } from 'node:net'
import { WebSocketServer } from 'ws'
import type { OutsidePiece } from './pieces.ts'

interface Message {
  cmd: string
  code?: string
}

const connected = {
  cmd: 'changeStatus',
  connect: true,
  info: { name: 'Испытательная лаборатория «Лифт-Эксперт»', number: 'RA.RU.21ЛЭ01' },
}

/** The program that holds the session with the registry: any key connects it. */
export async function registryProgram(): Promise<OutsidePiece> {
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  await new Promise((resolve) => server.once('listening', resolve))
  let isConnected = false
  server.on('connection', (window) => {
    window.on('message', (data) => {
      const { cmd, code }: Message = JSON.parse(String(data))
      if (cmd === 'connect') isConnected = Boolean(code)
      if (cmd === 'connect' || cmd === 'getStatus')
        window.send(JSON.stringify(isConnected ? connected : { cmd: 'changeStatus', connect: false }))
    })
  })
  return {
    names: () => ({ registryProgram: `ws://127.0.0.1:${(server.address() as AddressInfo).port}` }),
    close() {
      for (const window of server.clients) window.terminate()
      server.close()
    },
  }
}
