/*
 * Connects the device to push messages: the browser build starts messaging and may subscribe with
 * a token, the phone follows links into the app. `onDeviceReady` has to set `pusher.available`
 * before `subscribe` does anything. Open windows agree through marks in `localStorage` on which of
 * them shows a message. A refused permission puts a link among the frame's warnings that tries
 * again.
 */
import { html, nothing } from 'lit-html'
import {
  type CloudMessage,
  mayNotify,
  pushToken,
  showNotification,
  startMessaging,
} from '#lib/device/messaging.ts'
import { devicePlatform, followPhoneLinks } from '#lib/device/phone.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { remember } from '#lib/preference.ts'
import { header, post, quietly } from '#lib/server/request.ts'
import { protectedStore } from '#lib/session/store.ts'
import { rand } from '#lib/text/random.ts'
import type { Visit } from '#lib/visit.ts'

const mark = 'push_mess_'
const marksLast = 6 * 60 * 60 * 1000
const pauseBeforeSubscription = 5000

export const pusher = { available: false, subscribe }

let isRefused = false

/** Messages of the push service in the browser build, links into the app on the phone. */
export async function onDeviceReady(): Promise<void> {
  // A failed start counts as unavailable, and `subscribe` then returns at once.
  if (devicePlatform() === 'browser') pusher.available = await startMessaging(showOnce).catch(() => false)
  else if (devicePlatform())
    followPhoneLinks('openPage', (hash) => {
      location.hash = hash
    })
}

async function subscribe(): Promise<void> {
  if (!pusher.available) return
  // An error while asking counts as a refusal. The redraw shows the warning, or takes it away
  // after a later consent.
  isRefused = !(await mayNotify().catch(() => false))
  redrawFrame()
  if (isRefused) return
  const token = await pushToken().catch(() => undefined)
  if (token && header.token) await quietly(post('system/users/pusher', { subscribe: `push:::KV:::${token}` }))
  else console.warn('Не удалось получить токен.')
}

function forgetOldMarks(): void {
  // A mark's value is the time it was set. One from 12:00 is removed by the first message shown
  // after 18:00. A value that isn't a number compares as false and stays.
  const isOld = (key: string) => Number(localStorage.getItem(key)) < Date.now() - marksLast
  for (const key of Object.keys(localStorage))
    if (key.startsWith(mark) && isOld(key)) localStorage.removeItem(key)
}

/** Every open window gets the message; the first one to take it shows it. */
function showOnce({ id, notification, data }: CloudMessage): void {
  // Runs under a lock named after the message, so two windows can't both find the mark missing.
  // The mark is set before the notification is shown.
  const take = () => {
    if (localStorage.getItem(mark + id)) return
    remember(localStorage, mark + id, String(Date.now()))
    forgetOldMarks()
    // Where both have a field, the one from `data` wins.
    const fields = { ...notification, ...data }
    showNotification(fields.title ?? '', fields)
  }
  // The random delay spreads the windows out, so they don't all ask for the lock at the same
  // moment.
  setTimeout(() => navigator.locks.request(mark + id, take).catch(console.warn), rand(11, 3000))
}

addToFrame({
  place: 'warnings',
  view: () =>
    isRefused
      ? html`<a id="getAvailablePusher" class="dropdown-item notLink" href="#" @click=${subscribe}
          >Не удалось получить разрешение на показ уведомлений.</a
        >`
      : nothing,
})

/** Registers this browser for push messages, except in a "log in as" session. */
export function subscribeLater(visit: Visit): void {
  if (!protectedStore.get('erm_admin_l')) visit.after(pauseBeforeSubscription, subscribe)
}
