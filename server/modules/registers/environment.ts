/*
 * Defines the journal of indoor conditions, with temperature, humidity and pressure kept as text,
 * and generates its daily sample entries.
 */
import { date, entity, text } from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'

const count = 900

/** What the laboratory's staff have measured: one entry a day. */
export const environment = entity({
  path: 'registers/environment',
  actions: { list: 'rows', add: true },
  engineerMay: ['read', 'add'],
  fields: { zdat: date(), temp: text(), hum: text(), press: text(), comments: text() },
  samples: {
    count,
    // Counts back from today, so the highest id is the newest: id 900 falls on today and id 1 lies
    // 899 days back.
    make: (random, id) => ({
      zdat: daysAgo(count - id),
      temp: `${random.whole(19, 24)}.${random.whole(0, 9)}`,
      hum: String(random.whole(35, 62)),
      press: String(random.whole(735, 760)),
      comments: random.chance(4) ? 'Включён увлажнитель' : '',
    }),
  },
})
