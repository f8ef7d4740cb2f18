/*
 * Draws the button that opens the copying dialog for a protocol, loading the dialog's module
 * through `lazy`.
 */
import { html } from 'lit-html'
import { data, isOn } from '#lib/data/settings.ts'
import { lazy } from '#lib/lazy.ts'
import type { Block } from '#lib/page/panel.ts'
import { Status } from '../../codes.ts'
import { type KindDefinition, olderKeysOf } from '../kinds/kind.ts'
import type { OpenProtocol } from '../open-protocol.ts'

const settings = { periodic: 'canCopyPerr', full: 'canCopyFull', examination: 'canCopyObsr' } as const

const copyData = lazy(() => import('./dialog.ts'), 'clone')

const hint = 'Скопировать данные из другого протокола'

export function copyButton(protocol: OpenProtocol, { copies, tables }: KindDefinition): Block {
  const { status } = protocol.record
  // Copying is offered only for a draft whose kind supports it and whose setting is on. `copies`
  // is tested first because it then serves as the key into `settings`.
  if (!copies || status !== Status.draft || !isOn(data.sets.laboratory?.[settings[copies]])) return
  return html`<button type="button" id="ProtCopyPastBTN" class="btn btn-secondary" title=${hint} aria-label=${hint}
    @click=${() => copyData.clone(protocol, copies, olderKeysOf(tables))}>
    <i class="fas fa-copy" aria-hidden="true"></i>
  </button>`
}
