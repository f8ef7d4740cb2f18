import type { Visit } from '../visit.ts'
import { RequestFailure } from './request.ts'

/** How long the request under way may still answer once its run is to stop. */
const lastPatience = 3000

/** For the requests of a run: each has its outcome, or fails like a lost one soon after the run was stopped. */
export function patienceOf(running: Visit) {
  const givenUp = new Promise<never>((_, giveUp) => {
    running.onEnd(() => setTimeout(() => giveUp(new RequestFailure(0, '')), lastPatience))
  })
  givenUp.catch(() => {})
  return <T>(request: Promise<T>): Promise<T> => Promise.race([request, givenUp])
}
