import { GConf } from './config.ts'
import { ask } from './dialog/question.ts'
import type { Header } from './page/header.ts'
import { drawPage, type Page, pageDestroy } from './page/page.ts'
import { returnPath } from './session/return.ts'
import { isSignedIn, session } from './session/session.ts'
import { signal } from './signal.ts'
import { type Parameters, Visit } from './visit.ts'

export interface Route {
  /** Loads the page's code on the first visit. */
  load?: () => Promise<{ default: Page }>
  redirectTo?: string
  /** Open without a session. */
  forAll?: boolean
  /** What heads the page where it doesn't say so itself. */
  header?: Header
}

export type Routes = Record<string, Route>

declare global {
  interface Window {
    PageParams: Parameters
  }
}

interface Arrival {
  path: string
  params: Parameters
  after?: () => void
}

const table: { segments: string[]; route: Route }[] = []
let notFound: Route = {}
let shown = { address: '', visit: new Visit() }
let turn = {}
let expected: Arrival | undefined
let isAskingToLeave = false

export const routeChange = { started: signal(), shown: signal<string>() }

export const currentVisit = () => shown.visit

const segmentsOf = (path: string) => path.split('/').filter(Boolean)

function find(path: string): { route: Route; params: Parameters } {
  const wanted = segmentsOf(path)
  const fits = ({ segments }: { segments: string[] }) =>
    segments.length === wanted.length &&
    segments.every((segment, place) => segment.startsWith(':') || segment === wanted[place])
  const entry = table.find(fits)
  const named = entry?.segments.flatMap((segment, place) =>
    segment.startsWith(':') ? [[segment.slice(1), decodeURIComponent(wanted[place]!)]] : [],
  )
  return { route: entry?.route ?? notFound, params: Object.fromEntries(named ?? []) }
}

/** The parameters of an address; an `id` among them is a number, 0 when it is none. */
function parametersOf(query: string, named: Parameters): Parameters {
  const params: Parameters = { ...Object.fromEntries(new URLSearchParams(query)), ...named }
  if ('id' in params) params.id = Number(params.id) || 0
  return params
}

export function startRoutes(routes: [path: string, route: Route][], missing: Route): void {
  for (const [path, route] of routes) table.push({ segments: segmentsOf(path), route })
  notFound = missing
  window.PageParams = {}
  window.addEventListener('hashchange', () => follow())
  window.addEventListener('beforeunload', (event) => GConf.ConfBack && event.preventDefault())
  follow()
}

async function follow(): Promise<void> {
  const address = location.hash.slice(1) || '/'
  const mine = {}
  turn = mine
  if (address === shown.address) return routeChange.shown.tell(address)
  if (GConf.ConfBack) return holdBack(address)

  const [path = '/', query = ''] = address.split(/\?(.*)/s)
  const { route, params } = find(path)
  if (route.redirectTo) return location.replace(`#${route.redirectTo}`)
  if (!route.forAll && !isSignedIn()) return toSignIn()

  routeChange.started.tell()
  const page = await route.load?.().then((code) => code.default)
  if (turn !== mine || !page) return

  const arrival = expected?.path === path ? expected : undefined
  if (!path.startsWith('/auth/')) expected = undefined
  shown.visit.end()
  pageDestroy()
  window.PageParams = { ...parametersOf(query, params), ...arrival?.params }
  shown = { address, visit: new Visit(window.PageParams) }
  drawPage(page, shown.visit, route.header)
  window.scrollTo({ top: 0, behavior: 'smooth' })
  routeChange.shown.tell(path)
  arrival?.after?.()
}

function toSignIn(): void {
  location.replace(`#/auth/${session.token.uid ? 'lock' : 'login'}?from=${returnPath(location.hash)}`)
}

/** The page holds unsaved edits: it stays until the user says that they may go. */
async function holdBack(wanted: string): Promise<void> {
  history.replaceState(history.state, '', `#${shown.address}`)
  if (isAskingToLeave) return
  isAskingToLeave = true
  const answer = await ask({
    icon: 'warning',
    title: 'Есть не сохраненные изменения',
    text: 'Если Вы покинете страницу, то изменения не запишутся',
    buttons: [
      { id: 'stay', label: 'Остаться' },
      { id: 'leave', label: 'Покинуть станицу', look: 'secondary' },
    ],
  })
  isAskingToLeave = false
  if (answer?.button === 'leave') {
    GConf.ConfBack = false
    location.hash = wanted
  } else expected = undefined
}

/**
 * Opens a page of the client with parameters, and runs a function there. On another page both reach the new page
 * once it is shown.
 */
export function openLinkFunc(path: string, params: Parameters = {}, after?: () => void): void {
  const address = `/${path.replace(/^[#/]+/, '')}`
  if (shown.address === address) {
    Object.assign(shown.visit.params, params)
    window.PageParams = shown.visit.params
    after?.()
    return
  }
  expected = { path: address, params, after }
  location.hash = address
}
