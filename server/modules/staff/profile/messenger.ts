import { randomUUID } from 'node:crypto'
import { isRecord, isTicked, numberOf, Refusal, takes, textOf } from '#server/authoring.ts'
import { users, userWith } from '../users.ts'

const noteOfLink = (code: string) => `telegram link ${code}`

export const telegram = takes(['action', 'getlink', 'tgid'], ({ fields, firm, uid }) => {
  if (fields.action === 'info') {
    const { telegaid: tgid } = userWith(firm, uid)
    if (!isTicked(fields.getlink)) return { tgid }
    const code = randomUUID()
    firm.writeNote(noteOfLink(code), uid)
    return { tgid, link: `/api/system/users/telegram/start?code=${code}` }
  }
  const tgid = textOf(fields.tgid)
  if (!/^\d+$/.test(tgid)) throw new Refusal(400, { mess: 'Telegram ID состоит из цифр', field: 'tgid' })
  firm.table(users).change(uid, { telegaid: tgid })
  return { ok: true, tgid }
})

/** Opening the link does what pressing "Start" in the robot's chat would. */
export const bindByLink = takes(['code'], ({ fields, firm, push }) => {
  const note = noteOfLink(textOf(fields.code))
  const { id } = userWith(firm, Number(firm.note(note)))
  const tgID = String(500_000_000 + id)
  firm.writeNote(note, undefined)
  firm.table(users).change(id, { telegaid: tgID })
  push({ cmd: 'addTelegram', tgID }, id)
  return { mess: 'Telegram привязан, это окно можно закрыть' }
})

export const sendMessage = takes(['users', 'RobotTG', 'text'], ({ fields, firm }) => {
  if (!textOf(fields.text).trim()) throw new Refusal(400, { mess: 'Введите сообщение', field: 'text' })
  const ids = textOf(fields.users).split(',')
  const reached = ids.filter((id) => userWith(firm, id).telegaid)
  if (!reached.length)
    throw new Refusal(400, { title: 'Не отправлено', mess: 'Ни у кого из выбранных не привязан Telegram' })
  return { ok: true, title: 'Отправлено', mess: `Получателей: ${reached.length} из ${ids.length}` }
})

const notices = {
  titles: { laboratory: 'Лаборатория', company: 'Компания' },
  res: {
    laboratory: {
      assigned: { id: 11, comment: 'Мне назначен лифт' },
      approval: { id: 12, comment: 'Протокол ждёт утверждения' },
      verification: { id: 13, comment: 'Истекает поверка моего прибора' },
    },
    company: {
      task: { id: 21, comment: 'Новая задача' },
      news: { id: 22, comment: 'Новость компании' },
    },
  },
}

/** The notices that exist, a user's choice of them, and the subscription of a browser. */
export const notifications = takes(
  ['subscribe', 'list', 'user', 'save', 'name', 'value'],
  ({ fields, firm, uid }) => {
    if (fields.subscribe) return { ok: true }
    if (numberOf(fields.list ?? fields.user ?? fields.save) !== uid)
      throw new Refusal(403, { title: 'Недостаточно прав', mess: 'Это настройки другого сотрудника' })
    if (fields.list) return notices
    const note = `notices of ${uid}`
    const stored = firm.note(note)
    const chosen = isRecord(stored) ? stored : { start: '08:00', end: '20:00' }
    const { start, end, ...boxes } = chosen
    if (fields.user)
      return {
        res: { start, end, list: Object.fromEntries(Object.entries(boxes).filter(([, isOn]) => isOn)) },
      }
    const name = textOf(fields.name)
    firm.writeNote(note, {
      ...chosen,
      [name]: name.includes('__') ? isTicked(fields.value) : textOf(fields.value),
    })
    return { ok: true }
  },
)
