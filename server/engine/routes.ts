import type { Action, Entity, Handler, Module } from './definition/definitions.ts'
import { helper } from './list/feeds.ts'
import { list } from './list/list.ts'
import { download, removeFile } from './records/attachments.ts'
import { add, edit, info, remove } from './records/records.ts'
import { settings } from './settings.ts'

export interface Routes {
  open: Record<string, Handler>
  signedIn: Record<string, Handler>
}

const actions: Record<Action, (entity: Entity) => Handler> = {
  list,
  info,
  add,
  edit,
  delete: remove,
  helper,
  download,
  removeFile,
}

/** Every path that the modules answer; a handler of their own goes before what the engine would say. */
export function routesOf(modules: Module[]): Routes {
  const signedIn: Record<string, Handler> = {}
  for (const { entities = [], settings: panes = {} } of modules) {
    for (const entity of entities) Object.assign(signedIn, entityRoutes(entity))
    for (const [path, pane] of Object.entries(panes)) signedIn[`${path}/settings`] = settings(path, pane)
  }
  return {
    open: Object.assign({}, ...modules.map((module) => module.openHandlers)),
    signedIn: Object.assign(signedIn, ...modules.map((module) => module.handlers)),
  }
}

function entityRoutes(entity: Entity): Record<string, Handler> {
  const routes = Object.entries(actions).map(([action, handlerFor]): [string, Handler] => {
    const name = entity.actions?.[action as Action] ?? action
    return [name.includes('/') ? name : `${entity.path}/${name}`, handlerFor(entity)]
  })
  return Object.fromEntries(routes)
}
