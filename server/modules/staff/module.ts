import { defineModule, numberOf, Refusal, takes } from '#server/authoring.ts'
import { signedInAs } from '../session.ts'
import { absenceLevels, absences } from './absences.ts'
import { departments } from './departments.ts'
import { inventory, transferAct } from './inventory.ts'
import { listOrClose, sessions } from './sessions.ts'
import { telephony, telephonyOf, telephonySettings } from './telephony.ts'
import { dismissed, users, userWith } from './users.ts'

const fired = takes(['id', 'status'], ({ fields, firm, uid, push }) => {
  const { id } = userWith(firm, fields.id)
  if (id === uid) throw new Refusal(400, { title: 'Ошибка', mess: 'Нельзя уволить самого себя' })
  const status = numberOf(fields.status)
  firm.table(users).change(id, { status })
  if (status === dismissed) push({ cmd: 'sys_user_access', data: { action: 'block' } }, id)
  return { ok: true }
})

export default defineModule({
  entities: [users, departments, absences, inventory, sessions, telephony],
  handlers: {
    'system/users/fired': fired,
    'system/users/loginas': takes(['id'], (call) => signedInAs(userWith(call.firm, call.fields.id), call)),
    'system/users/ats': telephonySettings,
    'system/users/funds/act': transferAct,
    'system/sessions': listOrClose,
  },
  everybodyMay: ['system/sessions'],
  rights: {
    'system/sessions': {},
    'system/users/vacation/list': { rt: absenceLevels },
  },
  session: ({ firm, uid }) => ({
    sets: {
      user: telephonyOf(firm, uid),
      usersList: Object.fromEntries(
        [...firm.table(users)].map(({ id, fname, name, oname }) => [id, { id, fname, name, oname }]),
      ),
    },
  }),
})
