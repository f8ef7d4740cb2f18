/*
 * Answers with the verdict on a protocol's stored document, for the assessment named in the
 * request or, without one, for `undefined`.
 */
import { numberOf, takes } from '#server/authoring.ts'
import { documentOf } from '../documents.ts'
import { protocolOf } from '../protocols.ts'
import { analysed } from './verdict.ts'

export const analysis = takes(['id', 'assessment'], (call) => {
  const { assessment } = call.fields
  const document = documentOf(call.firm, protocolOf(call).id)
  return { res: analysed(document, assessment === undefined ? undefined : numberOf(assessment)) }
})
