/*
 * The page of one incoming letter, made by the shared `letterPage`.
 */
import { inbox } from './directions.ts'
import { letterPage } from './letter.ts'

export default letterPage(inbox)
