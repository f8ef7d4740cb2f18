/*
 * Defines the register of commercial offers: its fields, what is joined to a row, the rule for
 * saving one and the sample rows. The info action goes through withDetails, which adds what is
 * needed to send the offer by mail and the contracts that refer to it. Captions, statuses and
 * service files come from the dictionaries, so a row holds just references to them.
 */
import {
  attached,
  attachedFiles,
  date,
  entity,
  type Firm,
  number,
  Refusal,
  type Row,
  reference,
  russianDate,
  text,
} from '#server/authoring.ts'
import type { AttachedFile } from '#server/engine/records/shown.ts'
import { parties } from '#server/outside/suggestions/parties.ts'
import { sampleDay } from '#server/samples/days.ts'
import { pickedSuggestions } from '../../customers/employees.ts'
import {
  channels,
  filesOfService,
  ListStatus,
  mailSettings,
  offersPath,
  paymentTerms,
  services,
  statuses,
} from './dictionaries.ts'

const sampleCount = 120

const forMail = ({ file, name }: AttachedFile) => ({ file, name })

export const titleOf = ({ onum, offer_date }: Row) =>
  `Коммерческое предложение № ${onum} от ${russianDate(String(offer_date))}`

/**
 * Splits the files of the offer's service into the template and the rest, and reduces attachments
 * to file and name for the mail. A contract belongs to the offer when its kp equals the id as
 * text, hence the String call; comparing with the bare number would match nothing.
 */
function withDetails(offer: Row, firm: Firm) {
  const { template, others } = filesOfService(firm, Number(offer.item))
  return {
    ...offer,
    template,
    ufilesList: attachedFiles(offer).map(forMail),
    srvfiles: others.map(forMail),
    contracts: [...firm.table('customers/contracts')]
      .filter(({ kp }) => kp === String(offer.id))
      .map(({ id, cnum, dsing }) => ({ id, cnum, dsing })),
    subject: titleOf(offer),
    message: mailSettings(firm).html,
  }
}

export const offers = entity({
  path: offersPath,
  actions: {
    list: 'rows',
    info: (offer, { firm }) => ({ res: withDetails(offer, firm) }),
    add: true,
    edit: 'form',
  },
  engineerMay: ['read'],
  attachments: true,
  alsoTakes: pickedSuggestions,
  fields: {
    cname: text(), // the recipient
    inn: text(),
    rep_fio: text(), // the representative
    rep_post: text(),
    rep_fname: text(),
    rep_rname: text(),
    rep_oname: text(),
    rep_gender: number(),
    phone: text(),
    email: text(),
    onum: text(),
    offer_date: date(),
    offer_period: date(), // valid until
    item: reference(services.path),
    pay: reference(paymentTerms.path),
    estatus: reference(statuses.path),
    channel: reference(channels.path),
    quan: number(),
    uprice: number(),
    address: text(),
    dop1: text(),
    dop2: text(),
    comments: text(),
  },
  // An estatus that matches no row of the statuses gives notYetInForce, so status has a code even
  // for an offer without a status.
  joins: ({ item, estatus }, firm) => ({
    service: firm.captionOf(services.path, item),
    status: firm.table(statuses).find(estatus)?.code ?? ListStatus.notYetInForce,
  }),
  joinedAs: { status: number() },
  // A name of nothing but spaces counts as empty and is refused, with the field named in the
  // reply.
  check({ cname }) {
    if (!cname.trim()) throw new Refusal(400, { mess: 'Укажите, кому адресовано КП', field: 'cname' })
  },
  // An offer saved without a number takes its id as one, so id 121 gets onum "121"; a number that
  // was typed in stays.
  saved({ id, onum }, { firm }) {
    if (!onum) firm.table(offersPath).change(id, { onum: String(id) })
  },
  samples: {
    count: sampleCount,
    make(random, id) {
      // Starts 100 places into the list of parties and wraps round at its end, so the list may be
      // shorter than the samples but must not be empty.
      const { value, data } = parties()[(id + 100) % parties().length]!
      // Offers lie three days apart and the last is the newest: id 120 gives -1, id 1 gives -358.
      const day = (id - sampleCount) * 3 - 1
      // A party without a manager is split by its own full name; missing parts become empty
      // strings and words after the third are dropped.
      const [rep_fname = '', rep_rname = '', rep_oname = ''] = (
        data.management?.name ?? data.name.full
      ).split(' ')
      // The services repeat in a cycle of five, so ids 5 and 6 get items 5 and 1. Ids 1, 5, 9 and
      // so on have an attachment.
      return {
        cname: value,
        inn: data.inn,
        rep_fio: `${rep_fname} ${rep_rname} ${rep_oname}`,
        rep_post: data.management?.post ?? '',
        ...{ rep_fname, rep_rname, rep_oname, rep_gender: rep_oname.endsWith('на') ? 2 : 1 },
        email: `office${id}@example.org`,
        onum: String(id),
        offer_date: sampleDay(day),
        offer_period: sampleDay(day + 30),
        item: ((id - 1) % 5) + 1,
        pay: random.whole(1, 3),
        estatus: random.whole(1, 4),
        channel: random.whole(1, 4),
        quan: random.whole(1, 24),
        uprice: random.whole(25, 90) * 100,
        address: data.address.value,
        comments: random.chance(20)
          ? random.pick(['Перезвонить через неделю', 'Просят скидку за объём'])
          : '',
        ufiles: id % 4 === 1 ? [attached('Перечень лифтов.xlsx', sampleDay(day))] : [],
      }
    },
  },
})
