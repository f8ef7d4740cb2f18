/*
 * Builds a protocol page's buttons for signing and for the printed version. Signing goes through
 * saving the page, the signing dialog and then a request that brings the new signature data into
 * the open protocol. The printed version can be downloaded, made anew or stripped of its
 * signatures; the last asks first and then updates the open protocol without reading it back.
 */
import { html } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post } from '#lib/server/request.ts'
import { contextMenu, menuButton } from '#lib/widgets/popup-menu.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { saveFirst } from '../page/lifecycle/checks.ts'
import { awaitsOwnSignature } from '../page/panels/signatures.ts'
import type { ProtocolPage } from '../page/protocol-page.ts'
import { type ProtocolRecord, protocols } from '../record.ts'
import { signProt } from './signable.ts'

/** For a signer whose signature is missing. */
export const signButton = (page: ProtocolPage, id: string, look = 'btn-secondary') =>
  html`<button type="button" id=${id} class="btn ${look}" ?hidden=${!awaitsOwnSignature(page.protocol.record)}
    @click=${() => signSaved(page)}>
    <i class="fas fa-signature" aria-hidden="true"></i> Подписать ЭЦП
  </button>`

/** What is signed is the server's document, so that has to be the one on the page. */
async function signSaved(page: ProtocolPage): Promise<void> {
  const { protocol } = page
  // If `saveFirst` gives a false result, nothing is signed. The record is read after the wait, so
  // the dialog gets it as it stands after saving.
  if (await saveFirst(page)) signProt(protocol.record, () => reloadSignatures(protocol))
}

async function reloadSignatures(protocol: OpenProtocol): Promise<void> {
  // Keeps the record object from before the request. If the protocol holds another one when the
  // reply arrives, the reply is dropped and the request repeated.
  const { id, visit, record } = protocol
  if (!visit.alive) return
  const { res } = await post<{ res?: ProtocolRecord }>(`${protocols}/info`, { id }, { visit })
  if (!res?.id) return
  // A push has changed the record during the request, so the reply may be older.
  if (protocol.record !== record) return reloadSignatures(protocol)
  // Takes over only what concerns signatures, so the reply's other fields don't overwrite what is
  // on the page.
  const { signs1, signs2, signps, cert_status, cert_info, scan_prot } = res
  protocol.take({ signs1, signs2, signps, cert_status, cert_info, scan_prot })
}

export function printVersionButton(protocol: OpenProtocol) {
  // The click handlers wrap this in a function of their own: passed directly, it would get the
  // event as `remake`, which is truthy, and generate the document anew.
  const downloadPrint = (remake = false) =>
    download(withQuery(`${protocols}/sign/remakePrint`, { id: protocol.id, ...(remake && { remake: 1 }) }))
  const entries = [
    { name: 'Скачать', icon: 'fas fa-download', action: () => downloadPrint() },
    { name: 'Сгенерировать и скачать', icon: 'fas fa-rotate', action: () => downloadPrint(true) },
    { name: 'Удалить подписи', icon: 'fas fa-trash', action: () => removeSigns(protocol) },
  ]
  return html`<span class="btn-group">
    <button type="button" id="PrintETP-BTN" class="btn btn-secondary btn-sm" @click=${() => downloadPrint()}
      @contextmenu=${(event: MouseEvent) => contextMenu(event, entries)}>
      <i class="fas fa-file-pdf" aria-hidden="true"></i> Печатная версия
    </button>
    ${menuButton({ title: 'Действия с печатной версией', icon: 'fas fa-ellipsis', look: 'btn-secondary btn-sm' }, entries)}
  </span>`
}

async function removeSigns(protocol: OpenProtocol): Promise<void> {
  const { id, visit } = protocol
  const question = confirmed({
    title: 'Удалить все подписи?',
    text: 'После удаления подписи не возможно будет восстановить',
    yes: 'Да, удалить',
    danger: true,
    no: 'Отмена',
  })
  if (!(await visit.keep(question))) return
  // The signatures disappear from the page only after this request has succeeded; if it fails, the
  // protocol keeps them.
  await visit.keep(post(`${protocols}/sign/remove`, { id }))
  protocol.take({ signs1: 0, signs2: 0, signps: 0, cert_info: {}, scan_prot: null })
}
