export { contractColumns, counterpartyColumns } from './columns.ts'
