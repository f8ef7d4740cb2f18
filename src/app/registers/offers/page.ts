/*
 * Shows one offer, new or stored, as a form on a page of its own. Entering makes sure the
 * dictionaries are there, then openOffer opens the form and, for a stored offer, adds the title,
 * the actions and the links to its contracts. Saving a stored offer runs openOffer again, while
 * saving a new one moves to the address of the created offer. The actions work on the server's
 * copy, so they refuse to run while edits are unsaved.
 */
import { html, nothing, render } from 'lit-html'
import '../../../assets/styles/pages/panel.css'
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { hasEdits } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { isComplete, loadSetts, maySendMail } from './dictionaries.ts'
import { offerForm } from './form.ts'
import { mail } from './mail.ts'
import { listPage, type Offer, offerPage, offersPath } from './offer.ts'
import { contractQuery, type Terms } from './rules.ts'

export default {
  title: 'Коммерческое предложение',
  icon: 'fas fa-hand-holding-dollar',
  crumbs: [
    { a: '#/registers', n: 'Журналы' },
    { a: listPage, n: 'КП' },
  ],
  // Loading, failure and contract links share the first place; the form has the second, so drawing
  // a state does not touch it.
  view: () => html`<div class="offer-state"></div><div class="form-place"></div>`,
  async enter(visit, page) {
    if (!visit.params.id) ChangeTitle({ t: 'Новое КП' }, visit)
    render(loadingState, page.querySelector<HTMLElement>('.offer-state')!)
    try {
      // Complete dictionaries are reused, which spares a request when coming from the list.
      if (!isComplete()) await visit.keep(loadSetts())
    } finally {
      // In `finally`, so the offer opens even when the dictionaries fail to load; that error is
      // still passed on afterwards.
      await openOffer(visit, page)
    }
  },
} satisfies Page

/**
 * `focusedId` names the element to focus again after a save; other callers leave it empty.
 */
async function openOffer(visit: Visit, page: HTMLElement, focusedId = ''): Promise<void> {
  const { id = 0 } = visit.params
  const state = page.querySelector<HTMLElement>('.offer-state')!
  const element = page.querySelector<HTMLElement>('.form-place')!
  const showFailure = () => {
    // Takes away the actions of an earlier successful opening, which would otherwise stay in the
    // header above the failure.
    ChangeTitle({ actions: undefined }, visit)
    render(
      failedState('Не удалось загрузить КП', () => openOffer(visit, page)),
      state,
    )
  }
  // A saved proposal is read again: its files are stored by now, and its service may have another template.
  const onSaved = (reply: Reply) => {
    // Nothing follows if the user has left the page, or if a new offer was saved but the reply has
    // no id above zero. A stored offer needs no id in the reply.
    if (!visit.alive || !(id || Number(reply.id) > 0)) return
    // Read before the form closes, while the focused element is still in the page. `form` is
    // assigned further down, so this handler must not run before openFor has resolved.
    const focused = document.activeElement?.id
    form.close()
    // Replacing the address keeps the blank form out of the history, so Back does not lead to it
    // again.
    return id ? openOffer(visit, page, focused) : location.replace(offerPage(Number(reply.id)))
  }
  render(nothing, state)
  const form = await openFor({ ...offerForm, failed: showFailure }, id, { page: { element, visit }, onSaved })
  const { record } = form
  // No record is normal for a new offer, which keeps the title set on entering. With an id it
  // means that the offer could not be read.
  if (!record) return id ? showFailure() : undefined
  const t = record.onum ? `КП № ${record.onum}` : 'Коммерческое предложение'
  ChangeTitle({ t, d: record.cname, actions: actions(record, visit) }, visit)
  render(contractLinks(record), state)
  // The body is the active element when nothing has focus, so focus that went elsewhere in the
  // meantime is not taken back. Scrolling is prevented to keep the reader's position.
  if (document.activeElement === document.body)
    document.getElementById(focusedId)?.focus({ preventScroll: true })
}

const contractLinks = ({ contracts }: Offer) =>
  contracts?.length
    ? html`<div class="ContractsByOffer d-flex flex-wrap align-items-center gap-2 mb-3">
        Договоры:
        ${contracts.map(
          ({ id, cnum, dsing }) => html`<a class="btn btn-secondary" href=${contractPage(id)}>
            <i class="fas fa-file-contract" aria-hidden="true"></i> ${cnum} от ${fromDB(dsing)}
          </a>`,
        )}
      </div>`
    : nothing

/** An action of the server on the stored proposal; refused while there are unsaved edits. */
function action(id: string, label: string, icon: string, act: (button: HTMLElement) => unknown) {
  // Edits are checked at each click, not when the button is drawn, since the user can change the
  // form at any time in between.
  const clicked = ({ currentTarget }: Event) =>
    hasEdits()
      ? tell('warning', 'Есть не сохраненные изменения', 'Сначала сохраните КП')
      : act(currentTarget as HTMLElement)
  return html`<button type="button" id=${id} class="btn btn-secondary" @click=${clicked}>
    <i class=${icon} aria-hidden="true"></i> ${label}
  </button>`
}

function actions({ id, template }: Offer, visit: Visit) {
  // Hides the browser's `document` inside this function. `type` serves as both the query value and
  // the extension, so offer 7 as "pdf" is saved as "КП 7.pdf".
  const document = (buttonId: string, label: string, type: string) =>
    action(buttonId, label, 'd-status fas fa-download', (button) =>
      download(withQuery(`${offersPath}/getFile`, { id, type }), { name: `КП ${id}.${type}`, button }),
    )
  // Documents need a template and mailing needs maySendMail, while adding a contract is offered
  // for each stored offer.
  return html`${template ? [document('DownloadPDF', 'PDF', 'pdf'), document('DownloadWord', 'Word', 'docx')] : nothing}
    ${maySendMail() ? action('SendByEmail', 'Отправить по почте', 'far fa-envelope', () => mail.open(id)) : nothing}
    ${action('AddNewAgree', 'Добавить договор', 'fas fa-file-contract', (button) => addAgree(id, button, visit))}`
}

/** The server finds or creates the counterparty, whose card then opens the new contract. */
async function addAgree(id: number, button: HTMLElement, visit: Visit): Promise<unknown> {
  if (!(await confirmed({ icon: 'question', title: 'Добавляем договор?', visit }))) return
  const unblock = blockUI(button.closest<HTMLElement>('.page')!)
  // The page is blocked only after the question is confirmed, and `finally` releases it whether
  // the request succeeds or fails.
  const reply = await post<Terms & { cid?: number }>(
    `${offersPath}/add_client`,
    { id },
    { visit, isChange: true },
  ).finally(unblock)
  const cid = Number(reply?.cid)
  // Written as a negation because a missing reply or `cid` gives NaN, which would slip through
  // `cid <= 0`.
  if (!(cid > 0)) return tell('error', 'Не удалось создать контрагента', 'Попробуйте вручную')
  // contractQuery picks its own terms out of the reply, so `cid` stays out of the query. A price
  // of 5000 alone gives `?action=addAgree&price=5000`.
  location.hash = `${counterpartyPage(cid)}?${contractQuery(reply)}`
}
