/*
 * Joins the entities, handlers and settings for customers into one module, along with who may use
 * the extra handlers. Those handlers answer requests that the entities' own actions don't cover.
 */
import { defineModule } from '#server/authoring.ts'
import { accountActions } from '../billing/exchange.ts'
import { autoImportActions } from '../billing/statements.ts'
import { bankDetails } from './bank-details.ts'
import { changeInfo, changes } from './changes.ts'
import { counterparties } from './counterparties.ts'
import { branchTips, employees, saveDeclension } from './employees.ts'
import { importByInn } from './import.ts'

/**
 * `changes` declares no `info` action, so `changeInfo` answers that path and can also return a
 * draft for an entry not yet stored.
 */
export default defineModule({
  entities: [counterparties, employees, bankDetails, changes],
  handlers: {
    'customers/import': importByInn,
    'customers/changes/info': changeInfo,
    'customers/users/tips': branchTips,
    'customers/users/declension': saveDeclension,
  },
  settings: {
    customers: {
      values: { sbis: false, autoImportBankReport: false, cust_cont_d_notcontr: false },
      shared: 'customers',
      actions: { ...accountActions, ...autoImportActions },
    },
  },
  everybodyMay: ['customers/users/tips'],
  engineerMay: { 'customers/changes/info': [], 'customers/users/declension': [] },
})
