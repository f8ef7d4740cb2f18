import { lazy } from '#lib/lazy.ts'

export { contractPage, counterpartyPage } from './links.ts'
export { nameFields, type Party, type PersonName } from './suggestions/mappings.ts'
export { partyState, partySummary } from './suggestions/party-summary.ts'

/** Each dialog takes an `Opening`; the reply that its `onSaved` gets has the record's `id`. */
export const CMCustomer = {
  ...lazy(() => import('./counterparties/add.ts'), 'add'),
  ...lazy(() => import('./employees/editor.ts'), 'adduser', 'edituser'),
}
