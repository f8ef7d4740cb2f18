/*
 * Ties laboratory staff and instruments to their records in the federal registry. `bindStaff` and
 * `bindInstrument` share one request parser, `binding`, and store the registry id as text in
 * `fgisid`, where empty means unbound. The name that the registry gives a person is kept apart, as
 * a note of the firm under the key from `registryName`; `bindStaff` writes it and `staffInfo`
 * reads it back.
 */
import {
  type Call,
  type Endpoint,
  type Firm,
  numberOf,
  recordOf,
  type SentRecord,
  textOf,
} from '#server/authoring.ts'
import { fullName } from '#server/samples/people.ts'
import { dismissed, users } from '../../staff/users.ts'
import { instruments } from '../instruments/instruments.ts'
import { refusal } from '../protocols/protocols.ts'
import { laboratoryDepartment } from './federal.ts'

const registryName = (uid: number) => `registry name of ${uid}`

export function staffInfo({ firm }: Call) {
  const staff = [...firm.table(users)].filter(
    ({ department, status }) => department === laboratoryDepartment && status !== dismissed,
  )
  const members = staff.map((user) => {
    const { id, funct, snils, ava, fgisid } = user
    return { id, fio: fullName(user), funct, snils, ava, fgisid: Number(fgisid) || 0 }
  })
  const bound = members.filter(({ fgisid }) => fgisid)
  const fgis = bound.map(({ id, fgisid }) => ({
    uid: id,
    fid: fgisid,
    fio: firm.note(registryName(id)) ?? '',
  }))
  return { res: { users: members, fgis } }
}

/**
 * A falsy result makes `binding` refuse the request.
 */
type Bind = (firm: Firm, id: number, fgisid: string, record: SentRecord) => unknown

/** Takes `<prefix>_<our id>` with the chosen registry id or -1, and the registry's records as `id_<registry id>`. */
const binding = (prefix: string, bind: Bind): Endpoint => ({
  handle({ fields, firm }) {
    // With `user_12=500012` the name is `user_12`, our id 12 and the chosen record `id_500012`.
    const name = Object.keys(fields).find((sent) => sent.startsWith(`${prefix}_`)) ?? ''
    const chosen = numberOf(fields[name])
    const record = recordOf(fields[`id_${chosen}`])
    // -1 removes a binding, so it needs no registry record and is stored as an empty text.
    if (chosen !== -1 && !record.id) throw refusal('Запись во ФГИС не найдена')
    const id = Number(name.slice(prefix.length + 1))
    if (!bind(firm, id, chosen > 0 ? String(chosen) : '', record)) throw refusal('Запись не найдена')
    return { ok: true }
  },
  // Lets through bare numbers, `id_<number>` and `<prefix>_<number>`, and reports other names.
  unknown: ({ fields }) =>
    Object.keys(fields)
      .filter((name) => !new RegExp(`^(\\d+|(id|${prefix})_\\d+)$`).test(name))
      .map((name) => `field "${name}": a binding takes only its select and the registry's records`),
})

export const bindStaff = binding('user', (firm, id, fgisid, { fio }) => {
  firm.writeNote(registryName(id), textOf(fio))
  return firm.table(users).change(id, { fgisid })
})

export const bindInstrument = binding('fgis', (firm, id, fgisid) =>
  firm.table(instruments).change(id, { fgisid }),
)
