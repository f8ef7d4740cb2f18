import {
  type Call,
  date,
  entity,
  type Firm,
  list,
  number,
  numberOf,
  Refusal,
  record,
  reference,
  type Sent,
  text,
} from '#server/authoring.ts'
import { Assessment, Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { journalListing } from './journal/listing.ts'
import { sampleProtocols } from './samples.ts'

export const path = 'laboratory/requests/protocols'

/** What a protocol has besides its lift's fields, under the lift's id. Its status is the lift's `pstat`. */
export const protocols = entity({
  path,
  actions: { download: true, removeFile: true },
  paths: { download: `${path}/files/download`, removeFile: `${path}/files/remove` },
  engineerMay: ['download', 'removeFile'],
  attachments: true,
  fields: {
    rksid: number(), // parameter set of the regulation card
    mname: text(), // the kind that lays out its tables
    wparams: list(), // codes of the replaced elements
    // Texts, because an empty one is not 0.
    temp: text(),
    hum: text(),
    pressure: text(),
    ex_date: date(), // end of the service life
    psucc: reference('system/users'), // approver
    signs1: number(), // signatures of the tester, the second tester and the approver
    signs2: number(),
    signps: number(),
    cert_status: number(),
    cert_info: record(), // why a signature failed, by user
    scan_prot: text(), // stored names of the scans
    scan_act: text(),
    scan_made: text(), // the protocol's scan that the server generated last
    fgisid: number(), // id in the federal registry
    outId: number(), // the lift's id at the maintenance desk
    positions: number(), // how often a position was sent
    notes: record(),
    w_print: number(), // 1 once the act was printed
  },
  ...journalListing,
  samples: sampleProtocols,
})

export const refusal = (mess: string) => new Refusal(200, { title: 'Ошибка', mess })

export function liftOf({ firm, fields }: Call<{ id?: Sent }>) {
  const lift = firm.table(lifts).find(numberOf(fields.id))
  if (!lift) throw new Refusal(404, { title: 'Ошибка', mess: 'Лифт не найден в заявках' })
  return lift
}

/** The protocol that a request names, with its lift. */
export function protocolOf(call: Call<{ id?: Sent }>) {
  const lift = liftOf(call)
  const protocol = call.firm.table(protocols).find(lift.id)
  if (!protocol || lift.pstat === Status.notCreated) throw refusal('Протокол еще не создан')
  return { lift, protocol, id: lift.id, status: lift.pstat }
}

export const assessmentOf = (firm: Firm, id: number) =>
  Number(firm.table(lifts).shown(id)?.tp) || Assessment.periodic
