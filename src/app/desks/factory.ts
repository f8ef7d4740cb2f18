import './desk.css'
import { dropParameters } from '#lib/routes.ts'
import type { Visit } from '#lib/visit.ts'
import { requestCard } from './card/card.ts'
import type { DeskDefinition, OpenCard } from './desk.ts'
import { requestIntake } from './requests/intake.ts'
import { requestLists } from './requests/lists.ts'
import { numberSearch } from './requests/search.ts'

/** The lists and dialogs of a desk, built from its definition. */
export function requestDesk(desk: DeskDefinition) {
  const edit: OpenCard = (id, listId) => (Number(id) ? card(id, listId) : intake.add())
  const editOpen = (id: number | string) => edit(id, desk.lists.ids.work)
  const refreshLists = () => lists.refresh()

  const intake = requestIntake(desk, editOpen, refreshLists)
  const lists = requestLists(desk, { ...intake, edit, nSearch: numberSearch(desk, edit) })
  const card = requestCard(desk, refreshLists)

  /** Opens the request or the form that the page's parameters ask for, once. */
  function follow({ params }: Visit): void {
    const { action, id, tab: _tab, ...details } = params
    if (!action && !id) return
    dropParameters()
    if (action === 'addRequest') intake.add(details)
    else if (!action && id) editOpen(id)
  }

  return { add: intake.add, edit, tab: lists.tab, onAddress: lists.onAddress, follow }
}
