import {
  demandRight,
  entity,
  type Firm,
  now,
  numberOf,
  Refusal,
  record,
  reference,
  secret,
  takes,
  text,
} from '#server/authoring.ts'
import { closeSession, uidOfToken } from '#server/engine/sessions.ts'
import { sampleDay } from '#server/samples/days.ts'
import { sampleStaff } from './samples.ts'

/** A session under the id of its token. The samples are telephones, whose tokens nobody has. */
export const sessions = entity({
  path: 'system/sessions',
  actions: {},
  fields: {
    uid: reference('system/users'),
    token: secret(),
    ip: text(),
    location: record(),
    first: text(),
    last: text(),
    platform: text(),
    browser: text(),
    version: text(),
  },
  samples: () =>
    sampleStaff().map(({ id, lastip }) => ({
      uid: id,
      ip: lastip,
      location: { country: 'Россия', region: 'Московская область', city: 'Химки' },
      first: `${sampleDay(-12)} 08:41:00`,
      last: `${sampleDay(-1)} 17:05:00`,
      platform: 'Android',
      browser: 'Chrome',
      version: '131.0',
    })),
})

export function noteSession(
  firm: Firm,
  { uid, token, tokenid }: { uid: number; token: string; tokenid: number },
  userAgent = '',
): void {
  const [platform = ''] = /Windows|Android|Mac OS|iPhone|Linux/.exec(userAgent) ?? []
  const [, browser = '', version = ''] = /(Firefox|Chrome|Safari)\/(\d+\.\d+)/.exec(userAgent) ?? []
  firm.table(sessions).set(tokenid, { uid, token, ip: '127.0.0.1', first: now(), platform, browser, version })
}

/** Everybody has his own sessions; those of others need the right. */
export const listOrClose = takes(['id', 'action'], (call) => {
  const { fields, firm, uid, push } = call
  const table = firm.table(sessions)
  if (fields.action !== 'close') {
    const owner = numberOf(fields.id) || uid
    if (owner !== uid) demandRight(call)
    return table
      .pointingAt('uid', owner)
      .filter(({ token }) => !token || uidOfToken(firm, token))
      .map(({ token: _token, uid: _uid, ...session }) => session)
  }
  const session = table.find(numberOf(fields.id))
  if (!session) throw new Refusal(404, { title: 'Сеанс не найден' })
  if (session.uid !== uid) demandRight(call)
  table.remove(session.id)
  closeSession(firm, session.token)
  push({ cmd: 'logout', token: session.token }, session.uid)
  return { ok: true }
})
