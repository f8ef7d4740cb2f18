/*
 * Reads and writes a protocol's test document as a firm note keyed by the protocol's id, and
 * builds one from the sample data when no note was written.
 */
import type { Firm, Value } from '#server/authoring.ts'
import { lifts } from '../requests/lifts.ts'
import { sampleLifts } from '../requests/samples.ts'
import { sampleCheckLists } from './mods/sample-check-lists.ts'
import { assessmentOf } from './protocols.ts'
import { sampleDocument } from './sample-documents.ts'

const noteOf = (id: number) => `pdata of ${id}`

/** Test documents are kept apart from their protocols: no list carries them. */
export function documentOf(firm: Firm, id: number): Value {
  const stored = firm.note(noteOf(id))
  // A stored null is returned as it is: once null has been written, the sample no longer shows
  // through.
  if (stored !== undefined) return stored
  const sample = firm.table(lifts).find(id) && sampleLifts().find((lift) => lift.id === id)
  if (!sample) return null
  const assessment = assessmentOf(firm, id)
  const readings = sampleDocument(sample, assessment)
  // Readings are spread last, so they win over check lists under the same key.
  return readings && { ...sampleCheckLists(firm, id, assessment, sample.pstat), ...readings }
}

export const keepDocument = (firm: Firm, id: number, document: Value) => firm.writeNote(noteOf(id), document)
