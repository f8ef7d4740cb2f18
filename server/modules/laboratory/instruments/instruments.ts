/*
 * Defines the register of measuring instruments and of their types. A record holds what was
 * entered; the type's name, the present holder and the latest verification are joined to it from
 * other tables. The list can be narrowed to instruments that are free on a day, and a query gives
 * the next inventory number or tips for a form field. Both of these, and the check for a repeated
 * inventory number, go through the entire register.
 */
import {
  date,
  entity,
  type Firm,
  list,
  numberOf,
  optionalNumber,
  Refusal,
  reference,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { InstrumentStatus } from '../../value-lists.ts'
import { settingOf } from '../settings/module.ts'
import { holderOf, isFreeOn } from './holders.ts'
import { sampleInstruments, sampleTypes } from './samples.ts'
import { latestVerification } from './verifications.ts'

export const instrumentTypes = entity({
  path: 'laboratory/measuring/types',
  actions: {},
  fields: { title: text() },
  samples: sampleTypes,
})

const all = (firm: Firm) => [...firm.table('laboratory/measuring')]

function nextInventoryNumber(firm: Firm): string {
  // Inventory numbers that aren't numeric count as 0, and the leading 0 keeps an empty register
  // from giving -Infinity. A highest number of 047 leads to 048, and 999 to 1000.
  const last = Math.max(0, ...all(firm).map(({ invn }) => Number(invn) || 0))
  return String(last + 1).padStart(3, '0')
}

/** The values that other instruments have in a field. For a title or a model the type comes along. */
function tipsFor(name: string, typed: string, firm: Firm) {
  const found = all(firm).filter(
    (one) => one[name] && String(one[name]).toLowerCase().includes(typed.toLowerCase()),
  )
  const tips = found.map(({ [name]: value, title, tp }) => {
    const type = { title, tp, tp_txt: firm.captionOf(instrumentTypes.path, Number(tp)) }
    return [value, { value, ...(['title', 'model'].includes(name) && type) }] as const
  })
  // Keyed by value, so repeats collapse: the tip keeps the place of the first instrument with that
  // value and takes the type of the last.
  return [...new Map(tips).values()]
}

export const instruments = entity({
  path: 'laboratory/measuring',
  actions: {
    // Rows show the country's caption in the field where the record has its id.
    list: (reply) => ({
      ...reply,
      rows: reply.rows.map((row) => ({ ...row, fabcountry: row.fabcountry_txt })),
    }),
    info: (instrument) => {
      // Wrapping and flattening accepts a single kind as well as a list: ['-32'] becomes { '-32':
      // '-32' }.
      const kinds = [instrument.product_params].flat().map((kind) => [kind, kind])
      return { res: { ...instrument, product_params: Object.fromEntries(kinds) } }
    },
    add: true,
    edit: 'patch',
    helper: true,
  },
  paths: { helper: 'hint' },
  engineerMay: ['read'],
  fields: {
    invn: text(), // inventory number
    status: { ...reference('system/lists/param'), empty: InstrumentStatus.inUse },
    tp: reference('laboratory/measuring/types'),
    title: text(),
    model: text(),
    znum: text(), // serial number
    yissue: optionalNumber(), // year of issue
    fgisid: text(), // id in the accreditation registry
    grsi: text(), // number of its type in the state register
    fabname: text(), // maker
    fabcountry: reference('system/lists/param'),
    dbuy: date(), // accepted on
    commissioning: date(),
    soft_name: text(), // built-in software
    soft_vers: text(),
    supplier: text(),
    buydoc: text(), // purchase document
    price: optionalNumber(),
    comment: text(),
    product_params: list(), // kinds of tests it serves, -1 to -41
    fparams: text(), // for the equipment statement: what it measures,
    franges: text(), // in what range
    faccuracies: text(), // and how accurately
    storagetempmin: optionalNumber(), // °C
    storagetempmax: optionalNumber(),
    storagehummin: optionalNumber(), // %
    storagehummax: optionalNumber(),
    storagepressmin: optionalNumber(), // kPa
    storagepressmax: optionalNumber(),
    storageinf: text(), // further conditions of storage
    usetempmin: optionalNumber(),
    usetempmax: optionalNumber(),
    usehummin: optionalNumber(),
    usehummax: optionalNumber(),
    usepressmin: optionalNumber(),
    usepressmax: optionalNumber(),
    spec: text(), // characteristics, as JSON
    maintenance: text(), // maintenance plan, as JSON
    files: text(), // as JSON
  },
  caption: ({ title, model }) => `${title} ${model}`.trim(),
  entry: ({ invn, znum }, firm) => ({ hint: `Инв. № ${settingOf(firm, 'InvN_SI')}${invn}, зав. № ${znum}` }),
  search: ['invn', 'title', 'model', 'znum', 'fabname', 'grsi', 'comment'],
  joins({ id, tp }, firm) {
    // An instrument without a verification gets blanks; verif_a is 1 when arshin is filled.
    const { dver = '', dend = '', nsvid = '', arshin = '' } = latestVerification(id, firm) ?? {}
    return {
      name: firm.captionOf(instrumentTypes.path, tp),
      place: holderOf(id, firm),
      verif_d: dver,
      verif_e: dend,
      verif_n: nsvid,
      verif_a: arshin ? 1 : 0,
    }
  },
  joinedAs: { verif_d: date(), verif_e: date() },
  feeds: {
    list: {
      of: 'laboratory/measuring',
      takes: ['date', 'free'],
      // Without free the filter lets everything through. With it, an instrument in the store
      // passes, since places don't count as holders, and one that an employee has on that day
      // doesn't; a retired one fails on its status.
      where: ({ id, status }, { date, free }, firm) =>
        !numberOf(free) || (status === InstrumentStatus.inUse && isFreeOn(id, textOf(date), firm)),
    },
  },
  queries: takes(['h', 'q', 'tp', 'dt', 'name', 'lg'], ({ fields, firm }) =>
    fields.h === 'nextinvn'
      ? { id: nextInventoryNumber(firm) }
      : tipsFor(textOf(fields.name), textOf(fields.q), firm),
  ),
  check({ id, invn }, { firm }) {
    // The record itself is skipped, or an edit would collide with its own number. Blank numbers
    // may repeat. The comparison is by text, so 7 and 007 are different.
    if (invn && all(firm).some((other) => other.id !== id && other.invn === invn))
      throw new Refusal(400, { mess: 'Такой инвентарный номер уже есть', field: 'invn' })
  },
  samples: sampleInstruments,
})
