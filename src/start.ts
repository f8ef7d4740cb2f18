import './assets/styles/main.css'
import { connectModules, formAreas, gatherModules } from './app/modules.ts'
import { notFound } from './app/system/routes.ts'
import { followLoading, removeOverlay } from './layout/loading.ts'
import { applyRememberedLook } from './layout/look/remembering.ts'
import { followOtherWindows } from './layout/windows.ts'
import { sessionStarted, startSession } from './lib/data/session-data.ts'
import { sessionDataLoaded } from './lib/data/settings.ts'
import { findFormsIn } from './lib/form/dialog/registry.ts'
import { followForms } from './lib/form/markup/follow.ts'
import { followTabs } from './lib/page/tabs.ts'
import { routeChange, startRoutes } from './lib/routes.ts'
import { reportUncaughtFailures } from './lib/server/failure.ts'
import { quietly } from './lib/server/request.ts'
import { limitFrames } from './lib/session/frames.ts'
import { isOnPublicPage, isSignedIn, restoreSession, sessionRenewed } from './lib/session/session.ts'
import { openStore } from './lib/session/store.ts'
import { Visit } from './lib/visit.ts'
import { loadForms } from './lib/zurizi.ts'

/** The first screen is shown by then. It needs no forms. */
const firstScreenTime = 2000

const { routes, menu } = gatherModules()

let shell: Promise<typeof import('./layout/shell.ts')>

async function openShell() {
  const code = await import('./layout/shell.ts')
  code.drawShell(menu)
  return code
}

/** Starts the session's services, unless a public page is open, which needs none. */
function startStoredSession(): void {
  const waiting = new Visit()
  const start = () => isSignedIn() && !isOnPublicPage() && startSession()
  sessionStarted.on(() => waiting.end(), waiting)
  routeChange.started.on(start, waiting)
  start()
}

sessionRenewed.on(startStoredSession)

removeOverlay()
applyRememberedLook()
reportUncaughtFailures()
followTabs()
followForms()
findFormsIn(formAreas)
followLoading()
followOtherWindows()
connectModules()
routeChange.shown.on(
  (path) => path.startsWith('/auth/') || isOnPublicPage() || import('./assets/styles/icons.css'),
)
sessionStarted.on(limitFrames)
sessionStarted.on(async (visit) => {
  import('./lib/form/markup/marks.ts')
  visit.after(firstScreenTime, () => quietly(loadForms()))
  shell = openShell()
  const { startServices } = await import('./layout/services/start.ts')
  startServices(visit)
})
sessionDataLoaded.on(async () => (await shell).applyOwnLook())
// Loaded in advance, because locking must work at once, even without a connection.
sessionDataLoaded.on(() =>
  quietly(Promise.all([import('./app/auth/lock.ts'), import('./app/auth/login.ts')])),
)

await openStore()
await restoreSession()
startStoredSession()
startRoutes(routes, notFound)
