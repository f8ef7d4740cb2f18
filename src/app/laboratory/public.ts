export { installationAddress } from './columns.ts'
