export { assessments } from './codes.ts'
export { installationAddress } from './columns.ts'
