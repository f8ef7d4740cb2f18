import { defineModule } from '../../../../authoring.ts'
import { path } from '../protocols.ts'
import { countToSign, journalList } from './list.ts'

const handlers = { [`${path}/list`]: journalList }

export default defineModule({
  handlers,
  engineerMay: Object.fromEntries(Object.keys(handlers).map((granted) => [granted, []])),
  indicators(call) {
    const count = countToSign(call)
    return { for_sign: count, badge: { req_protocols: count } }
  },
})
