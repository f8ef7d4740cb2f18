import type { MenuSection } from '../layout/menu.ts'
import type { Route, Routes } from '../lib/routes.ts'
import type { ModuleRoutes } from './module.ts'

type RouteMaps = Routes[] & Record<string, Routes>

declare global {
  interface Window {
    /** Route maps and menu sections; a deployment may add its own before the client starts. */
    GMods?: RouteMaps
    GMenus?: MenuSection[]
    GRoute?: { url: string; route: Route }[]
  }
}

const found = import.meta.glob<ModuleRoutes>('./*/routes.ts', { eager: true, import: 'default' })

/** The pages and the menu sections of all modules, and of the deployment. */
export function gatherModules(): { routes: [path: string, route: Route][]; menu: MenuSection[] } {
  const maps = window.GMods ?? ([] as Routes[] as RouteMaps)
  const menu = window.GMenus ?? []
  for (const module of Object.values(found)) {
    maps.push(module.pages)
    if (module.menu) menu.push(module.menu)
  }
  const flat = Object.values(maps).flatMap((map) =>
    Object.entries(map).map(([url, route]) => ({ url, route })),
  )
  const all = [...(window.GRoute ?? []), ...flat]
  Object.assign(window, { GMods: maps, GRoute: all })
  return { routes: all.map(({ url, route }) => [url, route]), menu }
}
