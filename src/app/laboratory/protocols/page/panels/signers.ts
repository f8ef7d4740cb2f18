/*
 * Draws the document panel of an approved protocol: its number and dates, its signers with the
 * state of their signatures, and the buttons to sign and to print. Everything is read from the
 * record at the moment of drawing, so a change shows only when the panel is drawn again.
 */
import { html, nothing } from 'lit-html'
import { panel } from '#lib/page/panel.ts'
import { Assessment } from '../../../codes.ts'
import { printVersionButton, signButton } from '../../signing/page-buttons.ts'
import { editField, textOf } from '../header/editing.ts'
import { type FieldName, headerFields } from '../header/fields.ts'
import { item, notGiven } from '../header/lines.ts'
import { shownKey } from '../header/values.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import { type Signer, signatureOf } from './signatures.ts'

/** An approved protocol's number and dates, and who signs it. */
export function signerList(page: ProtocolPage) {
  const { record } = page.protocol

  // For a line without a signer, lit's `nothing` leaves the `fn` attribute out altogether.
  const line = (icon: string, content: unknown, fn?: Signer) =>
    html`<li fn=${fn ?? nothing}><span class="line-icon"><i class="fas fa-fw ${icon}" aria-hidden="true"></i></span>${content}</li>`

  // The prefix comes from the field's definition unless the caller gives another, as for the date
  // with 'от '.
  function field(name: FieldName, prefix = headerFields[name].prefix) {
    const { icon, editor } = headerFields[name]
    // Undefined for a field without an editor, so that its line offers no editing.
    const edit = editor && (() => editField(page, name))
    return line(icon, item(shownKey(record, name), prefix, textOf(record, name) || notGiven(true), edit))
  }

  // `key` finds the signature and also marks the line, while `nm` names the field with the
  // signer's name. A signer without a signature state shows the name alone, or the mark for a
  // missing value.
  function signer(key: Signer, nm: 'sip_txt' | 'sip2_txt' | 'appr_txt', prefix: string) {
    const signature = signatureOf(record, key)
    const sign =
      signature &&
      html`<small class="signature" title=${signature.hint}><i class="fas ${signature.icon}" aria-hidden="true"></i> ${signature.hint}</small>`
    return line('fa-user', item(nm, prefix, html`${record[nm] || notGiven(true)} ${sign}`), key)
  }

  return panel(
    { id: 'docInfList', title: 'Документ', icon: 'fas fa-file-signature' },
    html`<ul class="header-lines info-list">
      ${field('prnum')} ${field('pdate', 'от ')} ${field('ptp')}
      ${signer('Checked_1', 'sip_txt', 'Испытатель: ')} ${signer('Checked_2', 'sip2_txt', 'Испытатель 2: ')}
      ${field('trainee')} ${signer('Approved', 'appr_txt', 'Утвердил: ')} ${field('tdate')}
      ${record.ptp === Assessment.examination ? field('expr') : nothing}
    </ul>
    <div class="d-flex flex-wrap gap-2 mt-3">
      ${signButton(page, 'ESignBTN', 'btn-success btn-sm')} ${printVersionButton(page.protocol)}
    </div>`,
  )
}
