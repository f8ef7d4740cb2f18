import { buildMenu, type MenuSection, type TopEntry } from '#layout/menu.ts'
import { moduleActions } from '#layout/module-actions.ts'
import { addService } from '#lib/data/services.ts'
import type { Route, Routes } from '#lib/routes.ts'
import { commands } from '#lib/server/push/push.ts'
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

const found = Object.values(
  import.meta.glob<ModuleRoutes>('./**/routes.ts', { eager: true, import: 'default' }),
)

/** Daily work first. Other sections follow these. */
const sectionOrder = ['laboratory', 'maintenance', 'intercom', 'registers', 'system']

/** Lets the modules follow their pushes, run their services and serve the frame. */
export function connectModules(): void {
  for (const { pushes, services = [], actions } of found) {
    addNew(commands, pushes)
    addNew(moduleActions, actions)
    services.forEach(addService)
  }
}

function addNew(known: object, added: object = {}): void {
  const repeated = Object.keys(added).find((name) => Object.hasOwn(known, name))
  if (repeated) throw new Error(`${repeated} is defined twice`)
  Object.assign(known, added)
}

/** The modules' sections in their order; one that has no entries isn't shown. */
function moduleSections(): MenuSection[] {
  const sections = found.flatMap(({ menu }) => menu ?? [])
  const filled = sections.filter(({ children }) => children?.length).map(({ parent }) => parent)
  const rank = ({ parent }: MenuSection) => [...sectionOrder, parent].indexOf(parent)
  return sections
    .filter(({ parent }) => filled.includes(parent))
    .sort((one, other) => rank(one) - rank(other))
}

/** The pages and the menu of all modules, and of the deployment. */
export function gatherModules(): { routes: [path: string, route: Route][]; menu: TopEntry[] } {
  const maps = window.GMods ?? ([] as Routes[] as RouteMaps)
  const sections = [...(window.GMenus ?? []), ...moduleSections()]
  const modulePages: Routes = {}
  for (const { pages } of found) addNew(modulePages, pages)
  maps.push(modulePages)
  const flat = Object.values(maps).flatMap((map) =>
    Object.entries(map).map(([url, route]) => ({ url, route })),
  )
  const all = [...(window.GRoute ?? []), ...flat]
  Object.assign(window, { GMods: maps, GRoute: all, VendorVars: window.VendorVars ?? {} })
  const menu = buildMenu(sections)
  headLikeMenu(all, menu)
  return { routes: all.map(({ url, route }) => [url, route]), menu }
}

/** A page in the menu has the title and icon of its entry there, unless it has its own. */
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

const pagesWithForms = found.flatMap(({ pages = {} }) =>
  Object.entries(pages).flatMap(([path, { load }]) => (load ? [[path.slice(1), load]] : [])),
)

/** Where the dialogs of each module area stand: in its folder's `forms.ts`, or with the page of that address. */
export const formAreas = Object.fromEntries([...pagesWithForms, ...formFiles])
