/*
 * Starts the services that surround the pages. The first call adds the tool button and the user
 * menu entries and connects the listeners for versions, push commands and the device; later calls
 * only subscribe the new visit to push messages. Connection and search are imported for their side
 * effects and set themselves up on loading.
 */
import { html } from 'lit-html'
import './connection.ts'
import './search.ts'
import { serverVersion } from '#lib/data/commands.ts'
import { data, settingsTaken } from '#lib/data/settings.ts'
import { whenDeviceReady } from '#lib/device/phone.ts'
import { addToFrame } from '#lib/page/frame.ts'
import { commands } from '#lib/server/push/push.ts'
import type { Visit } from '#lib/visit.ts'
import { atsAction } from './calls.ts'
import { feedback, scan } from './names.ts'
import { onDeviceReady, subscribeLater } from './push-messages.ts'
import { resumeSupport, start as startSupport } from './support.ts'
import { about, checkVersion } from './version/check.ts'

/**
 * Returns a view, not a template, so the frame can render the entry again at each redraw.
 */
const menuEntry = (icon: string, label: string, act: () => unknown) => () =>
  html`<li>
  <button type="button" class="dropdown-item" @click=${act}><i class="fa-fw ${icon}" aria-hidden="true"></i> ${label}</button>
</li>`

/**
 * Without a version in the settings there is nothing to compare, and the check is skipped.
 */
const checkKnownVersion = () => {
  const version = data.sets.system?.version
  if (version) checkVersion(version)
}

function startOnce(): void {
  addToFrame({
    place: 'tools',
    view: () => html`<button type="button" class="btn btn-icon" title="Сканировать QR код" aria-label="Сканировать QR код" @click=${scan}>
      <i class="fas fa-qrcode" aria-hidden="true"></i>
    </button>`,
  })
  addToFrame({
    place: 'userMenu',
    order: 10,
    view: menuEntry('fas fa-headset', 'Техническая поддержка', startSupport),
  })
  addToFrame({
    place: 'userMenu',
    order: 11,
    view: menuEntry('fas fa-lightbulb', 'Предложить улучшение', feedback),
  })
  addToFrame({ place: 'userMenu', order: 12, view: menuEntry('fas fa-circle-info', 'О программе', about) })
  // Adds the handler to the shared table of push commands under the name `atsAction`.
  Object.assign(commands, { atsAction })
  settingsTaken.on(checkKnownVersion)
  serverVersion.on(checkVersion)
  // Settings that arrived before the listener was added are checked here.
  checkKnownVersion()
  whenDeviceReady(onDeviceReady)
  resumeSupport()
}

let isStarted = false

/** The services around the pages: search, calls, versions, push messages, support. */
export function startServices(visit: Visit): void {
  // A second run would double the menu entries and listeners.
  if (!isStarted) startOnce()
  isStarted = true
  subscribeLater(visit)
}
