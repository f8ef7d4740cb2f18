import { tell } from '../../../../../lib/dialog/question.ts'
import { hasReplacedElements, keepOnly } from '../../document/act/partial.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { table } from '../table.ts'
import type { RequirementLists } from './lists.ts'
import { requirementTable } from './requirement-table.ts'

/** Table 2 of a partial inspection: the requirements for the replaced elements. */
export default (protocol: OpenProtocol, lists: RequirementLists) => {
  async function wchange(): Promise<unknown> {
    const { record } = protocol
    if (!hasReplacedElements(record))
      return tell('error', 'Ошибка!', 'Не корректно указан замененный элемент')
    const requirements = await lists.load({ ndl: record.wparams, rksid: record.rksid, gost: record.gost })
    if (requirements) protocol.writeDefaults((document) => keepOnly(document, requirements))
  }

  return table(protocol, {
    key: 'tab2',
    fresh: () => ({}),
    start: wchange,
    view: requirementTable(protocol, { key: 'tab2', tab: '2', source: lists, retry: wchange }),
    onChange: (_, upd) => 'wparams' in upd && wchange(),
  })
}
