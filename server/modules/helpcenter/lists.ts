/*
 * Defines two tables, devices that can be edited and certificates that are listed, and puts them
 * into one module. Devices refuse a blank name before saving and settle a missing status after it;
 * certificates get generated samples.
 */
import { date, defineModule, entity, number, Refusal, text } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { lift } from '#server/samples/lifts.ts'
import { deviceSamples } from './samples.ts'

const devicesPath = 'helpcenter/lists/pd'

const devices = entity({
  path: devicesPath,
  fields: {
    status: number(),
    pname: text(),
    nt: number(),
    tp: text(),
    tr: text(),
    n_tp: text(),
    n_tr: text(),
    sinn: number(),
    ts: number(),
    drange: text(),
  },
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  check({ pname }) {
    if (!pname.trim()) throw new Refusal(200, { title: 'Ошибка', mess: 'Укажите название автомата' })
  },
  /** A device that is saved without a status counts as reviewed. */
  saved({ id }, { fields, firm }) {
    // The sent fields are tested, not the stored record, so a form that leaves the status out or
    // empty has 0 written over it.
    if (!fields.status) firm.table(devicesPath).change(id, { status: 0 })
  },
  samples: deviceSamples,
})

const certificates = entity({
  path: 'helpcenter/lists/certs',
  fields: {
    dnumber: text(),
    xdate: date(),
    endDate: date(),
    manufacterName: text(),
    productIdentificationName: text(),
  },
  actions: { list: 'rows' },
  samples: {
    count: 24,
    make(random) {
      const { maker, model } = lift(random)
      // With an age of 1500 days the end lies 1825 - 1500 = 325 days ahead, so the sample
      // certificates are all still running.
      const age = random.whole(30, 1500)
      return {
        dnumber: `ЕАЭС RU С-RU.ЛФ${random.whole(10, 99)}.В.00${random.whole(100, 999)}`,
        xdate: sampleDay(-age),
        endDate: sampleDay(5 * 365 - age),
        manufacterName: maker,
        productIdentificationName: `Лифт пассажирский ${model}`,
      }
    },
  },
})

export default defineModule({ entities: [devices, certificates] })
