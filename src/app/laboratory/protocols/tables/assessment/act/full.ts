/*
 * Renders the act of a full inspection: the items split by risk into two lists, then the
 * contradictions and one box for recommendations. `actTable` supplies everything but this view.
 */
import { panel } from '#lib/page/panel.ts'
import { type ActItem, isLowRisk } from '../../../document/assessment/act.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { contradictionsPanel } from '../../act/contradictions.ts'
import { actPane } from '../../act/panels.ts'
import type { Sources } from '../sources.ts'
import { actTable, itemsPanel, textBox } from './pane.ts'

/**
 * The two conditions are exact opposites, so each item stands in one list and none is lost.
 * Whatever `isLowRisk` doesn't accept counts as inadmissible.
 */
const lists = [
  { id: 'ProtActCrit', title: 'Недопустимые несоответствия', holds: (item: ActItem) => !isLowRisk(item) },
  { id: 'ProtActDef', title: 'Выявленные дефекты', holds: isLowRisk },
]

const label = 'Дополнительные рекомендации'

export default (protocol: OpenProtocol, sources: Sources) =>
  actTable(protocol, sources, (act) =>
    actPane(
      lists.map((list) => itemsPanel(protocol, sources, act, list)),
      [
        contradictionsPanel(protocol),
        panel(
          'Рекомендации',
          textBox(protocol, act, { key: 'recomend', name: 'act_rec_more', label, placeholder: label }),
        ),
      ],
    ),
  )
