import type { Page, WebSocketRoute } from '@playwright/test'
import { expect, signIn } from '../korvim.ts'
import { button, question, row } from '../locators.ts'

export const icon = (page: Page) => page.locator('.korvim-fgis-sync i')

export const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click()

export const tick = (page: Page, which: number | string | RegExp) =>
  row(page, which).getByRole('checkbox').check()

/** Opens the page and connects it through the extension's key. */
export async function openConnected(page: Page) {
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  await icon(page).click()
  await expect(question(page)).toContainText('Подключено!')
  await button(question(page), 'ОК').click()
}

/** Stands between the client and the stand-in's program. Messages named in `held` don't reach the program. */
export async function watchProgram(page: Page, held: string[] = []) {
  const configuration = await (await page.request.get('/config.js')).text()
  const port = /"registryProgram":"ws:[^"]*:(\d+)"/.exec(configuration)?.[1]
  const sent: Record<string, unknown>[] = []
  const sockets: WebSocketRoute[] = []
  await page.routeWebSocket(
    (url) => url.port === port,
    (socket) => {
      sockets.push(socket)
      const program = socket.connectToServer()
      socket.onMessage((frame) => {
        const command = JSON.parse(String(frame))
        sent.push(command)
        if (!held.includes(command.cmd)) program.send(frame)
      })
    },
  )
  return {
    sockets,
    sent: (cmd: string) => sent.filter((command) => command.cmd === cmd),
    say: (message: object | string) =>
      sockets.at(-1)?.send(typeof message === 'string' ? message : JSON.stringify(message)),
    quit: () => sockets.at(-1)?.close(),
  }
}
