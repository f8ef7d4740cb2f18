/*
 * Renders a company's record as lit-html fragments: a status badge, a button that opens an outside
 * check, and a summary block containing both. The button is left out when the record has neither
 * INN nor OGRN, as these are what the check is opened with. Element ids are optional, and
 * `nothing` in place of one removes the attribute altogether.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import '../../../../assets/styles/pages/record.css'
import { codeTable } from '#lib/data/codes.ts'
import { scannerOpen } from '#lib/device/counterparty-check.ts'
import { statusBadge } from '#lib/record/fact-list.ts'
import { isEntrepreneur, type Party } from './mappings.ts'

/**
 * The keys are the values of `state.status` in the suggestion record, so they must match its
 * spelling exactly.
 */
const states = codeTable({
  ACTIVE: { label: 'Действующая', icon: 'fas fa-check', color: 'text-success' },
  LIQUIDATING: { label: 'Ликвидируется', icon: 'fas fa-triangle-exclamation', color: 'text-warning' },
  LIQUIDATED: { label: 'Ликвидирована', icon: 'far fa-circle-xmark', color: 'text-danger' },
})

/**
 * Used whenever the table returns null or undefined, so that a badge is drawn even for a status
 * without an entry.
 */
const unknownState = { label: 'Не известен', icon: 'fas fa-question', color: 'text-secondary' }

export const partyState = ({ state }: Party) => statusBadge(states.get(state?.status) ?? unknownState)

/** Opens what the outside service knows of a firm. */
export const checkButton = (
  { inn, ogrn }: Pick<Party, 'inn' | 'ogrn'>,
  look = 'btn-secondary',
  id?: string,
) =>
  inn || ogrn
    ? html`<button type="button" id=${id ?? nothing} class="btn ${look}" @click=${() => scannerOpen(inn ?? '', ogrn ?? '')}>
        <i class="fas fa-magnifying-glass" aria-hidden="true"></i> Проверить контрагента
      </button>`
    : nothing

interface SummaryOptions {
  /**
   * Only undefined falls back to the record's own address; null or an empty text is taken as
   * given. The company input passes the address it has just filled in, so the summary and the
   * field agree.
   */
  address?: string | null
  /** Element ids of its parts. */
  ids?: Partial<Record<'ogrn' | 'inn' | 'kpp' | 'address' | 'state' | 'check', string>>
}

/** A picked company as the state register has it: its numbers, its address and whether it is active. */
export const partySummary = (
  party: Party,
  { address = party.address?.value, ids = {} }: SummaryOptions,
): TemplateResult =>
  html`<div class="d-flex flex-wrap justify-content-between gap-3 p-3 rounded-3 bg-body-tertiary" role="status">
    <div class="compinfo">
      <div>ОГРН: <span id=${ids.ogrn ?? nothing}>${party.ogrn}</span></div>
      <div>ИНН: <span id=${ids.inn ?? nothing}>${party.inn}</span></div>
      <div>КПП: <span id=${ids.kpp ?? nothing}>${(!isEntrepreneur(party) && party.kpp) || '-'}</span></div>
      <div>Юр.Адрес: <span id=${ids.address ?? nothing}>${address}</span></div>
    </div>
    <div class="orgstat d-flex flex-column align-items-start justify-content-between gap-2">
      <span id=${ids.state ?? nothing}>${partyState(party)}</span>
      ${checkButton(party, 'btn-sm btn-secondary', ids.check)}
    </div>
  </div>`
