import { defineModule } from '../../../authoring.ts'
import { counters } from './counters.ts'
import { lifts } from './lifts.ts'
import { requests } from './requests.ts'

export default defineModule({ entities: [requests, lifts], indicators: counters })
