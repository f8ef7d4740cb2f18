import { GConf } from '#lib/config.ts'
import { anyOpen } from '#lib/dialog/layer.ts'
import { showNotice } from '#lib/dialog/notice.ts'
import { isWindowHeld, isWorthKeeping } from '#lib/unsaved.ts'
import { Visit } from '#lib/visit.ts'
import { differenceOf, isVersion } from './compare.ts'

const folderIn = (address: string) => new URL(address).pathname.split('/')[1]

/** The folder of the web root with the client for a server's version, or the one that the site recommends instead. */
async function folderFor(version: string): Promise<string | undefined> {
  const answer = await fetch(`/${version}`).catch(() => undefined)
  if (answer?.ok && folderIn(answer.url) === version) return version
  const { recomend } = (await answer?.json().catch(() => undefined)) ?? {}
  return isVersion(recomend) ? recomend : undefined
}

const hasWork = () => isWindowHeld() || isWorthKeeping() || anyOpen()

const pauseBetweenLooks = 1000
let waiting = new Visit()

/**
 * Moves the window to the client that fits the server; false when there is none. Unsaved work stays on screen: the
 * move follows once it is saved or given up.
 */
export async function moveToClientOf(version: string): Promise<boolean> {
  const folder = isVersion(version) ? await folderFor(version) : undefined
  waiting.end()
  const isHere = folder === folderIn(location.href) || differenceOf(folder ?? '', GConf.ver ?? '') === 'same'
  if (!folder || isHere) return false
  const move = () => location.replace(`/${folder}${location.hash}`)
  if (hasWork()) moveLater(move)
  else move()
  return true
}

function moveLater(move: () => void): void {
  const visit = new Visit()
  waiting = visit
  const notice = showNotice({
    position: 'bottomLeft',
    div: '<div class="alert alert-info"><i class="fas fa-sync alert-icon" aria-hidden="true"></i><div class="alert-title">На сервере новая версия</div><div class="alert-message">Закончите и сохраните работу: после этого страница обновится сама.</div></div>',
  })
  visit.onEnd(notice.close)
  visit.every(pauseBetweenLooks, () => {
    if (hasWork()) return
    visit.end()
    move()
  })
}
