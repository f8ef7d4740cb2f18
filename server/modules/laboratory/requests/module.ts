/*
 * Registers the requests and their lifts as one module, with the actions that go beyond the two
 * entities added as handlers under the path of the requests.
 */
import { defineModule } from '#server/authoring.ts'
import { addLift, cloneLifts, duplicateLift } from './adding.ts'
import { counters } from './counters.ts'
import { lifts } from './lifts.ts'
import { mergeHandlers } from './merge.ts'
import { confirm, requests } from './requests.ts'
import { editTask, listTasks, qrCodes } from './tasks.ts'

const { path } = requests

export default defineModule({
  entities: [requests, lifts],
  handlers: {
    [`${path}/action`]: confirm,
    [`${path}/clone`]: cloneLifts,
    [`${path}/data/add`]: addLift,
    [`${path}/data/duplicate`]: duplicateLift,
    [`${path}/tasks/list`]: listTasks,
    [`${path}/tasks/edit`]: editTask,
    [`${path}/getQR`]: qrCodes,
    ...mergeHandlers,
  },
  engineerMay: { [`${path}/tasks/list`]: [], [`${path}/tasks/edit`]: [], [`${path}/getQR`]: [] },
  indicators(call) {
    // The counters go out whole, and `nullplan` a second time as the badge of `req_task`.
    const counts = counters(call)
    return { ...counts, badge: { req_task: counts.nullplan } }
  },
})
