/*
 * Holds the choices for a lift's technical characteristics and offers them as select lists. One
 * table keeps several kinds of equipment apart by `tp`, and `feed` picks the rows of one kind.
 */
import { entity, matching, number, text } from '#server/authoring.ts'
import { deskHelper, type HelperFeed } from '../helper.ts'

/**
 * The keys are stored as `tp` and named again in the feeds below, so they must change together.
 */
const titles = {
  cp: ['УЛ', 'УКЛ', 'ШУЛМ', 'НКУ-МППЛ'],
  gt: ['Червячный', 'Безредукторный'],
  mt: ['Двухскоростной', 'С частотным регулированием'],
  em: ['5АН180', '5АФ200', 'АИР132'],
}

export const equipment = entity({
  path: 'maintenance/params/data',
  actions: { list: 'rows' },
  fields: { status: number(), title: text(), tp: text() },
  samples: Object.entries(titles).flatMap(([tp, names]) => names.map((title) => ({ tp, title }))),
})

export const suspensions = entity({
  path: 'maintenance/params/suspensions',
  actions: {},
  fields: { title: text() },
  samples: [{ title: 'Прямая 1:1' }, { title: 'Полиспастная 2:1' }],
})

/**
 * Without a kind the filter looks for rows whose `tp` is undefined, which suits the suspensions,
 * as they have no such column.
 */
const feed = (of: string, kind?: keyof typeof titles): HelperFeed => ({
  takes: ['null'],
  // The empty choice, with id 0, comes first and disappears once something is typed.
  entries: (firm, asked, typed) => [
    ...(asked.null && !typed ? [{ id: 0, title: String(asked.null) }] : []),
    ...matching({ of, where: ({ tp }) => tp === kind }, asked, typed, firm),
  ],
})

/** The lists of a lift's technical characteristics. */
export const shareHelper = deskHelper({
  feeds: {
    controlSystem: feed(equipment.path, 'cp'),
    gearType: feed(equipment.path, 'gt'),
    motorType: feed(equipment.path, 'mt'),
    electricMotor: feed(equipment.path, 'em'),
    cabSuspension: feed(suspensions.path),
    typecwsuspens: feed(suspensions.path),
    manufacturer: feed('system/factory'),
  },
  checks: {},
  queries: {},
})
