import { type Feed, type Firm, matching, type SentRecord, textOf } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { users } from '../../staff/users.ts'

const StaffStatus = { working: 0, dismissed: 9, onLeave: 20 }

/** A staff member with the ways to reach him; everybody with a phone is known to the robot. */
export function personRecord(firm: Firm, id: number) {
  const user = firm.table(users).find(id)
  if (!user) return { id: 0 }
  const { phone, whatsapp, talkme } = user
  return { id, name: firm.captionOf(users.path, id), phone, whatsapp, talkme, telegram: phone ? 1 : 0 }
}

/** Employees on leave are away for ten more days, and have a substitute. */
export function absenceOf(firm: Firm, id: number) {
  const user = firm.table(users).find(id)
  if (user?.status !== StaffStatus.onLeave) return undefined
  const colleague = [...firm.table(users)].find(
    ({ funct, status }) => funct === user.funct && status === StaffStatus.working,
  )
  const zid = colleague?.id ?? 0
  return { bend: sampleDay(10), zid, zid_txt: firm.captionOf(users.path, zid), comment: 'Отпуск' }
}

/** The entries of the select of mechanics, after the choice for somebody who is not on the staff. */
export function mechanicEntries(position: string, firm: Firm, asked: SentRecord, typed: string) {
  const feed: Feed = {
    of: users.path,
    where: ({ funct, status }) => funct === position && status !== StaffStatus.dismissed,
  }
  const entries = matching(feed, asked, typed, firm).map(({ id }) => {
    const { name = '', ...contacts } = personRecord(firm, Number(id))
    const until = absenceOf(firm, Number(id))?.bend.split('-').reverse().join('.')
    return { ...contacts, title: name, ...(until && { vocation: until, hint: `Отсутствует по ${until}` }) }
  })
  return typed || !asked.null ? entries : [{ id: 0, title: textOf(asked.null) }, ...entries]
}
