/*
 * Builds Table 2 from the shared requirement lists and the replaced elements named in the record.
 * Whenever the lists are ready, `complete` first drops what no longer belongs, in an editable
 * draft, and then adds the requirements to the marks. A record without valid replaced elements
 * brings up an error message, at the start and after a change of `wparams`.
 */
import { tell } from '#lib/dialog/question.ts'
import { addRequirements, dropOthers, hasReplacedElements } from '../../document/act/partial.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { hasChanged } from '../../record.ts'
import { table } from '../table.ts'
import type { RequirementLists } from './lists.ts'
import { requirementTable } from './requirement-table.ts'

/** Table 2 of a partial inspection: the requirements for the replaced elements. */
export default (protocol: OpenProtocol, lists: RequirementLists) => {
  const wchange = () =>
    hasReplacedElements(protocol.record) || tell('error', 'Ошибка!', 'Не корректно указан замененный элемент')

  return table(protocol, {
    key: 'tab2',
    fresh: () => ({}),
    source: lists,
    rowName: (row) => lists.titleOf('tab2', Number(row)),
    complete(marks) {
      // Only in a draft can the replaced elements change.
      if (protocol.isLiftEditable) dropOthers(protocol.document, lists.requirements)
      addRequirements(marks, lists.requirements)
    },
    start: wchange,
    // The comparison comes first, so that edits of other fields don't repeat the message.
    onChange: (before) => hasChanged(protocol.record, before, 'wparams') && wchange(),
    view: requirementTable(protocol, {
      key: 'tab2',
      tab: '2',
      source: lists,
      requirements: () => lists.requirements,
    }),
  })
}
