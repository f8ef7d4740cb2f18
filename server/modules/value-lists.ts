import { defineModule, entity, type Feed, number, reference, text, type Values } from '#server/authoring.ts'
import { demandName } from './company/names.ts'

export const Country = { russia: 1, china: 4 } as const
export const InstrumentStatus = { inUse: 8, retired: 9 } as const
export const LiftType = {
  passenger: 31,
  goods: 32,
  passengerAndGoods: 33,
  hospital: 34,
  smallGoods: 35,
} as const

const liftTypesId = 5

interface SampleList {
  latname: string
  cname: string
  firstId: number
  /** A title, or a title with the Latin key by which screens know it. */
  values: (string | [pname: string, latname: string])[]
}

/** Screens name the lists 1, 3 and 5 and the values 8 and 9 by their ids: add new lists at the end. */
const lists: SampleList[] = [
  {
    latname: 'fabcountry',
    cname: 'Страны изготовления',
    firstId: Country.russia,
    values: ['Россия', 'Беларусь', 'Германия', 'Китай', 'Италия'],
  },
  {
    latname: 'units',
    cname: 'Единицы измерения',
    firstId: 12,
    values: ['шт.', 'м', 'кг', 'Ом', 'МОм', 'В', 'А'],
  },
  {
    latname: 'equipment_status',
    cname: 'Состояние оборудования',
    firstId: InstrumentStatus.inUse,
    values: ['Действующее', 'Выведено из эксплуатации', 'На поверке', 'В ремонте'],
  },
  {
    latname: 'lift_purpose',
    cname: 'Назначение здания',
    firstId: 21,
    values: ['Жилое', 'Административное', 'Торговое', 'Лечебное'],
  },
  {
    latname: 'Tipy_liftov',
    cname: 'Типы лифтов',
    firstId: LiftType.passenger,
    values: [
      ['Пассажирский', 'Passazhirskiy'],
      ['Грузовой', 'Gruzovoy'],
      ['Грузопассажирский', 'Gruzopassazhirskiy'],
      ['Больничный', 'Bolnichnyy'],
      ['Малый грузовой', 'Malyy_gruzovoy'],
    ],
  },
  {
    latname: 'types_users_doc',
    cname: 'Типы документов сотрудников',
    firstId: 41,
    values: ['Удостоверение', 'Диплом', 'Медицинская справка', 'Допуск по электробезопасности'],
  },
]

export const liftTypeFeed: Feed = { of: 'system/lists/param', where: ({ pid }) => pid === liftTypesId }

const categories = entity({
  path: 'system/lists/category',
  fields: { latname: text(), cname: text() },
  actions: { list: 'rows', add: true, edit: 'formIfMultipart' },
  paths: {
    list: 'system/lists/listcategory',
    add: 'system/lists/addcategory',
    edit: 'system/lists/editcategory',
  },
  alsoTakes: ['more'],
  check: ({ cname }) => demandName({ name: cname }, 'cname'),
  caption: ({ cname }) => cname,
  samples: lists.map(({ latname, cname }) => ({ latname, cname })),
})

const values = entity({
  path: 'system/lists/param',
  fields: { pid: reference('system/lists/category'), latname: text(), pname: text(), status: number() },
  actions: { list: 'rows', add: true, edit: 'formIfMultipart' },
  paths: { list: 'system/lists/listparam', add: 'system/lists/addparam', edit: 'system/lists/editparam' },
  alsoTakes: ['more'],
  check: ({ pname }) => demandName({ name: pname }, 'pname'),
  caption: ({ pname }) => pname,
  samples: lists.flatMap(({ firstId, values }, index) =>
    values.map((value, place) => {
      const [pname, latname] = typeof value === 'string' ? [value, ''] : value
      return { id: firstId + place, pid: index + 1, pname, latname }
    }),
  ),
})

export default defineModule({
  entities: [categories, values],
  session: ({ firm }) => {
    const cat = Object.fromEntries([...firm.table(categories)].map((category) => [category.id, category]))
    const list = Object.fromEntries(Object.keys(cat).map((id): [string, Values] => [id, {}]))
    for (const value of firm.table(values)) Object.assign(list[value.pid] ?? {}, { [value.id]: value })
    const items = firm
      .table(values)
      .pointingAt('pid', liftTypesId)
      .map(({ id, pname, latname }) => ({ id, name: pname, field: latname }))
    return { cat, list, sets: { lists: { Tipy_liftov: { items } } } }
  },
})
