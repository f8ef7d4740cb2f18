import { defineModule, isRecord, isTicked, numberOf, takes, textOf } from '#server/authoring.ts'
import { actionsOf } from '#server/engine/history.ts'
import { users, userWith } from '../users.ts'
import { documents } from './documents.ts'
import { experience } from './experience.ts'
import { heldInstruments, track } from './field-work.ts'
import { bindByLink, notifications, sendMessage, telegram } from './messenger.ts'
import { signHandlers, signs } from './signs.ts'

/** A ticked box is a key of the record, an unticked one is absent. */
const personalSetting = takes(['n', 'v'], ({ fields, firm, uid }) => {
  const { crm_settings } = userWith(firm, uid)
  const name = textOf(fields.n)
  const { [name]: _before, ...others } = isRecord(crm_settings) ? crm_settings : {}
  firm.table(users).change(uid, { crm_settings: isTicked(fields.v) ? { ...others, [name]: 1 } : others })
  return { ok: true }
})

export default defineModule({
  entities: [documents, experience, signs],
  handlers: {
    ...signHandlers,
    'system/users/MySettings': personalSetting,
    'system/users/telegram': telegram,
    'system/users/sendMess': sendMessage,
    'system/users/pusher': notifications,
    'system/users/lastAction': takes(['id'], ({ fields, firm }) => ({
      res: actionsOf(firm, numberOf(fields.id)),
    })),
    'system/users/getGeo': track,
    'dashboard/data/measverif': heldInstruments,
  },
  openHandlers: { 'system/users/telegram/start': bindByLink },
  everybodyMay: ['system/users/MySettings', 'system/users/telegram', 'system/users/pusher'],
  engineerMay: { 'dashboard/data/measverif': [] },
})
