/*
 * Builds Table 2 from the shared requirement lists, with marks that depend on the record.
 * `complete` adds requirements once the lists are ready, and `follow` adapts the marks when one of
 * the fields in `follows` changes. Marking a requirement as failed passes it on to the act through
 * `openAct`.
 */
import { demo } from '../../auto-fill.ts'
import type { Marks } from '../../document/marks.ts'
import { addRequirements, redefault } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { openAct } from '../act/periodic-finding.ts'
import { table } from '../table.ts'
import type { RequirementLists } from './lists.ts'
import { requirementTable } from './requirement-table.ts'

/** Table 2 of a periodic inspection: the requirements of the regulation card's set. */
export default (protocol: OpenProtocol, lists: RequirementLists) => {
  const initTab2 = (marks: Marks) =>
    addRequirements(marks, lists.requirements, protocol.record, demo('auto_controltab'))

  return table(protocol, {
    key: 'tab2',
    fresh: () => ({}),
    source: lists,
    rowName: (row) => lists.titleOf('tab2', Number(row)),
    complete: initTab2,
    follows: ['maindrive', 'door', 'ystart'],
    // Runs before `complete` when the lists are ready, so existing marks are adapted first and
    // missing ones are added afterwards.
    follow: ({ tab2 = {} }, now) => redefault(tab2, lists.requirements, now, demo('auto_controltab')),
    view: requirementTable(protocol, {
      key: 'tab2',
      tab: '2',
      source: lists,
      requirements: () => lists.requirements,
      failed: openAct(protocol, lists, 'def').new,
    }),
  })
}
