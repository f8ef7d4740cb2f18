import { defineModule } from '#server/authoring.ts'
import { correspondenceSettings, inbox, outbox } from './correspondence.ts'
import { decree } from './decree.ts'
import { discrepancy } from './discrepancy.ts'
import { environment } from './environment.ts'
import { myTime, myTimeSettings } from './myTime.ts'
import { qmsdocs } from './qmsdocs.ts'
import { qualityRecords } from './quality_records.ts'
import { riskCategories, riskSettings, risks } from './risks.ts'
import { standards } from './standards.ts'
import { weather } from './weather.ts'

/** The firm's journals, a file for each. */
export default defineModule({
  entities: [
    decree,
    discrepancy,
    environment,
    inbox,
    myTime,
    outbox,
    qmsdocs,
    qualityRecords,
    risks,
    riskCategories,
    standards,
    weather,
  ],
  settings: {
    'registers/correspondence': correspondenceSettings,
    'registers/myTime': myTimeSettings,
    'registers/risks': riskSettings,
  },
})
