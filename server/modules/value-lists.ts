import { defineModule, entity, number, reference, text, type Values } from '../authoring.ts'

const lists: Record<string, { cname: string; values: string[] }> = {
  fabcountry: { cname: 'Страны изготовления', values: ['Россия', 'Беларусь', 'Германия', 'Китай', 'Италия'] },
  units: { cname: 'Единицы измерения', values: ['шт.', 'м', 'кг', 'Ом', 'МОм', 'В', 'А'] },
  equipment_status: {
    cname: 'Состояние оборудования',
    values: ['В работе', 'На поверке', 'В ремонте', 'Списано'],
  },
  lift_purpose: { cname: 'Назначение здания', values: ['Жилое', 'Административное', 'Торговое', 'Лечебное'] },
  lift_type: {
    cname: 'Типы лифтов',
    values: ['Пассажирский', 'Грузовой', 'Грузопассажирский', 'Больничный', 'Платформа для инвалидов'],
  },
  types_users_doc: {
    cname: 'Типы документов сотрудников',
    values: ['Удостоверение', 'Диплом', 'Медицинская справка', 'Допуск по электробезопасности'],
  },
}

const categories = entity({
  path: 'system/lists/category',
  fields: { latname: text(), cname: text() },
  actions: { list: 'rows', add: true, edit: 'formIfMultipart' },
  paths: {
    list: 'system/lists/listcategory',
    add: 'system/lists/addcategory',
    edit: 'system/lists/editcategory',
  },
  caption: ({ cname }) => cname,
  samples: Object.entries(lists).map(([latname, { cname }]) => ({ latname, cname })),
})

const values = entity({
  path: 'system/lists/param',
  fields: { pid: reference('system/lists/category'), latname: text(), pname: text(), status: number() },
  actions: { list: 'rows', add: true, edit: 'formIfMultipart' },
  paths: { list: 'system/lists/listparam', add: 'system/lists/addparam', edit: 'system/lists/editparam' },
  caption: ({ pname }) => pname,
  samples: Object.values(lists).flatMap(({ values }, index) =>
    values.map((pname) => ({ pid: index + 1, pname })),
  ),
})

export default defineModule({
  entities: [categories, values],
  session: ({ firm }) => {
    const cat = Object.fromEntries([...firm.table(categories)].map((category) => [category.id, category]))
    const list = Object.fromEntries(Object.keys(cat).map((id): [string, Values] => [id, {}]))
    for (const value of firm.table(values)) Object.assign(list[value.pid] ?? {}, { [value.id]: value })
    return { cat, list }
  },
})
