/*
 * Keeps the users registered on the site and counts what is new in the back office. A record with
 * status 0 is new until somebody opens it, which marks it as seen. `badges` counts new users and
 * new feedback from the tables, and `pushBadges` sends both counts whenever one may have changed.
 */
import {
  type Call,
  date,
  entity,
  type Firm,
  number,
  Refusal,
  reference,
  secret,
  text,
  today,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { fullName, person, phone } from '#server/samples/people.ts'
import { accreditationNumber } from './invitations.ts'

const path = 'LicenseView/users'
const seen = 1
const sampleCount = 48

/** Site users and feedback are new while their status is 0. */
const newIn = (firm: Firm, list: string) => [...firm.table(list)].filter(({ status }) => !status).length

export const badges = (firm: Firm) => ({
  lic_users: newIn(firm, path),
  lic_feedback: newIn(firm, 'LicenseView/feedback'),
})

/**
 * Call it after the table has changed, as it counts at once.
 */
export const pushBadges = ({ firm, push }: Pick<Call, 'firm' | 'push'>) =>
  push({ cmd: 'badge', data: badges(firm) })

export const siteUsers = entity({
  path,
  actions: {
    list: 'rows',
    // Reading a record also writes to it: the status must change before the push, or the badge
    // would still count this user.
    info(user, call) {
      call.firm.table(path).change(user.id, { status: seen })
      pushBadges(call)
      return user
    },
    add: true,
    edit: 'form',
    delete: true,
  },
  paths: { delete: 'remove' },
  fields: {
    status: number(),
    fname: text(),
    name: text(),
    oname: text(),
    email: text(),
    is_verified_email: number(),
    phone: text(),
    is_verified_phone: number(),
    compid: reference('customers'),
    datreg: date(),
    ranum: text(),
    comment: text(),
    pwd: secret(),
  },
  joins: (user) => ({
    user_txt: fullName(user),
    v_email: user.is_verified_email,
    v_phone: user.is_verified_phone,
    company: user.compid,
  }),
  joinedAs: { company: reference('customers') },
  // Users added by hand start as seen, so they don't raise the badge.
  initially: () => ({ status: seen, datreg: today() }),
  check({ id, email }, { firm }) {
    // Comparing ids lets a user be saved again with an unchanged email.
    if ([...firm.table(path)].some((other) => other.email === email && other.id !== id))
      throw new Refusal(400, {
        title: 'Не сохранено',
        mess: 'Этот адрес уже зарегистрирован',
        field: 'email',
      })
  },
  samples: {
    count: sampleCount,
    make(random, id) {
      const { fname, name, oname } = person(random)
      // Ids 46 to 48 are new and belong to no company yet. Registration days are six apart: id 48
      // has offset 0, id 47 has -6.
      const isNew = id > sampleCount - 3
      return {
        ...{ fname, name, oname },
        status: isNew ? 0 : seen,
        email: `user${id}@lab.example`,
        is_verified_email: Number(random.chance(80)),
        phone: phone(random),
        is_verified_phone: Number(random.chance(60)),
        compid: isNew ? 0 : random.whole(1, 20),
        datreg: sampleDay((id - sampleCount) * 6),
        ranum: accreditationNumber(random),
      }
    },
  },
})
