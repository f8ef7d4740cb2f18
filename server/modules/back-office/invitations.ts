/*
 * Keeps the laboratories that are invited to use the product, with a made-up accreditation
 * register to look them up in. `registerEntry` supplies both the samples and the answers of
 * `checkRegister`, so the two agree on a company. `sendInvitation` sends no mail; it checks the
 * record and moves a new one on to sent.
 */
import { entity, number, numberOf, Refusal, takes, text, textOf } from '#server/authoring.ts'
import { company } from '#server/samples/companies.ts'
import { fullName, person, phone } from '#server/samples/people.ts'
import { address, place } from '#server/samples/places.ts'
import { Random, seedOf } from '#server/samples/random.ts'

const Status = { new: 0, sent: 1, interested: 5, joined: 19, notToDisturb: 99 }

export const accreditationNumber = (random: Random) => `RA.RU.21ЛФ${random.whole(10, 99)}`

/**
 * The INN seeds the generator, so the same INN gives the same entry on every call. Changing the
 * order of the draws changes all entries.
 */
function registerEntry(inn: string) {
  const random = new Random(seedOf(inn))
  const site = `lab${random.whole(100, 999)}.example`
  return {
    regNumber: accreditationNumber(random),
    email: `info@${site}`,
    phone: phone(random),
    site,
    headPost: random.pick(['Начальник лаборатории', 'Руководитель ИЛ']),
    hpFIO: fullName(person(random)),
  }
}

export const invitations = entity({
  path: 'LicenseView/invitation',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  fields: {
    status: number(),
    orgname: text(),
    inn: text(),
    ogrn: text(),
    addr: text(),
    nral: text(),
    fio: text(),
    headpost: text(),
    headmen: text(),
    phone: text(),
    email: text(),
    site: text(),
    comments: text(),
  },
  order: 'id desc',
  check({ orgname }) {
    if (!orgname.trim()) throw new Refusal(400, { mess: 'Укажите организацию', field: 'orgname' })
  },
  samples: {
    count: 60,
    make(random, id) {
      const { name, inn, ogrn } = company(random)
      // Email, phone and site keep their names and are spread below; the other three are stored
      // under different ones.
      const { regNumber, headPost, hpFIO, ...contacts } = registerEntry(inn)
      // Ids 55 to 60 are certain to be new, so there are invitations left to send. The first 54
      // get any status.
      const status = id > 54 ? Status.new : random.pick(Object.values(Status))
      return {
        ...{ status, inn, ogrn, ...contacts },
        orgname: `ООО «${random.pick(['ИЦ', 'ИЛ', 'Эксперт'])} ${name.replace(/^.*«/, '')}`,
        addr: address(place(random)),
        fio: fullName(person(random)),
        nral: regNumber,
        headpost: headPost,
        headmen: hpFIO,
        comments: status === Status.interested ? 'Просили показать протоколы' : '',
      }
    },
  },
})

/** All sample companies are accredited, and no entrepreneur is. Entrepreneurs have the longer INN. */
export const checkRegister = takes(['inn'], ({ fields }) => {
  const inn = textOf(fields.inn)
  return { res: inn.length === 10 ? [registerEntry(inn)] : [] }
})

export const sendInvitation = takes(['id'], ({ fields, firm }) => {
  const table = firm.table(invitations)
  const invitation = table.find(numberOf(fields.id))
  // An unknown id ends here too, with the same message.
  if (!invitation?.email) throw new Refusal(400, { mess: 'Не указан Email' })
  if (invitation.status === Status.notToDisturb) throw new Refusal(400, { mess: 'Просили не беспокоить' })
  // Sending again must not set a later status, such as interested or joined, back to sent.
  if (invitation.status === Status.new) table.change(invitation.id, { status: Status.sent })
  return { ok: true }
})
