import {
  type Block,
  type Call,
  date,
  entity,
  keepCropped,
  number,
  numberOf,
  Refusal,
  reference,
  russianDate,
  storedFile,
  takes,
  text,
  textOf,
  today,
  word,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { times } from '#server/samples/records.ts'
import { staffAs } from './samples.ts'

const path = 'system/users/funds'
const mostAtOnce = 100

const goods = [
  {
    ftype: 1,
    fname: 'Служебный фургон',
    manufacture: 'Автозавод «Волжский»',
    fmodel: 'Ф-2',
    fprice: 1_450_000,
  },
  { ftype: 2, fname: 'Ноутбук для выездов', manufacture: 'Вектор', fmodel: 'Н-15', fprice: 68_900 },
  { ftype: 3, fname: 'Защищённый смартфон', manufacture: 'Вектор', fmodel: 'С-8', fprice: 21_490 },
  { ftype: 4, fname: 'Настольный телефон', manufacture: 'Связьприбор', fmodel: 'Т-21', fprice: 5_200 },
  { ftype: 6, fname: 'Костюм рабочий', manufacture: 'Спецшвей', fmodel: 'Монтажник', fprice: 4_750.5 },
  { ftype: 7, fname: 'Трекер автомобильный', manufacture: 'Связьприбор', fmodel: 'ГТ-3', fprice: 3_900 },
]

const countIn = ({ fields }: Call) => Math.min(numberOf(fields.count) || 1, mostAtOnce)

export const inventory = entity({
  path,
  actions: { list: 'rows', info: 'bare', add: true, edit: 'formIfMultipart' },
  alsoTakes: ['slim', 'count'],
  fields: {
    photo: text(),
    ftype: number(),
    fname: text(),
    manufacture: text(),
    fmodel: text(),
    dbuy: date(),
    compbuy: number(), // the own organisation that bought it
    fshop: text(), // supplier
    fprice: number(),
    touser: reference('system/users'), // who answers for it
    dtouser: date(),
    tousercomment: text(),
    snum: text(),
    fp1: text(),
    fp2: text(),
    fp3: text(),
  },
  check({ fname }) {
    if (!fname) throw new Refusal(400, { mess: 'Укажите наименование', field: 'fname' })
  },
  saved(item, call, before) {
    const table = call.firm.table(path)
    const photo = keepCropped(call.firm, call.fields.slim) ?? item.photo
    table.change(item.id, { photo })
    if (!before) times(countIn(call) - 1, () => table.add({ ...item, photo, snum: '' }))
  },
  savedReply: ({ id }, call) => ({
    rows: times(countIn(call), (next) => call.firm.table(path).shown(id + next)),
  }),
  samples: {
    count: 84,
    make(random, id) {
      const bought = -random.whole(40, 1200)
      const holder = {
        touser: random.pick([...staffAs('engineer'), ...staffAs('mechanic')]),
        dtouser: sampleDay(bought + 7),
      }
      const purchase = { dbuy: sampleDay(bought), compbuy: random.whole(1, 2), fshop: 'ООО «Снабжение»' }
      return {
        ...goods[id % goods.length],
        ...purchase,
        snum: `SN${random.whole(100_000, 999_999)}`,
        ...(random.chance(75) && holder),
      }
    },
  },
})

export const transferAct = takes(['from', 'list', 'date', 'download'], ({ fields, firm }) => {
  if (fields.download) return storedFile(firm, textOf(fields.download))
  const items = textOf(fields.list)
    .split(',')
    .flatMap((id) => firm.table(inventory).find(Number(id)) ?? [])
  if (!items.length) throw new Refusal(400, { title: 'Ошибка', mess: 'Записи не найдены' })
  const columns = ['Наименование', 'Серийный №', 'Кому'].map((heading) => ({ heading }))
  const rows = items.map(({ fname, snum, touser }) => [
    fname,
    snum,
    firm.captionOf('system/users', touser) || 'на склад',
  ])
  const lines: Block[] = [
    { heading: `Акт передачи от ${russianDate(textOf(fields.date) || today())}`, level: 1 },
    ['Передаёт', firm.captionOf('system/sys/orgs', numberOf(fields.from))],
    { columns, rows },
  ]
  return { ok: true, file: firm.files.keep('Акт передачи.docx', word(lines)) }
})
