/*
 * Supplies the registry's side of the sample data. Its protocols form an entity seeded from the
 * sample protocols that carry a registry id, while employees and equipment are computed from the
 * sample staff and instruments. Registry ids are offset from ours, by 500000 for people and 700000
 * for equipment, so the two kinds of id must not be mixed up. `registryDrafts` reads the entity
 * back and completes drafts from the laboratory's own tables.
 */
import { date, entity, type Firm, flag, text, type Values } from '#server/authoring.ts'
import { once } from '#server/samples/records.ts'
import { addresses } from '../../addresses/addresses.ts'
import { sampleStaff } from '../../staff/samples.ts'
import { Status } from '../codes.ts'
import { sampleInstruments } from '../instruments/samples.ts'
import { sampleProtocols } from '../protocols/samples.ts'
import { lifts } from '../requests/lifts.ts'
import { sampleLifts } from '../requests/samples.ts'

/* What the federal registry itself holds of the sample laboratory; the program and the relay both read it. */

export const laboratoryDepartment = 2

/** Drafts and published protocols under the registry's own ids. */
export const registryProtocols = entity({
  path: 'registry/protocols',
  actions: {},
  fields: { prnum: text(), pdate: date(), addr: text(), cname: text(), published: flag() },
  samples: once(() => {
    // Protocols and lifts share their ids, so this finds the registry id of a lift. Without one,
    // or with 0, the lift adds no row.
    const registryIds = new Map(sampleProtocols().map(({ id, fgisid }) => [id, fgisid]))
    return sampleLifts().flatMap(({ id, pstat, prnum, pdate }) => {
      const fgisid = registryIds.get(id)
      // The address and customer stay unset here; `registryDrafts` fills them in. A protocol in
      // status `sent` is a draft, the others with a registry id are published.
      return fgisid ? { id: fgisid, prnum, pdate, published: Number(pstat !== Status.sent) } : []
    })
  }),
})

/** A protocol as the registry names it. */
export function requisitesOf(firm: Firm, id: number) {
  // An unknown id yields empty requisites and address 0, not an error.
  const { prnum = '', pdate = '', address = 0, rcid_txt = '' }: Values = firm.table(lifts).shown(id) ?? {}
  const addr = firm.captionOf(addresses.path, Number(address))
  return { prnum: String(prnum), pdate: String(pdate), addr, cname: String(rcid_txt) }
}

/** The newest first. */
export const registryDrafts = (firm: Firm) =>
  [...firm.table(registryProtocols)]
    .filter(({ published }) => !published)
    .reverse()
    .map(({ published: _published, ...draft }) => {
      // The lookup goes from the registry's id to our protocol. The draft's id is put back last,
      // because `requisitesOf` works with our id and returns none.
      const [own] = firm.table('laboratory/requests/protocols').pointingAt('fgisid', draft.id)
      return own && !draft.addr ? { ...requisitesOf(firm, own.id), id: draft.id } : draft
    })

/** Trainees are not in the registry. */
export const registryEmployees = once(() =>
  sampleStaff()
    .filter(({ department, funct }) => department === laboratoryDepartment && funct !== 'Стажёр')
    .map(({ id, fname, name, oname, snils }) => ({
      id: 500_000 + id,
      secondName: fname,
      firstName: name,
      patronymic: oname,
      snils,
      workplaces: { functions: ['Проведение испытаний', 'Оформление протоколов'] },
    })),
)

/** The sample instruments, and before them three that only the registry knows. */
export const registryEquipment = once(() =>
  [
    { id: 1001, title: 'Люксметр', model: 'ЛМ-12', znum: '310457', invn: '901', dbuy: '2023-04-11' },
    { id: 1002, title: 'Шумомер', model: 'ШМ-4', znum: '88213', invn: '902', dbuy: '2023-09-05' },
    {
      id: 1003,
      title: 'Дальномер лазерный',
      model: 'ДЛ-60',
      znum: '7040192',
      invn: '903',
      dbuy: '2024-02-20',
    },
    ...sampleInstruments(),
  ].map(({ id, title, model, znum, invn, dbuy }) => ({
    id: 700_000 + id,
    equipment_name: `${title} ${model}`,
    factory_number: znum,
    inventory_number: invn,
    dateIn: dbuy,
  })),
)

/**
 * `importInstrument` takes this type, so the keys built above are also its input. The first row
 * has id 701001 and the name 'Люксметр ЛМ-12'.
 */
export type RegistryInstrument = ReturnType<typeof registryEquipment>[number]
