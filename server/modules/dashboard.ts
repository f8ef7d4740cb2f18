import { defineModule } from '../authoring.ts'

/** What the start page counts, until the modules behind the counts answer for themselves. */
export default defineModule({
  indicators: () => ({
    today: 5,
    month: 112,
    work: 38,
    debt: 4,
    for_sign: 0,
    dashboard_message: '',
    weather: { temp: 21, hum: 40, dd: 'Твери', wmain: 'clear' },
  }),
})
