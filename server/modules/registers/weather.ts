/*
 * Serves a read-only list of weather observations whose samples are generated backwards from
 * today. The id fixes the time of a row, and observed draws values that suit its month.
 */
import { date, entity, number, text } from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'
import type { Random } from '#server/samples/random.ts'

const count = 4000
const hours = ['00', '06', '12', '18']

const warmSkies = ['clear', 'clear', 'clouds', 'clouds', 'rain', 'drizzle', 'thunderstorm', 'mist']
const coldSkies = ['clear', 'clouds', 'clouds', 'snow', 'snow', 'fog']

/** Four observations a day, that of last midnight being the newest. */
export const weather = entity({
  path: 'registers/weather',
  actions: { list: 'rows' },
  engineerMay: ['read'],
  fields: { dayTime: date(), temp: number(), hum: number(), press: number(), wind: number(), wmain: text() },
  samples: {
    count,
    make(random, id) {
      const before = count - id
      // Rounding up keeps a day's four hours together: id 4000 is today at 00, id 3999 yesterday
      // at 18 and id 3996 yesterday at 00.
      const day = daysAgo(Math.ceil(before / hours.length))
      const hour = hours.at(-before % hours.length)!
      return { dayTime: `${day} ${hour}:00:00`, ...observed(random, Number(day.slice(5, 7))) }
    },
  },
})

function observed(random: Random, month: number) {
  // The cosine puts the coldest month in January, about -8, and the warmest in July, about 20,
  // before the random shift of up to 5.
  const temp = Math.round(6 - 14 * Math.cos(((month - 1) * Math.PI) / 6)) + random.whole(-5, 5)
  return {
    temp,
    hum: random.whole(40, 96),
    press: random.whole(732, 764),
    wind: random.whole(0, 11),
    wmain: random.pick(temp > 2 ? warmSkies : coldSkies),
  }
}
