/*
 * Answers lookups by public code for protocols, measuring instruments and the shared files of
 * instruments. Protocol and instrument requests pass a common check of the access code and proof
 * before the code is turned into a record id. For instruments and their files, the openSI setting
 * decides what is given out and is read again on each request.
 */
import {
  type Call,
  defineModule,
  demandRight,
  type Firm,
  isRecord,
  noRight,
  Refusal,
  type Sent,
  takes,
  textOf,
  type Values,
} from '#server/authoring.ts'
import { Status } from '../laboratory/codes.ts'
import { sharedFilesOf } from '../laboratory/instruments/documents.ts'
import { instruments } from '../laboratory/instruments/instruments.ts'
import { latestVerification } from '../laboratory/instruments/verifications.ts'
import { lifts } from '../laboratory/requests/lifts.ts'
import { recordFile } from '../laboratory/settings/files.ts'
import { settingOf } from '../laboratory/settings/module.ts'
import { idOfPublicCode } from './codes.ts'

/**
 * publicHandler compares with this object and the module also hands it out as configuration, so a
 * change here reaches both.
 */
const proof = { publicAccessCode: 'sample', publicProofLead: 'kor', publicProofTrail: 'vim' }

/**
 * Used for the handler and for the links to files, so the two can't drift apart.
 */
const filePath = 'laboratory/getinfo/file'

const notFound = (mess: string) => new Refusal(404, { title: 'Код не распознан', mess })

/** Refuses requests without the access code and the proof that the client's public pages send. */
const publicHandler = (answer: (code: string, call: Call<object>) => unknown) =>
  takes(['id', 'AccessCode', 'a'], (call) => {
    const { id, AccessCode, a } = call.fields
    if (AccessCode !== proof.publicAccessCode || a !== btoa(proof.publicProofLead + proof.publicProofTrail))
      throw new Refusal(400, { title: 'Неверный код доступа' })
    return answer(textOf(id), call)
  })

/**
 * A status without an entry here falls back to "Еще не утвержден" in the protocol's reply.
 */
const statusTexts: Record<number, string> = {
  [Status.cancelled]: 'Отменен',
  [Status.approved]: 'Утвержден',
  [Status.sent]: 'Утвержден и отправлен в реестр',
  [Status.published]: 'Опубликован в реестре',
  [Status.revoked]: 'Отозван',
}

const protocol = publicHandler((code, { firm, uid }) => {
  const lift = firm.table(lifts).find(idOfPublicCode('pr', code))
  // An unknown code and a lift whose protocol isn't created get the same answer, so the reply
  // doesn't tell one from the other.
  if (!lift || lift.pstat === Status.notCreated) throw notFound('Протокол с таким кодом не выпускался')
  const { id, prnum, pdate, pstat } = lift
  // If there is no shown record, both parts are undefined and the address becomes an empty string.
  const { city, address_txt } = firm.table(lifts).shown(id) ?? { id }
  const address = [city, address_txt].filter(Boolean).join(', ')
  const res = {
    ...(prnum && { prnum, pdate }),
    address,
    status_txt: statusTexts[pstat] ?? 'Еще не утвержден',
  }
  // Callers with a session also get the record's id; for others the spread adds nothing.
  return { ok: true, res, ...(uid && { pid: id }) }
})

const Audience = { all: 10, staff: 1 }

function openParts(firm: Firm): Values {
  const open = settingOf(firm, 'openSI')
  if (!isRecord(open)) throw noRight('Информация о средствах измерения закрыта')
  return open
}

function instrumentOf(firm: Firm, code: Sent | undefined) {
  const found = firm.table(instruments).find(idOfPublicCode('si', textOf(code)))
  if (!found) throw notFound('Средство измерения с таким кодом не найдено')
  return found
}

const instrument = publicHandler((code, { firm, uid, origin }) => {
  const open = openParts(firm)
  const audience = Number(open.for)
  if (audience !== Audience.all && !uid) throw noRight('Информация открыта только сотрудникам')
  // With 10 everybody gets through, and with 1 a session is enough. Any other value, also a
  // missing one that became NaN, needs a session and the right to the instrument's info.
  if (!Object.values(Audience).includes(audience))
    demandRight({ firm, uid, path: `${instruments.path}/info` })

  const found = instrumentOf(firm, code)
  // An instrument without a verification leaves these five undefined instead of failing.
  const { dend, dver, lab, nsvid, zcode } = latestVerification(found.id, firm) ?? {}
  // Each link repeats the instrument's code, because the file handler has to find the instrument
  // again from the link alone.
  const files = sharedFilesOf(found).map(({ file, name }) => ({
    name,
    file: `${origin}/api/${filePath}?${new URLSearchParams({ id: code, file })}`,
  }))
  // The outer keys are the names of the switches in the setting, and the inner objects hold what
  // is sent when a switch is on.
  const parts = {
    name: { title: found.title },
    mod: { model: found.model },
    year: { year: found.yissue },
    znum: { znum: found.znum },
    zfact: { zfact: found.fabname },
    dprim: { dprim: found.dbuy },
    dent: { dent: found.commissioning },
    pover: { pover: { dend, dver, lab, nsvid, zcode } },
    files: { files },
  }
  const opened = Object.entries(parts).filter(([part]) => open[part])
  // With just name and year switched on, the reply holds title and year side by side. With nothing
  // switched on it is an empty object.
  return { res: Object.assign({}, ...opened.map(([, fields]) => fields)) }
})

/** A plain link has no session. The instrument's code and the file's stored name are sent instead. */
const file = takes(['id', 'file'], ({ fields, firm }) => {
  if (!openParts(firm).files) throw noRight('Файлы средств измерения закрыты')
  // The sent name is just compared with the instrument's shared files, and the name passed on
  // comes from that list. A name that isn't there is passed on as undefined.
  return recordFile(
    firm,
    sharedFilesOf(instrumentOf(firm, fields.id)).find(({ file }) => file === fields.file)?.file,
  )
})

export default defineModule({
  configuration: { outside: proof },
  openHandlers: { 'laboratory/getinfo/pr': protocol, 'laboratory/getinfo/si': instrument, [filePath]: file },
})
