import { buildMenu, type MenuSection, type TopEntry } from '../layout/menu.ts'
import type { Route, Routes } from '../lib/routes.ts'
import type { ModuleRoutes } from './module.ts'

type RouteMaps = Routes[] & Record<string, Routes>

declare global {
  interface Window {
    /** Route maps and menu sections; a deployment may add its own before the client starts. */
    GMods?: RouteMaps
    GMenus?: MenuSection[]
    GRoute?: { url: string; route: Route }[]
    /** Libraries of a deployment's own pages, by name. */
    VendorVars?: Record<string, string | string[]>
  }
}

const found = import.meta.glob<ModuleRoutes>('./*/routes.ts', { eager: true, import: 'default' })

/** The pages and the menu of all modules, and of the deployment. */
export function gatherModules(): { routes: [path: string, route: Route][]; menu: TopEntry[] } {
  const maps = window.GMods ?? ([] as Routes[] as RouteMaps)
  const sections = window.GMenus ?? []
  for (const module of Object.values(found)) {
    maps.push(module.pages)
    if (module.menu) sections.push(module.menu)
  }
  const flat = Object.values(maps).flatMap((map) =>
    Object.entries(map).map(([url, route]) => ({ url, route })),
  )
  const all = [...(window.GRoute ?? []), ...flat]
  Object.assign(window, { GMods: maps, GRoute: all, VendorVars: window.VendorVars ?? {} })
  const menu = buildMenu(sections)
  headLikeMenu(all, menu)
  return { routes: all.map(({ url, route }) => [url, route]), menu }
}

/** A page that stands in the menu is headed like its entry there, unless it says otherwise. */
function headLikeMenu(pages: { url: string; route: Route }[], menu: TopEntry[]): void {
  for (const section of menu)
    for (const { name, ico, url } of section.children) {
      const page = pages.find((one) => one.url === `/${section.url}/${url}`)
      if (page)
        page.route.header = { t: name, icon: ico, p: [{ a: `#/${section.url}`, n: section.name ?? '' }] }
    }
}

const formFiles = Object.entries(import.meta.glob('./**/forms.ts')).map(([file, load]) => [
  file.slice('./'.length, -'/forms.ts'.length),
  load,
])

const pagesWithForms = Object.values(found).flatMap(({ pages }) =>
  Object.entries(pages).flatMap(([path, { load }]) => (load ? [[path.slice(1), load]] : [])),
)

/** Where the dialogs of each module area stand: in its folder's `forms.ts`, or with the page of that address. */
export const formAreas = Object.fromEntries([...pagesWithForms, ...formFiles])
