import { GConf } from '../../../lib/config.ts'
import { anyOpen } from '../../../lib/dialog/layer.ts'
import { differenceOf, isVersion } from './compare.ts'

const folderIn = (address: string) => new URL(address).pathname.split('/')[1]

/** The folder of the web root that holds the client for a server's version; another one when the origin says so. */
async function folderFor(version: string): Promise<string | undefined> {
  const answer = await fetch(`/${version}`).catch(() => undefined)
  if (answer?.ok && folderIn(answer.url) === version) return version
  const { recomend } = (await answer?.json().catch(() => undefined)) ?? {}
  return isVersion(recomend) ? recomend : undefined
}

const isTyping = () =>
  document.activeElement instanceof HTMLElement &&
  document.activeElement.matches('input, textarea, [contenteditable]')

const hasWork = () => GConf.ConfBack || anyOpen() || isTyping()

/** Moves the window to the client that fits the server, unless the user is in the middle of something. */
export async function moveToClientOf(version: string): Promise<boolean> {
  const folder = isVersion(version) ? await folderFor(version) : undefined
  const isHere = folder === folderIn(location.href) || differenceOf(folder ?? '', GConf.ver ?? '') === 'same'
  if (!folder || isHere || hasWork()) return false
  location.replace(`/${folder}${location.hash}`)
  return true
}
