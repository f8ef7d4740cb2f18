/*
 * Gathers the journals into one module with their settings panes. The same list supplies the
 * entities and the engineers' entries for the list paths, so a journal added to it gets both.
 */
import { defineModule } from '../authoring.ts'
import { correspondenceSettings, inbox, outbox } from './registers/correspondence.ts'
import { decree } from './registers/decree.ts'
import { discrepancy } from './registers/discrepancy.ts'
import { environment } from './registers/environment.ts'
import { myTime, myTimeSettings } from './registers/myTime.ts'
import { qmsdocs } from './registers/qmsdocs.ts'
import { qualityRecords } from './registers/quality_records.ts'
import { riskCategories, riskSettings, risks } from './registers/risks.ts'
import { standards } from './registers/standards.ts'
import { weather } from './registers/weather.ts'

/**
 * `riskCategories` stays out of this array: it is registered as an entity but gets no `/list`
 * entry in `engineerMay`, unlike `decree`, which gets `registers/decree/list`.
 */
const registers = [
  decree,
  discrepancy,
  environment,
  inbox,
  myTime,
  outbox,
  qmsdocs,
  qualityRecords,
  risks,
  standards,
  weather,
]

/** The firm's journals, a file for each. */
export default defineModule({
  entities: [...registers, riskCategories],
  settings: {
    'registers/correspondence': correspondenceSettings,
    'registers/myTime': myTimeSettings,
    'registers/risks': riskSettings,
  },
  engineerMay: Object.fromEntries(registers.map(({ path }) => [`${path}/list`, []])),
})
