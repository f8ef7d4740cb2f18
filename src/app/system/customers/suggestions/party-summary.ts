import { html, nothing, type TemplateResult } from 'lit-html'
import '../../../../assets/styles/record.css'
import { codeTable } from '../../../../lib/data/codes.ts'
import { scannerOpen } from '../../../../lib/device/counterparty-check.ts'
import { statusBadge } from '../../../../lib/record/fact-list.ts'
import { isEntrepreneur, type Party } from './mappings.ts'

const states = codeTable({
  ACTIVE: { label: 'Действующая', icon: 'fas fa-check', color: 'text-success' },
  LIQUIDATING: { label: 'Ликвидируется', icon: 'fas fa-triangle-exclamation', color: 'text-warning' },
  LIQUIDATED: { label: 'Ликвидирована', icon: 'far fa-circle-xmark', color: 'text-danger' },
})

const unknownState = { label: 'Не известен', icon: 'fas fa-question', color: 'text-secondary' }

export const partyState = ({ state }: Party) => statusBadge(states.get(state?.status) ?? unknownState)

/** Opens what the outside service knows of a firm. */
export const checkButton = ({ inn, ogrn }: Pick<Party, 'inn' | 'ogrn'>, look = 'btn-secondary') =>
  inn || ogrn
    ? html`<button type="button" class="btn ${look}" @click=${() => scannerOpen(inn ?? '', ogrn ?? '')}>
        <i class="fas fa-magnifying-glass" aria-hidden="true"></i> Проверить контрагента
      </button>`
    : nothing

/** A picked company as the state register has it: its numbers, its address and whether it is active. */
export const partySummary = (party: Party, address = party.address?.value): TemplateResult =>
  html`<div class="d-flex flex-wrap justify-content-between gap-3 p-3 rounded-3 bg-body-tertiary" role="status">
    <div class="compinfo">
      <div>ОГРН: ${party.ogrn}</div>
      <div>ИНН: ${party.inn}</div>
      <div>КПП: ${(!isEntrepreneur(party) && party.kpp) || '-'}</div>
      <div>Юр.Адрес: ${address}</div>
    </div>
    <div class="orgstat d-flex flex-column align-items-start justify-content-between gap-2">
      ${partyState(party)} ${checkButton(party, 'btn-sm btn-secondary')}
    </div>
  </div>`
