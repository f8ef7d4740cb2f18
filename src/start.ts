import './assets/styles/main.css'
import type { ModuleRoutes } from './app/module.ts'
import { notFound } from './app/system/routes.ts'
import { buildMenu, type MenuSection } from './layout/menu.ts'
import { sessionStarted, startSession } from './lib/data/session-data.ts'
import { followTabs } from './lib/page/tabs.ts'
import { type Route, type Routes, startRoutes } from './lib/routes.ts'
import { reportUncaughtFailures } from './lib/server/failure.ts'
import { restoreSession } from './lib/session/session.ts'
import { openStore } from './lib/session/store.ts'
import './lib/zurizi.ts'

declare global {
  interface Window {
    /** Route maps and menu sections; a deployment may add its own before the client starts. */
    GMods?: Routes[] & Record<string, Routes>
    GMenus?: MenuSection[]
    GRoute?: { url: string; route: Route }[]
  }
}

const modules = import.meta.glob<ModuleRoutes>('./app/*/routes.ts', { eager: true, import: 'default' })

const routeMaps = (window.GMods ?? []) as Routes[] & Record<string, Routes>
const menuSections = window.GMenus ?? []
for (const { pages, menu } of Object.values(modules)) {
  routeMaps.push(pages)
  if (menu) menuSections.push(menu)
}
const routes = [
  ...(window.GRoute ?? []),
  ...Object.values(routeMaps).flatMap((map) => Object.entries(map).map(([url, route]) => ({ url, route }))),
]
Object.assign(window, { GMods: routeMaps, GRoute: routes })

reportUncaughtFailures()
followTabs()
sessionStarted.on(async () => {
  const { drawShell } = await import('./layout/shell.ts')
  drawShell(buildMenu(menuSections))
})

await openStore()
if (restoreSession()) startSession()
startRoutes(
  routes.map(({ url, route }) => [url, route]),
  notFound,
)
