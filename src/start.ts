import './assets/styles/main.css'
import { gatherModules } from './app/modules.ts'
import { notFound } from './app/system/routes.ts'
import { followLoading } from './layout/loading.ts'
import { buildMenu } from './layout/menu.ts'
import { followOtherWindows } from './layout/windows.ts'
import { sessionStarted, startSession } from './lib/data/session-data.ts'
import { followTabs } from './lib/page/tabs.ts'
import { startRoutes } from './lib/routes.ts'
import { reportUncaughtFailures } from './lib/server/failure.ts'
import { restoreSession } from './lib/session/session.ts'
import { openStore } from './lib/session/store.ts'
import './lib/zurizi.ts'

const { routes, menu } = gatherModules()

reportUncaughtFailures()
followTabs()
followLoading()
followOtherWindows()
sessionStarted.on(async () => {
  const { drawShell } = await import('./layout/shell.ts')
  drawShell(buildMenu(menu))
})

await openStore()
if (restoreSession()) startSession()
startRoutes(routes, notFound)
