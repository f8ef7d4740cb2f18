import { bringBackDialogs } from './dialog/container.ts'
import { mayLeave } from './dialog/leaving.ts'
import { isUserAway, letVisitorsAsk } from './dialog/question.ts'
import { ChangeTitle, type Header } from './page/header.ts'
import { keepPage, keptPage, showKept } from './page/kept.ts'
import { notLoadedPage } from './page/not-loaded.ts'
import { drawPage, type Page, pageDestroy, putPageAside } from './page/page.ts'
import { routeTable } from './page/route-table.ts'
import { returnPath } from './session/return.ts'
import { isSignedIn, session } from './session/session.ts'
import { signal } from './signal.ts'
import { hasEdits, isWorthKeeping, takeBackEdits } from './unsaved.ts'
import { type PageParameters, Visit } from './visit.ts'

export interface Route {
  /** Loads the page's code on the first visit. */
  load?: () => Promise<{ default: Page }>
  redirectTo?: string
  /** Open without a session. */
  forAll?: boolean
  /** The default header of the page. */
  header?: Header
}

export type Routes = Record<string, Route>

declare global {
  interface Window {
    PageParams: PageParameters
  }
}

interface Arrival {
  address: string
  params: PageParameters
  after?: () => void
}

let find: (path: string) => { route: Route; params: PageParameters }
let shown = { address: '', visit: new Visit(), place: placeInHistory() }
let turn = {}
let expected: Arrival | undefined
let isAskingToLeave = false

function placeInHistory(): number {
  return window.navigation?.currentEntry?.index ?? 0
}

export const routeChange = { started: signal(), shown: signal<string>() }

export const currentVisit = () => shown.visit

/** While a page waits behind the lock screen, unsaved edits belong to that page, not to the one on screen. */
const mayHoldWork = () => !shown.address.startsWith('/auth/') && !keptPage()

/** Whether leaving the page has to ask. */
const holdsWork = () => mayHoldWork() && hasEdits() && isSignedIn()

const wantedAddress = () => location.hash.slice(1) || '/'

/** Another page is on its way; a dialog opened now would close with the present one. */
export const isNavigating = () => wantedAddress() !== shown.address

/** The parameters of an address. `id` is always a number, 0 for anything else. */
function parametersOf(query: string, named: PageParameters): PageParameters {
  const params: PageParameters = { ...Object.fromEntries(new URLSearchParams(query)), ...named }
  if ('id' in params) params.id = Number(params.id) || 0
  return params
}

export function startRoutes(routes: [path: string, route: Route][], missing: Route): void {
  const match = routeTable(routes)
  find = (path) => match(path) ?? { route: missing, params: {} }
  window.PageParams = {}
  window.addEventListener('hashchange', () => follow())
  follow()
}

async function follow(): Promise<void> {
  const address = wantedAddress()
  const mine = {}
  turn = mine
  const [path = '/', query = ''] = address.split(/\?(.*)/s)
  if (address === shown.address) {
    if (!isAskingToLeave) expected = undefined
    takeBackEdits()
    return routeChange.shown.tell(path)
  }
  if (holdsWork()) return holdBack(address)

  const { route, params } = find(path)
  if (route.redirectTo) return location.replace(`#${route.redirectTo}`)
  if (!route.forAll && !isSignedIn()) return toSignIn()
  const kept = route.forAll ? undefined : keptPage()
  if (kept && kept.address !== address) return location.replace(`#${kept.address}`)

  routeChange.started.tell()
  const page = await loadPage(route)
  if (turn !== mine || !page) return
  // The user may have typed while the next page was loading.
  if (holdsWork()) return holdBack(address)

  const arrival = expected?.address === address ? expected : undefined
  if (!path.startsWith('/auth/')) expected = undefined
  leavePage()
  if (kept) {
    shown = { ...kept, place: placeInHistory() }
    window.PageParams = kept.visit.params
    showKept(kept)
    ChangeTitle({}, kept.visit)
  } else {
    window.PageParams = { ...parametersOf(query, params), ...arrival?.params }
    shown = { address, visit: new Visit(window.PageParams), place: placeInHistory() }
    drawPage(page, shown.visit, route.header)
    window.scrollTo({ top: 0, behavior: 'smooth' })
  }
  if (!route.forAll || isSignedIn()) bringBackDialogs()
  else if (!path.startsWith('/auth/') && !keptPage()) letVisitorsAsk()
  routeChange.shown.tell(path)
  arrival?.after?.()
}

/** Removes the query from the address, so that neither a reload nor the way back repeats what it has asked for. */
export function dropQuery(): void {
  const [path = '/'] = shown.address.split('?')
  shown.address = path
  history.replaceState(history.state, '', `#${path}`)
}

/** The same for a page that acts whenever it gets parameters. */
export function dropParameters(): void {
  for (const name of Object.keys(shown.visit.params)) delete shown.visit.params[name]
  dropQuery()
}

async function loadPage({ load }: Route): Promise<Page | undefined> {
  try {
    return (await load?.())?.default
  } catch (failure) {
    console.error(failure)
    return notLoadedPage
  }
}

/** After the end of a session, a page with unsaved work is kept for its user. */
function leavePage(): void {
  if (isUserAway() && mayHoldWork() && isWorthKeeping()) keepPage(shown, putPageAside)
  else {
    shown.visit.end()
    pageDestroy()
  }
}

function toSignIn(): void {
  location.replace(`#/auth/${session.token.uid ? 'lock' : 'login'}?from=${returnPath(location.hash)}`)
}

/** The page has unsaved edits: goes back to it in the history, asks, and goes on if the user agrees. */
async function holdBack(wanted: string): Promise<void> {
  const way = placeInHistory() - shown.place
  if (way) history.go(-way)
  else {
    history.replaceState(history.state, '', `#${shown.address}`)
    routeChange.shown.tell(shown.address.split('?')[0]!)
  }
  if (isAskingToLeave) return
  isAskingToLeave = true
  const isLeaving = await mayLeave(shown.visit)
  isAskingToLeave = false
  if (!isLeaving) expected = undefined
  else if (way) history.go(way)
  else location.hash = wanted
}

/**
 * Opens a page of the client with parameters and then runs a function. If the page is open already, both take effect
 * at once.
 */
export function openLinkFunc(path: string, params: PageParameters = {}, after?: () => void): void {
  const address = new URL(`#/${path.replace(/^[#/]+/, '')}`, location.href).hash.slice(1)
  if (shown.address === address) {
    Object.assign(shown.visit.params, params)
    window.PageParams = shown.visit.params
    after?.()
    return
  }
  expected = { address, params, after }
  location.hash = address
}
