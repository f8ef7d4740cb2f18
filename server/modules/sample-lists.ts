/*
 * Generates large tables for the grid and one record for a dialog. Lifts are combined from the
 * shared generators of lifts and places, with 5000 rows that can be edited; signals has a million
 * rows and can just be listed. Rows are made by functions of random, and for signals also of the
 * id, so no big literal is kept here. The three entities share no state and meet only in the
 * module definition at the end.
 */
import { date, defineModule, entity, flag, number, reference, references, text } from '#server/authoring.ts'
import { lift } from '#server/samples/lifts.ts'
import { place } from '#server/samples/places.ts'

/** Long lists for trying out and measuring the grid; no screen of a module shows them. */
const lifts = entity({
  path: 'samples/lifts',
  actions: { list: 'rows', info: 'res', add: true, edit: 'formIfMultipart', delete: true, helper: true },
  engineerMay: ['read'],
  fields: {
    idnum: text(),
    city: text(),
    street: text(),
    house: text(),
    front: number(),
    maker: text(),
    gp: number(),
    speed: number(),
    stops: number(),
    ystart: number(),
    tp: number({ codes: { 1: 'Периодика', 2: 'Частичка', 3: 'Полное', 4: 'Обследование' } }),
    pstat: number(),
    files: number(),
    plandat: date(),
    added: date(),
    sip: reference('system/users'),
    price: number(),
    comment: text(),
  },
  search: ['idnum', 'city', 'street', 'comment'],
  feeds: { sip: 'system/users' },
  samples: {
    count: 5000,
    // The shared generators use their own names, so number, capacity and made are mapped to idnum,
    // gp and ystart. The hour and minute of added start from 10, which gives two digits without
    // padding.
    make: (random) => {
      const { city, street, house } = place(random)
      const { number, maker, capacity, speed, stops, made } = lift(random)
      return {
        idnum: number,
        city,
        street,
        house,
        front: random.whole(1, 8),
        maker,
        gp: capacity,
        speed,
        stops,
        ystart: made,
        tp: random.whole(1, 4),
        pstat: random.pick([-5, 3, 6, 9, 15, 20, 21]),
        files: random.chance(40) ? 1 : 0,
        plandat: random.day(2024, 2027),
        added: `${random.day(2022, 2026)} ${random.whole(10, 18)}:${random.whole(10, 59)}:00`,
        sip: random.whole(1, 60),
        price: random.whole(20, 90) * 100,
        comment: random.chance(20) ? 'Доступ по согласованию' : '',
      }
    },
  },
})

/** A record of each signal of the lifts' dispatch units. */
const signals = entity({
  path: 'samples/signals',
  actions: { list: 'rows' },
  fields: { time: date(), city: text(), street: text(), idnum: text(), code: number(), level: number() },
  samples: {
    count: 1_000_000,
    // The number of a lift runs from 100000 to 799999 and then repeats, so ids 1 and 700001 both
    // give 100001 and some lifts have more than one signal. Hours, minutes and seconds start at 10
    // to need no padding. The place also brings a house, for which signals has no field.
    make: (random, id) => ({
      time: `${random.day(2024, 2026)} ${random.whole(10, 23)}:${random.whole(10, 59)}:${random.whole(10, 59)}`,
      ...place(random),
      idnum: String(100_000 + (id % 700_000)),
      code: random.whole(1, 99),
      level: random.whole(0, 3),
    }),
  },
})

/** The record behind the gallery's dialog with every kind of field. */
const records = entity({
  path: 'samples/records',
  actions: { info: 'res', add: true, edit: 'form', helper: true, download: true },
  attachments: true,
  fields: {
    dat: date(),
    title: text(),
    vrs: text(),
    kind: number(),
    unit: number(),
    respon: reference('system/users'),
    helpers: references('system/users'),
    description: text(),
    state: number(),
    archive: flag(),
    comments: text(),
    enddate: date(),
  },
  samples: [
    { id: 7, dat: '2024-03-05', title: 'Журнал учёта заявок', vrs: '1.2', kind: 1, respon: 2, state: 1 },
  ],
})

/**
 * The one sample of records states its own id, 7, unlike the samples of the other two.
 */
export default defineModule({ entities: [lifts, signals, records] })
