/*
 * Shows the protocol journal as a page and turns the address parameter `action` into a one-time
 * filter, for signing or for protocols without an act.
 */
import type { Page } from '#lib/page/page.ts'
import { dropParameters } from '#lib/routes.ts'
import { toSign, withoutAct } from './filters.ts'
import { journal } from './journal.ts'
import { countToSign, signsOnceLoaded } from './to-sign.ts'

export default {
  view: journal.view,
  enter(visit) {
    const { action } = visit.params
    if (action) dropParameters()
    const signs = action === 'sign' && countToSign() > 0
    // Marked before the journal is entered, because the mark is looked up when its rows load.
    if (signs) signsOnceLoaded.add(visit)
    const asked = signs ? toSign : action === 'noAct' ? withoutAct : undefined
    journal.within({ stateName: journal.id, askedFilter: () => asked }).enter(visit)
  },
} satisfies Page
