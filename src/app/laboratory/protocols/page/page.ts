/*
 * The page of a single protocol. On entering, `init` loads the record or has it created, wraps it
 * in an `OpenProtocol` and a `ProtocolPage`, and draws it; from then on each `changed` signal
 * draws it again. A load works on an inner visit of its own, so a retry or an outdated protocol
 * can end that visit and start over in the same element while the page stays open.
 */
import { html, render } from 'lit-html'
import { ChangeTitle, goBack } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import { isNavigating } from '#lib/routes.ts'
import { isSessionEnd, post } from '#lib/server/request.ts'
import { isAdministrator } from '#lib/session/session.ts'
import type { Visit } from '#lib/visit.ts'
import { OpenProtocol } from '../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../record.ts'
import { create } from './create.ts'
import { ProtocolPage } from './protocol-page.ts'
import { description, drawProtocol } from './view.ts'
import './protocol.css'

const journal = '#/laboratory/protocols'

export default {
  title: 'Протокол',
  description,
  icon: 'fas fa-file-lines',
  crumbs: [{ a: journal, n: 'Протоколы' }],
  view: () => html`<div class="protocol"></div>`,
  enter: (visit, page) => init(visit, page.querySelector<HTMLElement>('.protocol')!),
} satisfies Page

async function init(pageVisit: Visit, element: HTMLElement): Promise<void> {
  const visit = pageVisit.inner()
  // The old visit has to end before `init` opens the next one, or two protocols would serve one
  // element. The title's status and actions belong to the old load and are cleared with it.
  const again = () => {
    visit.end()
    ChangeTitle({ status: undefined, actions: undefined }, pageVisit)
    return init(pageVisit, element)
  }
  render(loadingState, element)
  const record = await recordOf(visit).catch((failure) => {
    render(failedState('Не удалось загрузить протокол', again), element)
    // `replace` keeps the address that failed out of the browser's history. When the session has
    // ended, the page stays as it is, with its offer to try again.
    if (!isSessionEnd(failure)) location.replace(journal)
    throw failure
  })
  // Leaving the page closes the question, too.
  if (!record) return isNavigating() ? undefined : goBack(journal)
  const protocol = new OpenProtocol(record, visit)
  protocol.outdated.on(again, visit)
  const page = new ProtocolPage(protocol, element)
  protocol.changed.on(() => drawProtocol(page, pageVisit), visit)
  drawProtocol(page, pageVisit)
  // The module is loaded for administrators only, and drawing doesn't wait for it.
  if (isAdministrator()) import('../fix-up/walks.ts').then(({ offerFixUp }) => offerFixUp(protocol))
}

/** The protocol of the address; one that doesn't exist yet is created, unless the user declines. */
async function recordOf(visit: Visit): Promise<Partial<ProtocolRecord> | undefined> {
  // An address without an id asks with 0. A reply without a record's id leads to `create`, which
  // also gets the planned date if the reply has one.
  const id = visit.params.id ?? 0
  const reply = await post<{ res?: Partial<ProtocolRecord> & { plandat?: string | null } }>(
    `${protocols}/info`,
    { id },
    { visit },
  )
  return reply?.res?.id ? reply.res : create(id, visit, reply?.res?.plandat)
}
