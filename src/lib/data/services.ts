import type { Visit } from '../visit.ts'
import { sessionStarted } from './session-data.ts'
import { data, type SessionData, sessionDataLoaded } from './settings.ts'

/** Something that runs beside the pages for a whole session, such as the softphone or the chat. */
export interface Service {
  /** Whether this session needs it; called after each load of the session data. */
  when?: (data: SessionData) => unknown
  /** Called once a session. The visit ends when the session is locked or ended. */
  start: (session: Visit) => unknown
}

const services: Service[] = []
let session: { visit: Visit; isLoaded: boolean; started: Set<Service> } | undefined

export function addService(service: Service): void {
  services.push(service)
  startNeeded()
}

function startNeeded(): void {
  if (!session?.isLoaded || !session.visit.alive) return
  const { visit, started } = session
  // Asynchronous, so that a failing service doesn't keep the others from starting.
  services.forEach(async (service) => {
    if (started.has(service) || (service.when && !service.when(data))) return
    started.add(service)
    await service.start(visit)
  })
}

sessionStarted.on((visit) => {
  session = { visit, isLoaded: false, started: new Set() }
})

sessionDataLoaded.on(() => {
  if (session) session.isLoaded = true
  startNeeded()
})
