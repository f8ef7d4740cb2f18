import type { Page } from '../../../../lib/page/page.ts'
import { dropQuery } from '../../../../lib/routes.ts'
import { withoutAct } from './filters.ts'
import { journal } from './journal.ts'

const list = journal.within({
  stateName: journal.id,
  askedFilter: ({ params }) => (params.action === 'noAct' ? withoutAct : undefined),
})

export default {
  view: list.view,
  enter(visit) {
    list.enter(visit)
    if (visit.params.action) dropQuery()
  },
} satisfies Page
