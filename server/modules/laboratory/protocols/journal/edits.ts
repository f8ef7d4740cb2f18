/*
 * Wraps the endpoint that edits one protocol so that the same path also serves the journal. Each
 * journal request is translated into the plain fields the wrapped endpoint takes, which keeps its
 * checks in force, and cell edits and group approvals answer with fresh journal rows.
 */
import { type Call, type Endpoint, listOf, Refusal, type SentRecord, textOf } from '#server/authoring.ts'
import { Status } from '../../codes.ts'
import { lifts } from '../../requests/lifts.ts'
import { protocolOf, refusal } from '../protocols.ts'
import { countToSign, journalRow } from './list.ts'

/** The journal's own requests to the path that edits one protocol: a cell, a return for rework, a group approval. */
export function withJournalEdits(edit: Endpoint): Endpoint {
  // Replaces the fields entirely, so the journal's own names never reach the wrapped endpoint.
  const editOne = (call: Call, fields: SentRecord) => edit.handle({ ...call, fields })

  function editCell(call: Call) {
    const { id } = protocolOf(call)
    // The field's name becomes a key: field "temp" with val "20" is passed on as { id, temp: "20"
    // }. Only address and front are written here directly.
    const [field, value] = [textOf(call.fields.field), textOf(call.fields.val)]
    if (field === 'address' || field === 'front')
      call.firm.table(lifts).change(id, { [field]: lifts.fields[field].read(value) })
    else editOne(call, { id: String(id), [field]: value })
    return { rows: [journalRow(call.firm, id)] }
  }

  function returnForRework(call: Call) {
    const { id, status } = protocolOf(call)
    if (status !== Status.inWork && status !== Status.onApproval)
      throw refusal('Протокол в этом статусе нельзя вернуть на доработку')
    // One step back: onApproval returns to inWork, and inWork to draft.
    const back = status === Status.inWork ? Status.draft : Status.inWork
    return editOne(call, { id: String(id), BackStatus: String(back) })
  }

  /** A protocol that has a date of approval keeps it. */
  function approveGroup(call: Call) {
    const { firm, fields, uid } = call
    const reply: { rows: object[]; errors?: number[] } = { rows: [] }
    for (const id of listOf(fields.groupApproved))
      try {
        const pdate = firm.table(lifts).find(Number(id))?.pdate || textOf(fields.pdate)
        editOne(call, { id, status: String(Status.approved), pdate })
        reply.rows.push(journalRow(firm, Number(id)))
      } catch (failure) {
        // An ordinary refusal only puts the id into errors, and the loop goes on with the next
        // protocol. A 403 or an unexpected failure ends the whole group, though protocols handled
        // before it have already been through the edit.
        if (!(failure instanceof Refusal) || failure.status === 403) throw failure
        reply.errors = [...(reply.errors ?? []), Number(id)]
      }
    // Sent once after the loop, so the count takes in the whole group.
    call.push({ cmd: 'ProtForSign', c: countToSign(call) }, uid)
    return reply
  }

  return {
    handle(call) {
      const { field, revision, groupApproved } = call.fields
      if (field) return editCell(call)
      if (revision) return returnForRework(call)
      return groupApproved ? approveGroup(call) : edit.handle(call)
    },
    // The four journal names are removed first; otherwise the wrapped endpoint would judge names
    // that are handled here.
    unknown({ firm, fields }) {
      const { field: _field, val: _val, revision: _revision, groupApproved: _group, ...others } = fields
      return edit.unknown({ firm, fields: others })
    },
  }
}
