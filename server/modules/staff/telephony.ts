import {
  entity,
  type Firm,
  flag,
  isTicked,
  Refusal,
  secret,
  takes,
  text,
  textOf,
  type Values,
} from '#server/authoring.ts'
import { sampleStaff, staffAs } from './samples.ts'
import { users, userWith } from './users.ts'

/** An employee's account at the telephone exchange, under the employee's id. The dispatchers have one. */
export const telephony = entity({
  path: 'system/users/telephony',
  actions: {},
  fields: { enabled: flag(), phone: text(), secret: secret() },
  samples: () =>
    sampleStaff().map(({ id, internum }) => ({
      enabled: Number(staffAs('dispatcher').includes(id)),
      phone: internum,
      secret: `sip-${internum}`,
    })),
})

/** The port on which a firm's exchange listens. */
export const exchangePorts = new WeakMap<Firm, number>()

export const accountWith = (firm: Firm, phone: string) =>
  [...firm.table(telephony)].find((account) => account.enabled && account.phone === phone)

export function telephonyOf(firm: Firm, uid: number): Values {
  const account = firm.table(telephony).find(uid)
  const port = exchangePorts.get(firm)
  if (!account?.enabled || !port) return {}
  return { phone: { server: '127.0.0.1', port, phone: account.phone, secret: account.secret } }
}

export const telephonySettings = takes(['id', 'action', 'enabled', 'phone', 'secret'], ({ fields, firm }) => {
  const { id, internum } = userWith(firm, fields.id)
  const before = firm.table(telephony).find(id) ?? { enabled: 0, phone: internum, secret: '' }
  if (fields.action === 'info') return { id, enabled: before.enabled, phone: before.phone }
  const enabled = Number(isTicked(fields.enabled))
  const account = { enabled, phone: textOf(fields.phone), secret: textOf(fields.secret) || before.secret }
  if (enabled && !/^\d{3,}$/.test(account.phone))
    throw new Refusal(400, { mess: 'Номер состоит из трёх или более цифр', field: 'phone' })
  if (enabled && !account.secret) throw new Refusal(400, { mess: 'Укажите пароль', field: 'secret' })
  if (enabled && (accountWith(firm, account.phone)?.id ?? id) !== id)
    throw new Refusal(400, { mess: 'Этот номер занят', field: 'phone' })
  firm.table(telephony).set(id, account)
  firm.table(users).change(id, { internum: account.phone })
  return { ok: true }
})
