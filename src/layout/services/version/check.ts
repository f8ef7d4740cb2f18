/*
 * Reacts to the server's version when it differs from the client's. An incompatible client is
 * moved to a fitting one, or the page is blocked with an error. A differing patch number also
 * tries the move, then offers an update after one second and puts a sign in the corner after two.
 * The sign opens the dialog with both versions.
 */
import { html, nothing } from 'lit-html'
import '../../../assets/styles/frame/version.css'
import { GConf, outside } from '#lib/config.ts'
import { ask, isAsking, type Question, tell } from '#lib/dialog/question.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { session } from '#lib/session/session.ts'
import { type Difference, differenceOf } from './compare.ts'
import { moveToClientOf } from './folder.ts'
import { updateClient } from './update.ts'

/**
 * The form and its styles are loaded when the dialog is first asked for.
 */
export const about = async () => (await import('./about.ts')).aboutForm.open()

const pauseBeforeQuestion = 1000
const pauseBeforeSign = 2000
const wasOffered = 'notCorrectVersion'

/**
 * What the corner sign shows. The view reads it at each redraw, so a change has to be followed by
 * `redrawFrame`.
 */
const shown = { difference: 'same' as Difference }

addToFrame({
  place: 'corner',
  view: () =>
    shown.difference === 'same'
      ? nothing
      : html`<button
          type="button"
          class="btn btn-icon notLink"
          title="Версия сервера отличается от версии клиента!"
          aria-label="Версия сервера отличается от версии клиента!"
          @click=${about}
        >
          ${
            shown.difference === 'serverNewer'
              ? html`<i class="fas fa-exclamation-circle fa-2x text-danger blink-1" aria-hidden="true"></i>`
              : html`<i class="fas fa-server fa-2x text-warning" aria-hidden="true"></i>`
          }
        </button>`,
})

const later = { id: 'later', label: 'Позже', icon: 'fas fa-times' }
const update = { id: 'update', label: 'Обновить сейчас', icon: 'fas fa-sync' }

/**
 * A browser gets no update button, just an acknowledgement. Without a download page `nothing`
 * leaves the `href` attribute out.
 */
const clientIsOld = (): Question => ({
  title: 'Ваша клиентская версия устарела',
  text: 'Для корректной работы рекомендуется обновить Ваше приложение.',
  buttons: GConf.platform === 'browser' ? [{ id: 'ok', label: '- OK -' }] : [update, later],
  footer: html`<a href=${outside('downloadPage') || nothing} target="_blank" rel="noopener">Скачать с сайта Korvim</a>`,
})

/**
 * Only an administrator is offered the update; others can just put it off.
 */
const serverIsOld = (): Question => ({
  title: 'Ваша серверная версия устарела',
  text: session.user.adm
    ? 'Для корректной работы обновите Korvim.'
    : 'Для корректной работы попросите администратора обновить Korvim.',
  buttons: session.user.adm ? [update, later] : [later],
})

/**
 * A newer client means the server has to be updated, which is done on the settings page. Otherwise
 * the client is the old one.
 */
function startUpdate(difference: Difference): void {
  if (difference === 'clientNewer') location.hash = '#/system/settings?core=update'
  else if (GConf.platform === 'android') updateClient()
  else window.open(outside('downloadPage'), '_blank', 'noopener')
}

/** Offered once in a window, and not at all while another question is open. */
async function offerUpdate(difference: Difference): Promise<void> {
  if (sessionStorage.getItem(wasOffered)) return
  // Marked before the check for an open question, so a question on screen at that moment uses up
  // the offer for this window.
  sessionStorage.setItem(wasOffered, '1')
  if (isAsking()) return
  const question = difference === 'serverNewer' ? clientIsOld() : serverIsOld()
  const answer = await ask({ icon: 'warning', cross: true, focus: false, ...question })
  if (answer?.button === 'update') startUpdate(difference)
}

function refuse(): void {
  // The class doubles as a mark that the error was already shown, so repeated checks don't stack
  // messages.
  if (document.body.classList.contains('is-incompatible')) return
  document.body.classList.add('is-incompatible')
  tell('error', 'Обновите Korvim!', 'Данная клиентская версия не совместима с серверной частью.')
}

/** Compares the server's version with the client's; false when the client cannot work with the server. */
export function checkVersion(version: string): false | undefined {
  const difference = differenceOf(version, GConf.ver ?? '')
  // Versions without a third part can't be compared and are passed over.
  if (!difference) return
  // Called before the test for `same`, because it also ends an earlier move that is still waiting
  // for unsaved work.
  const moving = moveToClientOf(version)
  if (difference === 'other') {
    // The promise gives true also when the move is merely put off until work is saved, so the page
    // isn't blocked in that case.
    moving.then((isMoving) => isMoving || refuse())
    return false
  }
  if (difference === 'same') return
  setTimeout(offerUpdate, pauseBeforeQuestion, difference)
  setTimeout(() => {
    shown.difference = difference
    redrawFrame()
  }, pauseBeforeSign)
}
