import { defineModule } from '../authoring.ts'

/** What the start page shows besides the counters, which the modules add themselves. */
export default defineModule({
  indicators: () => ({ dashboard_message: '', weather: { temp: 21, hum: 40, dd: 'Москве', wmain: 'clear' } }),
})
