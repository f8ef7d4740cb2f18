export { assessments } from './codes.ts'
