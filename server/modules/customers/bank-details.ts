/*
 * Holds the bank details of counterparties as dated records: each points at its counterparty by
 * `cid` and applies from `dchange`, so one counterparty can have several. Saving demands a BIK.
 */
import { date, entity, Refusal, reference, text } from '#server/authoring.ts'
import { banks, settlementAccount } from '#server/samples/banks.ts'
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { once, times } from '#server/samples/records.ts'
import { sampleCounterparties } from './samples.ts'

/** Every sixth counterparty has given none; every fifth of the others has changed its bank. */
const samples = once(() => {
  const random = new Random(10)
  return sampleCounterparties().flatMap(({ id: cid }) =>
    times(cid % 6 === 0 ? 0 : cid % 5 === 1 ? 2 : 1, (index) => {
      const bank = random.pick(banks)
      // Takes the BIK of the bank just picked, so that the account and the bank belong together.
      const rc = settlementAccount(bank.bik, `3800${random.whole(1_000_000, 9_999_999)}`)
      // Index 0 cancels the drawn offset, so a first record is dated at day -900 and a second one
      // 300 to 800 days later.
      return {
        cid,
        dchange: sampleDay(-900 + index * random.whole(300, 800)),
        ...bank,
        city: 'г. Москва',
        rc,
      }
    }),
  )
})

export const bankDetails = entity({
  path: 'customers/banks_details',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  alsoTakes: ['cid'],
  engineerMay: ['read'],
  fields: {
    cid: reference('customers'),
    dchange: date(), // applies from
    bank: text(),
    bik: text(),
    ks: text(), // the bank's correspondent account
    city: text(),
    address: text(),
    rc: text(), // settlement account
    kz: text(), // treasury account
    ls: text(), // personal account
    comment: text(),
  },
  check({ bik }) {
    if (!bik) throw new Refusal(400, { mess: 'Укажите БИК', field: 'bik' })
  },
  samples,
})
