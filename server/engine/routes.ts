/*
 * Turns the modules' declarations into one map from path to route, and tells what in a request was
 * never declared. `routesOf` collects the routes of entities, settings panes and handlers, refuses
 * a repeated path and relaxes the routes that everybody may use. `unknownIn` then looks a request
 * up in the firm's map and lets the route's own `unknown` judge the fields.
 */
import type { Action, Call, Endpoint, Entity, Handler, Module } from './definition/definitions.ts'
import { takes } from './definition/takes.ts'
import { helper } from './list/feeds.ts'
import { list } from './list/list.ts'
import { download, removeFile } from './records/attachments.ts'
import { add, edit, info, remove } from './records/records.ts'
import { settings } from './settings.ts'

export interface Route extends Endpoint {
  /**
   * `nothing` answers without a session, `session` asks for a known uid, and `right` also makes
   * `answerApi` call `demandRight` before the handler.
   */
  needs: 'nothing' | 'session' | 'right'
  /** The sample engineer has the right to it from the start. */
  isEngineers?: boolean
}

const endpoints: [Action, (entity: Entity) => Endpoint][] = [
  ['list', list],
  ['info', info],
  ['add', add],
  ['edit', edit],
  ['delete', remove],
  ['helper', helper],
  ['download', download],
  ['removeFile', removeFile],
]

/**
 * What `read` stands for in an entity's `engineerMay`.
 */
const reading: Action[] = ['list', 'info', 'download']

/** Every path that the modules answer. */
export function routesOf(modules: Module[]): Map<string, Route> {
  const routes = new Map<string, Route>()
  for (const module of modules) {
    const { everybodyMay = [] } = module
    for (const [path, route] of moduleRoutes(module)) {
      if (routes.has(path)) throw new Error(`The path ${path} is defined twice`)
      // Only `right` is lowered, so a route that needs nothing stays open even when `everybodyMay`
      // is `all`.
      const isCommon = route.needs === 'right' && (everybodyMay === 'all' || everybodyMay.includes(path))
      routes.set(path, isCommon ? { ...route, needs: 'session' } : route)
    }
  }
  return routes
}

/** Lists everything in a request that no module declares. */
export function unknownIn(request: Pick<Call, 'path' | 'fields' | 'firm'>): string[] {
  const { path, firm } = request
  const route = firm.routes.get(path)
  if (!route) return [`${path}: unknown path: name it in an entity's actions or in a module's handlers`]
  return route.unknown(request).map((what) => `${path}: unknown ${what}`)
}

/**
 * Pairs and not a map, so that a path repeated within one module survives until `routesOf` can
 * refuse it.
 */
type Routes = [path: string, route: Route][]

const moduleRoutes = ({ entities = [], settings: panes = {}, handlers, openHandlers }: Module): Routes => [
  ...entities.flatMap(entityRoutes),
  ...Object.entries(panes).map(([path, pane]): Routes[number] => [
    `${path}/settings`,
    { ...settings(path, pane), needs: 'right', isEngineers: pane.engineerMay === 'read' },
  ]),
  ...handlerRoutes(handlers, 'right'),
  ...handlerRoutes(openHandlers, 'nothing'),
]

function entityRoutes(entity: Entity): Routes {
  // `['read', 'add']` becomes list, info, download, add; without `engineerMay` nothing is granted.
  const granted = entity.engineerMay?.flatMap((action) => (action === 'read' ? reading : [action])) ?? []
  return endpoints
    .filter(([action]) => entity.actions[action])
    .map(([action, endpointFor]) => {
      // An entity may rename an action. A name with a slash is taken as the whole path; otherwise
      // it goes under the entity's path, as in `orders/list`.
      const name = entity.paths?.[action] ?? action
      const needs = action === 'helper' ? 'session' : 'right'
      return [
        name.includes('/') ? name : `${entity.path}/${name}`,
        { ...endpointFor(entity), needs, isEngineers: granted.includes(action) },
      ]
    })
}

/**
 * A bare function is wrapped as an endpoint that takes no fields; one that reads fields has to be
 * declared with `takes`.
 */
const handlerRoutes = (handlers: Record<string, Handler | Endpoint> = {}, needs: Route['needs']): Routes =>
  Object.entries(handlers).map(([path, handler]) => [
    path,
    { ...(typeof handler === 'function' ? takes([], handler) : handler), needs },
  ])
