/*
 * Serves the start page's data: a handler table joining laboratory queries with two duty rosters,
 * and an indicator built from the newest weather observation. Laboratory paths are kept apart
 * because that object also supplies the keys of the engineer permissions.
 */
import { defineModule } from '#server/authoring.ts'
import { weather } from '../registers/weather.ts'
import { calendar, dayPlan, dueWork } from './laboratory.ts'
import { dispatcherRoster, emergencyRoster } from './rosters.ts'

const laboratory = {
  'dashboard/data/reqplan': dayPlan,
  'dashboard/data/reqCalendar': calendar,
  'laboratory/measuring/maintenance/dashboard': dueWork,
}

/** What the start page shows besides the modules' own lists and counters. */
export default defineModule({
  indicators({ firm }) {
    const observations = firm.table(weather)
    // Reads the last position, so the table needs at least one observation; with none the
    // destructuring throws.
    const { temp, hum, wmain } = observations.at(observations.places - 1)!
    return { dashboard_message: '', weather: { temp, hum, dd: 'Москве', wmain } }
  },
  handlers: {
    ...laboratory,
    'dashboard/maintenance/emergencyCalendar': emergencyRoster,
    'dashboard/maintenance/dispatcherCalendar': dispatcherRoster,
  },
  engineerMay: Object.fromEntries(Object.keys(laboratory).map((path) => [path, []])),
})
