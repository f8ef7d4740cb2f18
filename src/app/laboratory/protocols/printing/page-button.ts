/*
 * Offers printing of the open protocol from its page, through a dialog that is imported by a
 * function and not with the page. The protocol's record serves as the only chosen document, and
 * unsaved edits add a warning to the dialog.
 */
import { html } from 'lit-html'
import { lazy } from '#lib/lazy.ts'
import type { OpenProtocol } from '../open-protocol.ts'

const { openPrinting } = lazy(() => import('./dialog.ts'), 'openPrinting')

/** The server makes the documents from the saved protocol. */
const unsavedMissing = 'Несохраненные изменения в документ не попадут.'

const printThis = ({ record, saving }: OpenProtocol) =>
  openPrinting([record], { warning: saving.isUnsaved ? unsavedMissing : undefined })

export const printButton = (protocol: OpenProtocol) =>
  html`<button type="button" class="btn btn-secondary" title="Печать документа" aria-label="Печать документа" @click=${() => printThis(protocol)}>
    <i class="fas fa-print" aria-hidden="true"></i>
  </button>`
