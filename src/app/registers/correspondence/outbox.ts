/*
 * The page of one outgoing letter, made by the shared `letterPage`.
 */
import { outbox } from './directions.ts'
import { letterPage } from './letter.ts'

export default letterPage(outbox)
