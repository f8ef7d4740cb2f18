import { GConf } from '../../../lib/config.ts'
import { anyOpen } from '../../../lib/dialog/layer.ts'
import { differenceOf, isVersion } from './compare.ts'

/** The folder of the web root that holds the client for a server's version; another one when the origin says so. */
async function folderFor(version: string): Promise<string | undefined> {
  const answer = await fetch(`/${version}`).catch(() => undefined)
  if (answer?.ok) return version
  const { recomend } = (await answer?.json().catch(() => undefined)) ?? {}
  return isVersion(recomend) ? recomend : undefined
}

const isTyping = () =>
  document.activeElement instanceof HTMLElement &&
  document.activeElement.matches('input, textarea, [contenteditable]')

const hasWork = () => GConf.ConfBack || anyOpen() || isTyping()

const shownFolder = () => location.pathname.replace(/^\/|\/$/g, '')

/** Moves the window to the client that fits the server, unless the user is in the middle of something. */
export async function moveToClientOf(version: string): Promise<void> {
  if (!isVersion(version)) return
  const folder = await folderFor(version)
  if (!folder || folder === shownFolder() || differenceOf(folder, GConf.ver ?? '') === 'same') return
  if (!hasWork()) location.assign(`/${folder}${location.hash}`)
}
