/*
 * Shows one set of protocol parameters as a card with tabs. The first tab edits the same fields as
 * the dialog that adds a set, and each kind of assessment then gets a tab with its own pane.
 */
import { panel } from '#lib/page/panel.ts'
import { recordFields } from '#lib/record/fields.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { assessments } from '../../codes.ts'
import { settingsCrumbs } from '../common.ts'
import { kindPane } from './kind-pane.ts'
import { regulationFields } from './list.ts'

export default recordPage<{ id: number; name: string }>({
  path: 'laboratory/rk/info',
  missing: { stay: true },
  name: 'Параметры протоколов',
  icon: 'fas fa-book',
  crumbs: settingsCrumbs,
  title: ({ name }) => name,
  description: () => 'Параметры протоколов (РК)',
  tabs: ({ id }, card) => [
    {
      id: 'rk-main',
      title: 'Общее',
      content: panel(
        '',
        recordFields(card, {
          id: 'RegulationFields',
          path: 'laboratory/rk/edit',
          parts: regulationFields,
          // Copies a saved field into the card's record, from which the title takes `name`;
          // without this the record would keep the old value.
          saved: ({ name, value }) => card.change({ [name]: value }),
        }),
      ),
    },
    ...assessments.codes.map((kind) => ({
      id: `rk-type-test-${kind}`,
      title: assessments.get(kind)!.label,
      content: panel('', card.embed(kindPane(id, Number(kind)))),
    })),
  ],
})
