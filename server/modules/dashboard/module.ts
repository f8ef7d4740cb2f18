import { defineModule } from '#server/authoring.ts'
import { calendar, dayPlan, dueWork } from './laboratory.ts'
import { dispatcherRoster, emergencyRoster } from './rosters.ts'

const laboratory = {
  'dashboard/data/reqplan': dayPlan,
  'dashboard/data/reqCalendar': calendar,
  'laboratory/measuring/maintenance/dashboard': dueWork,
}

/** What the start page shows besides the modules' own lists and counters. */
export default defineModule({
  indicators: () => ({ dashboard_message: '', weather: { temp: 21, hum: 40, dd: 'Москве', wmain: 'clear' } }),
  handlers: {
    ...laboratory,
    'dashboard/maintenance/emergencyCalendar': emergencyRoster,
    'dashboard/maintenance/dispatcherCalendar': dispatcherRoster,
  },
  engineerMay: Object.fromEntries(Object.keys(laboratory).map((path) => [path, []])),
})
