/*
 * Shows the agreements of a contract on its card, each with its text, its attached files and,
 * where the kind of contract has them, menus of bound equipment and of requests. One variable
 * holds either the agreements or the state of loading, and `draw` renders the whole panel from it.
 * `load` runs on entering, after an agreement is saved and on a retry after a failure. The
 * contract is read from the card at each drawing, so a reloaded card shows through.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { AttachmentList } from '#lib/form/attachments/attachment-list.ts'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import { pageInit } from '#lib/marked.ts'
import { type Embeddable, embed } from '#lib/page/embed.ts'
import { iconButton, panel } from '#lib/page/panel.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import type { Card } from '#lib/record/record-page.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { directFiles } from '../card/files-panel.ts'
import { bindingEntries, bindsLifts, requestEntries } from '../card/menus.ts'
import { type Contract, is, Kind } from '../contract.ts'
import { agreementsPath, editAgreement } from './editor.ts'

interface Agreement {
  id: number
  /** Its number, and what it changes. */
  dnum: string
  inform?: string
  /** Signed on and in force from, ready to be read. */
  f_dsing?: string
  /**
   * The two dates come as text and are shown as they are.
   */
  f_dstart?: string
  ufiles?: StoredFile[]
  requests?: { id: number; date: string; cnt: number }[]
}

/** The agreements of the card's contract, the last one first. */
export const agreementList = (card: Card<Contract>): Embeddable => ({
  id: 'doplist',
  view: () => html`<div id="doplist"></div>`,
  enter: (visit, element) => start(card, visit, element.querySelector('#doplist')!),
})

function start(card: Card<Contract>, visit: Visit, element: HTMLElement): Promise<void> {
  // Starts as loading, which the first `draw` shows. A later `load` doesn't set it back, so the
  // old list stays in view until the answer.
  let agreements: Agreement[] | 'loading' | 'failed' = 'loading'
  // An id of 0 opens the form for a new agreement. Saving runs `load`, which brings the change
  // into the list.
  const edit = (id: number) => editAgreement(card.record!, id, load)

  async function load(): Promise<void> {
    try {
      const asking = post<{ list?: Agreement[] }>(`${agreementsPath}/list`, { id: card.record!.id })
      // `Object.values` takes an array as well as an object with numbered keys, and makes a copy,
      // so `reverse` doesn't touch the reply.
      agreements = Object.values((await visit.latest('agreements', asking)).list || []).reverse()
    } catch (failure) {
      agreements = 'failed'
      // Thrown on after the state is noted, so that the caller still learns of the failure;
      // `finally` draws the failed state before it gets there.
      throw failure
    } finally {
      draw()
    }
  }

  function content(): TemplateResult {
    if (agreements === 'loading') return loadingState
    // `load` is handed over as the way to try again.
    if (agreements === 'failed') return failedState('Не удалось загрузить данные', load)
    if (!agreements.length) return emptyState('Доп.соглашения отсутствуют')
    // Keyed by id, so that an agreement keeps its own elements, files included, when a new one is
    // put in front of it.
    return html`${repeat(
      agreements,
      ({ id }) => id,
      (one) => entry(one, card.record!, edit, visit),
    )}`
  }

  function draw(): void {
    const actions = iconButton({
      hint: 'Добавить доп.соглашение',
      icon: 'fas fa-plus',
      access: `${agreementsPath}/add`,
      action: () => edit(0),
    })
    render(panel({ title: 'Доп.соглашения', icon: 'fas fa-file-signature', actions }, content()), element)
    // Has to follow `render`, as it works on the elements just drawn.
    pageInit(element)
  }

  // The menus depend on the contract, so a reloaded card needs a new drawing, though not a new
  // request for the agreements.
  card.reloaded.on(draw, visit)
  // Puts the loading state on the page before the request is sent.
  draw()
  return load()
}

const requestsButton = { label: 'Заявки', title: 'Полученные заявки', look: 'btn-sm btn-secondary' }

function entry(
  agreement: Agreement,
  contract: Contract,
  edit: (id: number) => unknown,
  visit: Visit,
): TemplateResult {
  const { id, dnum, f_dsing, f_dstart, inform, requests } = agreement
  return html`<article class="agreement">
    <div>
      <div class="agreement-head">
        <h4>Доп.Соглашение №${dnum} от ${f_dsing}</h4>
        ${iconButton({ hint: 'Редактировать доп.соглашение', icon: 'fas fa-pencil', access: `${agreementsPath}/edit`, action: () => edit(id) })}
      </div>
      <div class="text-secondary"><i class="far fa-calendar" aria-hidden="true"></i> Вступает в силу с ${f_dstart}</div>
      <div class="fact-text">Изменения: ${inform}</div>
    </div>
    ${bindsLifts(contract) ? bindingMenus(contract, id) : nothing}
    ${is(contract.tp, Kind.assessment) ? html`<div>${menuButton(requestsButton, requestEntries(contract, id, requests || []))}</div>` : nothing}
    ${embed(files(agreement), visit)}
  </article>`
}

/**
 * Equipment that this agreement added and equipment that it excluded are two separate menus, told
 * apart by 'in' and 'out'.
 */
function bindingMenus(contract: Contract, id: number): TemplateResult {
  const title = 'Привязанное оборудование'
  return html`<div class="d-flex gap-2">
    ${menuButton({ label: 'Добавленные', title, look: 'btn-sm btn-success' }, bindingEntries(contract, id, 'in'))}
    ${menuButton({ label: 'Исключенные', title, look: 'btn-sm btn-danger' }, bindingEntries(contract, id, 'out'))}
  </div>`
}

/**
 * The id holds that of the agreement, since several of these lists stand on one page.
 */
const files = ({ id, ufiles }: Agreement): Embeddable => ({
  id: `files-${id}`,
  view: () => html`<div class="record-files"></div>`,
  // The files came with the agreement, so they are shown without another request; a missing list
  // is shown as empty.
  enter: (_, element) =>
    new AttachmentList(
      element.querySelector('.record-files')!,
      directFiles(agreementsPath, id, 'Дополнительные вложения'),
    ).show(ufiles || [], id),
})
