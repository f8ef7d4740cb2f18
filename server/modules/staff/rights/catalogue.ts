import type { Firm } from '../../../authoring.ts'

const names: Record<string, string> = {
  dashboard: 'Главная панель',
  laboratory: 'Лаборатория',
  maintenance: 'Обслуживание',
  intercom: 'Домофоны',
  registers: 'Журналы',
  customers: 'Контрагенты',
  system: 'Компания',
  users: 'Сотрудники',
  departments: 'Отделы',
  vacation: 'Отсутствия',
  funds: 'Инвентарь',
  docs: 'Документы',
  signs: 'Подписи и штампы',
  experience: 'Стаж',
  banks_details: 'Банковские реквизиты',
  changes: 'Изменения реквизитов',
  agreement: 'Соглашения',
  tasks: 'Задачи',
  complaints: 'Жалобы',
  decree: 'Приказы',
  risks: 'Риски',
  correspondence: 'Корреспонденция',
  factory: 'Производители',
  orgs: 'Организации',
  ats: 'Телефония',
  blacklist: 'Чёрный список',
  import: 'Импорт',
  contracts: 'Договоры',
  requests: 'Заявки',
  protocols: 'Протоколы',
  measuring: 'Средства измерения',
  verif: 'Поверки',
  statistics: 'Статистика',
  kladr: 'Адреса',
  lists: 'Списки',
  access: 'Права доступа',
  accesslist: 'Перечень прав',
  admin: 'Полный доступ',
  loginas: 'Вход как сотрудник',
  fired: 'Увольнение',
  sessions: 'Чужие сеансы',
  zp: 'Расчёт зарплаты',
  settings: 'Настройки',
  list: 'Список',
  info: 'Просмотр',
  add: 'Добавление',
  edit: 'Изменение',
  delete: 'Удаление',
  download: 'Скачивание файлов',
  removeFile: 'Удаление файлов',
}

const nameOf = (key: string) => names[key] ?? key

const labelled = (keys: string[]) => Object.fromEntries(keys.map((key) => [key, nameOf(key)]))

/** Every path that needs a right, with the levels and sub-rights that the modules name for it. */
export function catalogue({ routes, modules }: Firm) {
  const described = Object.fromEntries(modules.flatMap(({ rights = {} }) => Object.entries(rights)))
  const starting = Object.fromEntries(modules.flatMap(({ engineerMay = {} }) => Object.entries(engineerMay)))
  const guarded = [...routes].filter(([, { needs }]) => needs === 'right').map(([path]) => path)
  const methods = [...new Set([...guarded, ...Object.keys(starting), ...Object.keys(described)])].sort()
  const entryOf = (method: string, index: number) => {
    const { rt = null, rx: own } = described[method] ?? {}
    const rx = { ...labelled(method.endsWith('/settings') ? ['edit'] : (starting[method] ?? [])), ...own }
    const path = method.split('/').map(nameOf)
    const restriction = (rt ? 1 : 0) + (Object.keys(rx).length ? 2 : 0)
    return [method, { id: index + 1, desc: path.slice(-2).join(': '), path, restriction, rt, rx }]
  }
  return Object.fromEntries(methods.map(entryOf))
}
