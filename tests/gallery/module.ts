/*
 * Sets up the log, an action and two services while the module loads, before any page is shown.
 * The log array comes first because all the callbacks push to it.
 */
import { html } from 'lit-html'
import { moduleActions } from '#layout/module-actions.ts'
import { addService } from '#lib/data/services.ts'
import type { Page } from '#lib/page/page.ts'

declare global {
  interface Window {
    moduleLog: unknown[]
  }
}

window.moduleLog = []
const log = (entry: unknown) => window.moduleLog.push(entry)

moduleActions.addDispRequest = log
moduleActions.addComplaint = undefined

// An entry from this one would show that a service started although its condition was false.
addService({ when: ({ sets }) => sets.system?.title === 'no such title', start: () => log('not needed') })
addService({
  when: ({ list }) => list.RemoteID,
  start(session) {
    log('started')
    session.onEnd(() => log('ended'))
  },
})

/** A module that offers actions to the frame, and logs their calls. */
export default { view: () => html`<p>Модуль</p>` } satisfies Page
