/*
 * Keeps the firm's legal entities together with their stamp images and letterhead templates. The
 * record holds only the stored names of these files, while the bytes go through the firm's file
 * store. Each stamp or template handler first finds the organisation or ends in a 404, and the
 * handlers that alter something write the new names back with `change`. Stamps form a list,
 * whereas letterheads are keyed by type, one file for each.
 */
import {
  type Call,
  defineModule,
  entity,
  FileReply,
  isRecord,
  keepCropped,
  numberOf,
  Refusal,
  record,
  reference,
  type Sent,
  takes,
  text,
  textOf,
  type Value,
  word,
} from '#server/authoring.ts'
import { demandName } from './names.ts'

/**
 * Anything but an array, such as the unset field of a new organisation, reads as an empty list, so
 * callers need no check of their own.
 */
const namesIn = (files?: Value) => (Array.isArray(files) ? files.map(String) : [])

/**
 * The image path is the stored name behind a fixed prefix: 'М.П..svg' gives
 * '/images/users/80_М.П..svg'.
 */
const stampsOf = (files?: Value) => namesIn(files).map((name) => ({ name, img: `/images/users/80_${name}` }))

/** The firm's own legal entities. */
export const organisations = entity({
  path: 'system/sys/orgs',
  fields: {
    name: text(),
    idc: reference('customers'),
    inn: text(),
    ogrn: text(),
    phone: text(),
    email: text(),
    site: text(),
    ceo: reference('system/users'),
    buh: reference('system/users'),
    comments: text(),
    stampFiles: record(), // stored names of its stamps
    letterheads: record(), // type → stored name
  },
  actions: {
    list: 'byId',
    // `stamps` is derived on each request and added beside the raw `stampFiles`; it is not stored.
    info: (organisation) => ({ ...organisation, stamps: stampsOf(organisation.stampFiles) }),
    add: true,
    edit: 'form',
  },
  // Wrapped so that the check's second argument does not become the `field` of `demandName`.
  check: (record) => demandName(record),
  samples: [
    {
      name: 'ООО «Лифт-Эксперт»',
      inn: '7701234560',
      ogrn: '1107746123451',
      phone: '74951234567',
      email: 'info@lift-expert.example',
      stampFiles: ['М.П..svg'],
      ceo: 1,
      buh: 5,
    },
    {
      name: 'АО «Лифтсервис»',
      inn: '5009876546',
      ogrn: '1125009004328',
      phone: '74957654321',
      email: 'info@lift-service.example',
      ceo: 1,
      buh: 5,
    },
  ],
})

/**
 * Gives a row that surely exists, so the handlers can destructure the result without testing it.
 */
function organisationOf({ firm }: Pick<Call, 'firm'>, id: Sent | undefined) {
  const organisation = firm.table(organisations).find(numberOf(id))
  if (!organisation) throw new Refusal(404, { title: 'Организация не найдена' })
  return organisation
}

/**
 * Shared by adding and deleting: `change` maps the old list of names to the new one. It is given a
 * fresh array from `namesIn`, so it cannot alter the stored list directly.
 */
function changeStamps(
  call: Pick<Call, 'firm'>,
  cid: Sent | undefined,
  change: (files: string[]) => string[],
) {
  const { id, stampFiles } = organisationOf(call, cid)
  call.firm.table(organisations).change(id, { stampFiles: change(namesIn(stampFiles)) })
  return { ok: true }
}

export default defineModule({
  entities: [organisations],
  handlers: {
    'system/sys/orgs/stamp/list': takes(['cid'], (call) => ({
      stamps: stampsOf(organisationOf(call, call.fields.cid).stampFiles),
    })),
    'system/sys/orgs/stamp/add': takes(['cid', 'stamp'], (call) => {
      const file = keepCropped(call.firm, call.fields.stamp)
      // Without a kept picture the handler stops before the list is touched, so no empty name gets
      // into `stampFiles`.
      if (!file) throw new Refusal(200, { title: 'Ошибка', mess: 'Выберите изображение' })
      return changeStamps(call, call.fields.cid, (files) => [...files, file])
    }),
    'system/sys/orgs/stamp/delete': takes(['cid', 'file'], (call) =>
      changeStamps(call, call.fields.cid, (files) => files.filter((file) => file !== call.fields.file)),
    ),
    'system/sys/orgs/templateDownload': takes(['id', 'type'], (call) => {
      const { name, letterheads } = organisationOf(call, call.fields.id)
      const stored = isRecord(letterheads) ? String(letterheads[textOf(call.fields.type)]) : ''
      // If the store has no such file, the reply is a Word document generated on the spot with the
      // organisation's name in it.
      return call.firm.files.read(stored) ?? new FileReply('blank.docx', word([name]))
    }),
    'system/sys/orgs/templateUpload': takes(['id', 'type'], (call) => {
      const {
        fields,
        files: [file],
        firm,
      } = call
      // The organisation and the file are both checked before `keep`, so a refused upload leaves
      // nothing in the store.
      const { id, letterheads } = organisationOf(call, fields.id)
      if (!file) throw new Refusal(400, { title: 'Файл не пришёл' })
      const stored = firm.files.keep(file.name, file.bytes)
      // The old map is spread first, so other types survive and a second upload of the same type
      // replaces the first. Spreading `false` adds nothing, which covers an organisation that has
      // no letterheads yet.
      firm.table(organisations).change(id, {
        letterheads: { ...(isRecord(letterheads) && letterheads), [textOf(fields.type)]: stored },
      })
      return { ok: true }
    }),
  },
})
