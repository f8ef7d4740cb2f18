/*
 * Lays out the protocol's main tab in two columns. The header panels are always there; signers,
 * scans, notes and files depend on the status, and the kind adds panels of its own once it is
 * loaded.
 */
import { html } from 'lit-html'
import { type Block, columns, panel } from '#lib/page/panel.ts'
import { Status } from '../../codes.ts'
import { panels } from './header/fields.ts'
import { headerLines } from './header/lines.ts'
import { filesPanel, notesPanel } from './panels/notes.ts'
import { scansPanel } from './panels/scans.ts'
import { signerList } from './panels/signers.ts'
import type { ProtocolPage } from './protocol-page.ts'

export function mainTab(page: ProtocolPage): Block {
  const { protocol } = page
  const { status } = protocol.record
  const fields = ({ title, icon, names }: (typeof panels)[number]) =>
    panel({ title, icon }, html`<ul class="header-lines">${headerLines(page, names)}</ul>`)
  // Taken by position: reordering `panels` in header/fields.ts moves the panels here, too.
  const [assessment, conditions, lift, parties] = panels.map(fields)
  return columns(
    [status >= Status.approved && signerList(page), assessment, conditions, lift],
    [
      status > Status.onApproval && scansPanel(protocol),
      parties,
      protocol.kind?.main().panels,
      status !== Status.new && [notesPanel(protocol), filesPanel(protocol)],
    ],
  )
}
