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

addService({ when: ({ sets }) => sets.system?.title === 'no such title', start: () => log('not needed') })
addService({
  when: ({ list }) => list.RemoteID,
  start(session) {
    log('started')
    session.onEnd(() => log('ended'))
  },
})

/** Stands for a module that serves the frame, and logs what is asked of it. */
export default { view: () => html`<p>Модуль</p>` } satisfies Page
