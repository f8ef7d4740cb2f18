import { html } from 'lit-html'
import type { Code } from '#lib/data/codes.ts'

export const validity = {
  valid: { label: 'Действует', color: 'text-success' },
  ending: { label: 'Срок истекает', color: 'text-warning', icon: 'fas fa-clock' },
  expired: { label: 'Срок истёк', color: 'text-danger', icon: 'fas fa-triangle-exclamation' },
}

/** An end date, coloured by how near it is; grey without a state. */
export const dateBadge = (date: string, { label, color = 'text-secondary', icon }: Code = { label: '' }) =>
  html`<span class="status-badge ${color}" title=${label}>
    ${icon && html`<i class=${icon} role="img" aria-label=${label}></i>`}${date}
  </span>`
