import { demo } from '../../auto-fill.ts'
import { addRequirements, redefault } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { openAct } from '../act/periodic-finding.ts'
import { table } from '../table.ts'
import type { RequirementLists } from './lists.ts'
import { requirementTable } from './requirement-table.ts'

/** Table 2 of a periodic inspection: the requirements of the regulation card's set. */
export default (protocol: OpenProtocol, lists: RequirementLists) => {
  /** Also a change that comes before the requirements do is followed. */
  let hasLiftChanged = false

  async function initTab2(): Promise<void> {
    const { rksid, gost } = protocol.record
    const requirements = await lists.load({ id: rksid, gost })
    if (!requirements) return
    protocol.writeDefaults(({ tab2 = {} }) => {
      addRequirements(tab2, requirements, protocol.record, demo('auto_controltab'))
      if (hasLiftChanged) redefault(tab2, requirements, protocol.record, demo('auto_controltab'))
    })
    hasLiftChanged = false
  }

  return table(protocol, {
    key: 'tab2',
    fresh: () => ({}),
    start: initTab2,
    view: requirementTable(protocol, {
      key: 'tab2',
      tab: '2',
      source: lists,
      retry: initTab2,
      failed: openAct(protocol, lists, 'def').new,
    }),
    onChange(_, upd) {
      if (!['maindrive', 'door', 'ystart'].some((name) => name in upd)) return
      hasLiftChanged = true
      return initTab2()
    },
  })
}
