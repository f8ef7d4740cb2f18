/*
 * Answers two small lookups of the complaint form: the customer behind a lift or intercom, and
 * typing tips drawn from the sample measures by a case-insensitive substring match.
 */
import { numberOf, Refusal, takes, textOf } from '#server/authoring.ts'
import type { DeskName } from '../codes.ts'
import { unitsPath } from './card.ts'
import { measures } from './samples.ts'

/** The queries of the complaint forms. */
export const complaintQueries = (desk: DeskName) => ({
  whoClient: takes(['type', 'id'], ({ fields, firm }) => {
    // `id` is the unit's, not the customer's. A missing unit has no refusal of its own; the
    // customer check below covers it.
    const unit = firm.table(unitsPath(desk)).find(numberOf(fields.id))
    const customer = firm.table('customers').find(Number(unit?.client))
    if (!customer) throw new Refusal(404, { title: 'Нет действующего договора' })
    const { id, cname, phone, email } = customer
    return { id, cname, phone, email }
  }),

  tip: takes(['tp', 'dt', 'name', 'lg', 'q'], ({ fields }) =>
    measures
      .filter((one) => one.toLowerCase().includes(textOf(fields.q).toLowerCase()))
      .map((value) => ({ value })),
  ),
})
