/*
 * Makes the sample instruments and their history: verifications, handovers, maintenance and
 * repairs. The history starts from stock, which settles the ids, types, purchase days and final
 * holders; the other lists reuse those ids as sid, mid or pid, and repairs are read off the
 * handovers. Days are offsets, negative in the past. The lists draw from separate Randoms with
 * seeds of their own, so an additional draw in one doesn't shift the numbers drawn in another.
 */
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { numbered, once, times } from '#server/samples/records.ts'
import { partiesAs } from '../../customers/samples.ts'
import { sampleEngineerId, staffAs } from '../../staff/samples.ts'
import { Country, InstrumentStatus } from '../../value-lists.ts'

type Model = [type: string, model: string, measures: string, range: string, accuracy: string, price: number]

/** One of each makes an engineer's kit. */
const kit: Model[] = [
  ['Мегаомметр', 'Е6-32', 'Сопротивление изоляции', '1 кОм – 300 ГОм', '±3 %', 42_000],
  [
    'Измеритель сопротивления петли фаза-нуль',
    'ИФН-300',
    'Сопротивление петли',
    '0,01 – 300 Ом',
    '±3 %',
    48_000,
  ],
  ['Омметр', 'М372', 'Переходное сопротивление', '0,1 – 50 Ом', '±1,5 %', 9500],
  ['Мультиметр', 'АРРА 62', 'Напряжение', '0 – 600 В', '±1,5 %', 8700],
  ['Термогигрометр', 'ИВА-6Н-Д', 'Температура, влажность, давление', '−20 – 60 °C', '±0,3 °C', 27_000],
  ['Люксметр', 'ТКА-Люкс', 'Освещённость', '1 – 200 000 лк', '±6 %', 19_000],
  ['Динамометр', 'ДПУ-0,5-2', 'Усилие', '0,025 – 0,5 кН', '±2 %', 16_000],
  ['Тахометр', 'АТТ-6006', 'Линейная скорость', '0,05 – 1999 м/мин', '±0,1 %', 14_000],
  ['Штангенциркуль', 'ШЦ-I-150', 'Линейные размеры', '0 – 150 мм', '±0,05 мм', 2400],
  ['Рулетка измерительная', 'Р5У3П', 'Длина', '0 – 5 м', '±1 мм', 1100],
  ['Секундомер', 'СОПпр-2а', 'Время', '0 – 30 мин', '±1 с', 7800],
  ['Линейка измерительная', 'ЛМ-300', 'Длина', '0 – 300 мм', '±0,1 мм', 600],
  ['Клещи токоизмерительные', 'АРРА А6', 'Сила тока', '0 – 600 А', '±1,9 %', 9900],
  ['Набор щупов', '№ 2', 'Зазор', '0,02 – 0,5 мм', '2 класс', 900],
  ['Толщиномер ультразвуковой', 'А1207', 'Толщина металла', '0,8 – 35 мм', '±0,1 мм', 61_000],
]

/**
 * Types are numbered in the order of the kit, which is what lets stock use index + 1 as tp.
 */
export const sampleTypes = numbered(kit.map(([title]) => ({ title })))

/** Places and staff are offered in one list, so the ids of places lie far above those of the staff. */
const [store, workshop] = [100_001, 100_002]

export const samplePlaces = [
  { id: store, title: 'Склад лаборатории' },
  { id: workshop, title: 'Ремонтная мастерская' },
]

/** The return date of an instrument that has not come back. */
export const notReturned = '2099-12-31'

/** The sample engineer's kit first, then one that is worn out, three spare ones and the other engineers'. */
const stock = once(() => {
  const random = new Random(12)
  // A holder of 0 marks the worn-out kit. With 15 models per kit, ids 1 to 15 belong to the sample
  // engineer, 16 to 30 are worn out, 31 to 75 lie in the store and the rest follow the staff.
  const holders = [sampleEngineerId, 0, store, store, store, ...staffAs('engineer')]
  return numbered(
    holders.flatMap((holder) =>
      kit.map((model, index) => ({ model, tp: index + 1, holder, bought: -random.whole(800, 2200) })),
    ),
  )
})

const plants = ['ООО «Точприбор»', 'АО «Измеритель»', 'ООО «НПП Эталон»']

const conditions = {
  storagetempmin: -20,
  storagetempmax: 50,
  storagehummin: 10,
  storagehummax: 80,
  storagepressmin: 84,
  storagepressmax: 106.7,
  usetempmin: -10,
  usetempmax: 40,
  usehummin: 10,
  usehummax: 90,
  usepressmin: 84,
  usepressmax: 106.7,
}

const plan = {
  1: { plane: 'Внешний осмотр', fact: 'Осмотр и очистка корпуса, проверка комплектности', days: 90 },
  2: { plane: 'Проверка работоспособности', fact: 'Опробование по руководству по эксплуатации', days: 180 },
}

export const sampleInstruments = once(() => {
  const random = new Random(13)
  // Values derived from tp agree among instruments of one type: tp 1 gives grsi 41371-11 and the
  // second plant. The year of issue is read 60 days before the purchase, so it can't be later than
  // it. Draws follow the order of the properties, so moving one changes the samples.
  return stock().map(
    ({ id, tp, holder, bought, model: [title, model, fparams, franges, faccuracies, price] }) => ({
      id,
      invn: String(id).padStart(3, '0'),
      status: holder ? InstrumentStatus.inUse : InstrumentStatus.retired,
      tp,
      title,
      model,
      znum: String(random.whole(1000, 99_999)),
      yissue: Number(sampleDay(bought - 60).slice(0, 4)),
      fgisid: random.chance(80) ? String(700_000 + id) : '',
      grsi: `${40_000 + tp * 1371}-${10 + (tp % 9)}`,
      fabname: plants[tp % plants.length],
      fabcountry: tp === 4 || tp === 8 ? Country.china : Country.russia,
      dbuy: sampleDay(bought),
      commissioning: sampleDay(bought + 7),
      supplier: random.pick(partiesAs('supplier')).legal.cname,
      buydoc: `Накладная № ${random.whole(10, 990)}`,
      price,
      comment: holder ? '' : 'Списан по износу',
      product_params: [tp <= 4 ? '-32' : '-40'],
      fparams,
      franges,
      faccuracies,
      ...conditions,
      spec: JSON.stringify([{ name: fparams, range: franges, accuracy: faccuracies }]),
      maintenance: JSON.stringify(plan),
      files: JSON.stringify([
        { file: `passport-${id}.pdf`, name: 'Паспорт', share: true },
        { file: `purchase-${id}.pdf`, name: 'Накладная', share: false },
      ]),
    }),
  )
})

const verifiers = ['ООО «Центр метрологии»', 'ООО «Поверка-Сервис»', 'АО «Эталон-Тест»']

/** Once a year. The sample engineer's kit is valid for all his protocols in work; of the others some are overdue. */
export const sampleVerifications = once(() => {
  const random = new Random(14)
  return numbered(
    stock().flatMap(({ id: sid, holder, bought }) => {
      // The sample engineer's last verification is at most 360 days old and runs for 364, so it is
      // valid. For other holders 380 days means 16 overdue, and the worn-out kit, pushed back by a
      // further 365, has always expired.
      const latest = -(holder === sampleEngineerId
        ? random.whole(60, 360)
        : random.whole(5, 380) + (holder ? 0 : 365))
      // Bought at -1000 and last verified at -100 gives floor(900 / 365) + 1 = 3 verifications, on
      // -830, -465 and -100. Purchases are at least 800 days old and the latest verification at
      // most 745, so there is always one.
      const count = Math.floor((latest - bought) / 365) + 1
      return times(count, (index) => {
        const day = latest - (count - 1 - index) * 365
        const number = random.whole(100_000_000, 399_999_999)
        const dver = sampleDay(day)
        return {
          sid,
          dver,
          dend: sampleDay(day + 364),
          lab: random.pick(verifiers),
          nsvid: `С-МА/${dver.split('-').reverse().join('-')}/${number}`,
          zcode: 'МА',
          arshin: random.chance(90) ? `1-${number}` : '',
          vfile: index === count - 1 ? `${number}.pdf` : '',
          in_fgis: day < -30 ? 1 : 0,
        }
      })
    }),
  )
})

/** From the store through several hands to the present holder; the first instrument has a long history. */
export const sampleIssues = once(() => {
  const random = new Random(15)
  const earlierHolders = [...staffAs('engineer'), workshop]
  return numbered(
    stock().flatMap(({ id: mid, holder, bought }) => {
      const between = times(mid === 1 ? 10 : random.whole(0, 3), () => random.pick(earlierHolders))
      // A worn-out instrument ends in the store. Equal neighbours collapse, since nobody hands an
      // instrument to himself: store, 7, 7, store becomes store, 7, store.
      const hands = [store, ...between, holder || store].filter((dto, index, all) => dto !== all[index - 1])
      // Spreads the handovers evenly over the time from the purchase to 90 days ago: bought at
      // -1000 with 4 hands, they fall on -1000, -773, -545 and -318.
      const handedOver = (index: number) =>
        sampleDay(bought + Math.floor((index * (-bought - 90)) / hands.length))
      // A return falls on the day of the next handover, so there are no gaps, and the last hand
      // keeps the instrument.
      return hands.map((dto, index) => ({
        mid,
        dto,
        dplace: handedOver(index),
        eplace: index === hands.length - 1 ? notReturned : handedOver(index + 1),
        comment: dto === workshop ? 'Плановый ремонт' : '',
      }))
    }),
  )
})

const metrologist = 'Орлова Н. П.'

/** Each entry of the plan was done once and is planned again. */
export const sampleMaintenance = once(() => {
  const random = new Random(16)
  return stock()
    .filter(({ holder }) => holder)
    .flatMap(({ id: pid }) =>
      Object.entries(plan).flatMap(([key, { plane, fact, days }]) => {
        // Work with a 90-day interval was done 1 to 93 days ago, so its next date lies between 89
        // days ahead and 3 days past.
        const day = -random.whole(1, days + 3)
        const entry = { pid, t_plane: Number(key), t_plane_txt: plane, fact, who: metrologist }
        return [
          { ...entry, t_date: sampleDay(day), finished: 1, nextDate: sampleDay(day + days) },
          { ...entry, t_date: sampleDay(day + days) },
        ]
      }),
    )
})

/** One for each stay in the workshop; the first instrument has had one in any case. */
export const sampleRepairs = once(() => {
  const random = new Random(17)
  // The workshop is never the last hand in sampleIssues, so these stays have real return dates.
  const stays = sampleIssues().filter(({ dto }) => dto === workshop)
  return [{ mid: 1, dplace: sampleDay(-400), eplace: sampleDay(-380) }, ...stays].map(
    ({ mid, dplace, eplace }) => ({
      pid: mid,
      s_date: dplace,
      e_date: eplace,
      cid: random.pick(partiesAs('supplier')).id,
      info: random.pick(['Повреждён корпус', 'Нестабильные показания', 'Показания вне допуска']),
      work: 'Замена изношенных деталей, регулировка',
      who: metrologist,
    }),
  )
})
