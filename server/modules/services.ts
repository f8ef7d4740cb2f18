import { type Call, defineModule, entity, now, Refusal, reference, text, textOf } from '../authoring.ts'
import { certificateWith, challengeFor } from '../outside/signature.ts'
import { users } from './system.ts'

/** Telephone numbers that are not put through. */
const blackList = entity({
  path: 'system/ats/blacklist',
  fields: { phone: text(), user: reference('system/users'), dat: text() },
})

/** What the search over the whole system looks through: its groups, and where their records are kept. */
const searched = {
  addresses: 'system/kladr',
  clients: 'customers',
  contracts: 'customers/contracts',
  staff: 'system/users',
  protocols: 'laboratory/requests/protocols',
  si: 'laboratory/measuring',
}

const mostFound = 7

function search({ firm, fields }: Call) {
  const wanted = textOf(fields.q).trim().toLowerCase()
  const groups = Object.entries(searched).map(([group, path]) => {
    const items = []
    for (const { id, funct = '', ava = '' } of wanted ? firm.table(path) : []) {
      const title = firm.captionOf(path, id)
      if (title.toLowerCase().includes(wanted)) items.push({ id, title, hint: funct, ava })
      if (items.length === mostFound) break
    }
    return [group, { items }] as const
  })
  return Object.fromEntries(groups.filter(([, { items }]) => items.length))
}

/** The user proves with a signature that the certificate is his own. */
function bindCertificate({ fields, firm, uid }: Call) {
  if (fields.remove) return { ok: firm.table(users).change(uid, { certs: '', certid: '' }) !== undefined }
  const [, thumbprint = ''] = Buffer.from(textOf(fields.add), 'base64').toString('utf8').split(':')
  const certificate = certificateWith('thumbprint', thumbprint)
  if (!certificate || !fields.sign) throw new Refusal(400, { title: 'Сертификат не привязан' })
  firm.table(users).change(uid, { certs: certificate.serialNumber.toUpperCase(), certid: '1' })
  return { ok: true }
}

/** The codes on papers and devices read `m:12` for an instrument, `p:34` for a protocol. */
function decoded(code: string) {
  const [, type, id] = /^([a-z]):(\d+)$/.exec(code) ?? []
  if (!type) throw new Refusal(404, { title: 'Код не распознан' })
  return { type, id: Number(id) }
}

export default defineModule({
  entities: [blackList],
  openHandlers: {
    'auth/certAuth': ({ fields }) => ({ code: challengeFor(textOf(fields.sn)) }),
  },
  handlers: {
    'system/globalsearch': search,
    'system/qr_decode': ({ fields }) => decoded(textOf(fields.data)),
    'system/etp': bindCertificate,
    'system/users/pusher': () => ({ ok: true }),
    'system/feedback': () => ({ ok: true, title: 'Спасибо, мы прочитаем' }),
    'system/ats/blacklist': ({ fields, firm, uid }) => {
      const table = firm.table(blackList)
      const { id } = table.add({ phone: textOf(fields.phone), user: uid, dat: now() })
      return { ok: true, rows: [table.shown(id)] }
    },
  },
})
