/*
 * Builds the page of one normative document, with a tab for its own fields and two tabs that list
 * its requirements and nonconformities.
 */
import { panel } from '#lib/page/panel.ts'
import { recordFields } from '#lib/record/fields.ts'
import { listTab, recordPage } from '#lib/record/record-page.ts'
import { settingsCrumbs } from '../common.ts'
import { documentFields } from './fields.ts'
import { nonconformities } from './nonconformities.ts'
import { requirements } from './requirements.ts'

export default recordPage<{ id: number; name: string; title?: string }>({
  path: 'laboratory/nd/info',
  name: 'Нормативный документ',
  icon: 'fas fa-scale-balanced',
  crumbs: settingsCrumbs,
  title: ({ name }) => name,
  description: ({ title }) => title,
  tabs: (_, card) => [
    {
      id: 'list-main',
      title: 'Документ',
      content: panel(
        '',
        recordFields(card, {
          id: 'DocumentFields',
          path: 'laboratory/nd/edit',
          parts: documentFields,
          // `name` is the name of the saved field here, not that of the document: saving the title
          // calls `card.change({ title: value })`, which keeps the card's record in step with the
          // form.
          saved: ({ name, value }) => card.change({ [name]: value }),
        }),
      ),
    },
    listTab('Требования', requirements, card),
    listTab('Нарушения', nonconformities, card),
  ],
})
