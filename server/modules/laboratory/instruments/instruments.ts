import { date, entity, list, number, reference, text } from '../../../authoring.ts'
import { InstrumentStatus } from '../../value-lists.ts'
import { holderOf } from './holders.ts'
import { sampleInstruments, sampleTypes } from './samples.ts'
import { latestVerification } from './verifications.ts'

export const instrumentTypes = entity({
  path: 'laboratory/measuring/types',
  actions: {},
  fields: { title: text() },
  samples: sampleTypes,
})

export const instruments = entity({
  path: 'laboratory/measuring',
  actions: { list: 'rows', info: 'res', add: true, edit: 'patch', helper: true },
  paths: { helper: 'hint' },
  engineerMay: ['read'],
  fields: {
    invn: text(), // inventory number
    status: { ...reference('system/lists/param'), empty: InstrumentStatus.inUse },
    tp: reference('laboratory/measuring/types'),
    title: text(),
    model: text(),
    znum: text(), // serial number
    yissue: number(), // year of issue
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
    price: number(),
    comment: text(),
    product_params: list(), // kinds of tests it serves, -1 to -41
    fparams: text(), // for the equipment statement: what it measures,
    franges: text(), // in what range
    faccuracies: text(), // and how accurately
    storagetempmin: number(), // °C
    storagetempmax: number(),
    storagehummin: number(), // %
    storagehummax: number(),
    storagepressmin: number(), // kPa
    storagepressmax: number(),
    storageinf: text(), // further conditions of storage
    usetempmin: number(),
    usetempmax: number(),
    usehummin: number(),
    usehummax: number(),
    usepressmin: number(),
    usepressmax: number(),
    spec: text(), // characteristics, as JSON
    maintenance: text(), // maintenance plan, as JSON
    files: text(), // as JSON
  },
  caption: ({ title, model }) => `${title} ${model}`.trim(),
  entry: ({ invn, znum }) => ({ hint: `Инв. № ${invn}, зав. № ${znum}` }),
  search: ['invn', 'title', 'model', 'znum', 'fabname', 'grsi', 'comment'],
  joins({ id, tp }, firm) {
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
  feeds: { list: 'laboratory/measuring' },
  samples: sampleInstruments,
})
