/*
 * Defines the journals of incoming and outgoing letters, which share a set of fields, and fills
 * them with generated samples. Both generators date a letter by its id through `dayOfLetter`, then
 * use that day for the attached scan too, so the number, date and file name agree.
 */
import { attached, date, entity, reference, type SettingsPane, text } from '#server/authoring.ts'
import { company } from '#server/samples/companies.ts'
import { person, shortName } from '#server/samples/people.ts'
import { address, place } from '#server/samples/places.ts'
import type { Random } from '#server/samples/random.ts'

/**
 * Spread into both journals; `whoresponsible` stays out because it is free text for incoming
 * letters and a user reference for outgoing ones.
 */
const letter = {
  num: text(),
  cinfo: text(),
  ztp: reference('system/sys/orgs'),
  comments: text(),
}

const subjects = {
  inbox: ['Заявка на испытания лифта', 'Запрос копии протокола', 'Претензия по срокам', 'Проект договора'],
  outbox: ['Протоколы испытаний', 'Ответ на претензию', 'Коммерческое предложение', 'Счёт и акт'],
}

const about = (random: Random, subject: string) => `${subject}: ${address(place(random))}`

/**
 * Returns a list in either case, empty when the letter has no scan.
 */
const scan = (random: Random, name: string, dat: string) =>
  random.chance(75) ? [attached(`${name}.pdf`, dat)] : []

export const inbox = entity({
  path: 'registers/correspondence/inbox',
  actions: { list: 'rows', info: 'res', add: true, download: true },
  engineerMay: ['read', 'add'],
  fields: { ...letter, indat: date(), cfrom: text(), whoresponsible: text() },
  attachments: 'ufiles',
  samples: {
    count: 1240,
    make(random, id) {
      // The second argument must equal `count` above, or the dates would stop short of the last
      // day or run past it.
      const indat = dayOfLetter(id, 1240)
      return {
        num: `Вх-${id}`,
        indat,
        cfrom: company(random).name,
        cinfo: about(random, random.pick(subjects.inbox)),
        whoresponsible: shortName(person(random)),
        ztp: random.whole(1, 2),
        comments: random.chance(15) ? 'Ответ до конца недели' : '',
        ufiles: scan(random, `Письмо Вх-${id}`, indat),
      }
    },
  },
})

export const outbox = entity({
  path: 'registers/correspondence/outbox',
  actions: { list: 'rows', info: 'res', add: true, download: true },
  engineerMay: ['read', 'add'],
  fields: { ...letter, senddat: date(), sendto: text(), whoresponsible: reference('system/users') },
  attachments: 'ufiles',
  samples: {
    count: 980,
    make(random, id) {
      // Computed before the record because both `senddat` and the scan need it; 980 repeats
      // `count`.
      const senddat = dayOfLetter(id, 980)
      return {
        num: `Исх-${id}`,
        senddat,
        sendto: company(random).name,
        cinfo: about(random, random.pick(subjects.outbox)),
        whoresponsible: random.whole(1, 60),
        ztp: random.whole(1, 2),
        comments: random.chance(15) ? 'Отправлено заказным письмом' : '',
        ufiles: scan(random, `Письмо Исх-${id}`, senddat),
      }
    },
  },
})

/** Letters are numbered as they come: the first one in January 2023, the last one in December 2026. */
function dayOfLetter(id: number, count: number): string {
  // Spreads ids evenly over 1445 days: id 620 of 1240 lands halfway, on 2024-12-31, and id 1240 on
  // the last day. Working in UTC on both ends keeps the server's time zone from shifting a date.
  const [first, last] = [Date.UTC(2023, 0, 9), Date.UTC(2026, 11, 24)]
  return new Date(first + ((last - first) * id) / count).toISOString().slice(0, 10)
}

/**
 * The samples above write the same prefixes literally, so changing these values does not renumber
 * them.
 */
export const correspondenceSettings: SettingsPane = {
  values: { inbox_prefix: 'Вх-', outbox_prefix: 'Исх-', answer_days: 30, notify: 1 },
  engineerMay: 'read',
}
