/*
 * Defines what a complaint stores and turns one into the card shown for it. The desk name picks
 * the address and unit tables, so the same functions serve lifts and intercoms. The address row is
 * the hub: it leads to the house, the foreman, the mechanic and the office, and the card then
 * resolves those ids into names and phones. Answers are stored as markup and reduced to plain text
 * here for previews and documents.
 */
import {
  date,
  escaped,
  type Firm,
  flag,
  number,
  type RecordOf,
  reference,
  russianDate,
  text,
} from '#server/authoring.ts'
import type { DeskName } from '../codes.ts'
import { personRecord } from '../requests/people.ts'
import { houseColumns, offices, staff } from '../served/houses.ts'

export const unitsPath = (desk: DeskName) =>
  desk === 'maintenance' ? 'maintenance/elevators' : 'intercom/intercom'

/**
 * Built per desk because `address_id` and `lift` refer to different tables for each one.
 */
export const complaintFields = (desk: DeskName) => ({
  num: number(),
  address_id: reference(`${desk}/address`),
  front: number(), // entrance
  lift: reference(unitsPath(desk)),
  typecomplaint: number(),
  begindat: date(), // received
  resptime: date(), // to be answered by
  enddat: date(), // closed
  controldat: date(), // end of the special control
  agtp: number(), // how it came
  agname: text(), // the complainant
  phone: text(),
  email: text(),
  protal: flag(), // came through the portal
  pr_number: text(),
  pr_date: date(),
  complaint: text(),
  answer: text(),
  whoresponsible: staff(),
  comment: text(),
})

export type Complaint = RecordOf<ReturnType<typeof complaintFields>>

/**
 * Names missing here stay in the text as written, and so do numeric entities such as `&#39;`,
 * since the pattern matches word characters only. Tags are stripped before entities are decoded;
 * the other way round, a written `&lt;b&gt;` would become a tag and vanish.
 */
const entities: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', amp: '&' }

/** The paragraphs of a piece of markup, as text. */
export const paragraphsOf = (markup: string) =>
  markup
    .split(/<\/(?:p|li|div)>|<br\s*\/?>/)
    .map((piece) =>
      piece
        .replace(/<[^>]*>/g, '')
        .replace(/&(\w+);/g, (whole, name) => entities[name] ?? whole)
        .trim(),
    )
    .filter(Boolean)

/**
 * Joins the paragraphs with spaces before cutting, so the 600 characters count visible text and no
 * tag is cut in half.
 */
export const shortAnswer = ({ answer }: Complaint) => paragraphsOf(answer).join(' ').slice(0, 600)

/**
 * An address that isn't found gives 0 for the three ids, so callers get numbers to look up and
 * needn't test for a missing row.
 */
export function placeOf(desk: DeskName, firm: Firm, { address_id }: Complaint) {
  const address = firm.table(`${desk}/address`).find(address_id)
  return {
    ...houseColumns(firm, Number(address?.address)),
    foreman: Number(address?.foreman ?? 0),
    mechanic: Number(address?.mechanic ?? 0),
    ids: Number(address?.ids ?? 0),
  }
}

function stockParagraphs({ begindat, protal }: Complaint, address: string) {
  // The address goes through `escaped` because it is placed inside ready-made paragraphs.
  const [day, place] = [russianDate(begindat), escaped(address)]
  return {
    start: `В ответ на Ваше обращение от ${day} сообщаем, что по адресу ${place} проведена проверка.`,
    end: 'В настоящее время оборудование исправно и работает. Приносим извинения за доставленные неудобства.',
    endMore: protal ? 'Просим снять обращение с контроля.' : '',
    reference: `Настоящая справка выдана в том, что оборудование по адресу ${place} находится на обслуживании.`,
    reference_end: 'Справка дана для предъявления по месту требования.',
  }
}

export function complaintCard(desk: DeskName, firm: Firm, record: Complaint) {
  const { id, num, complaint, answer, begindat, resptime, enddat, controldat, typecomplaint } = record
  const place = placeOf(desk, firm, record)
  // `ids` on the place is the office's id, while `ids` on the office row is used as its name. When
  // no office is found the card carries just `{ id: 0 }`.
  const office = firm.table(offices[desk]).find(place.ids)
  // The blanks come first in the spread, so a stored name or phone replaces them and a person
  // without a record still has both as empty strings. Picking three columns keeps the rest of the
  // record out of the reply.
  const person = (uid: number) => {
    const { id, name, phone } = { name: '', phone: '', ...personRecord(firm, uid) }
    return { id, name, phone }
  }
  return {
    id,
    info: {
      num,
      complaint,
      answer,
      answercut: shortAnswer(record),
      begindat,
      resptime,
      enddat,
      controldat,
      typecomplaint,
    },
    from: { name: record.agname, phone: record.phone, email: record.email },
    address: { id: record.address_id, name: place.short_address, front: record.front, lift: record.lift },
    whoresponsible: person(record.whoresponsible),
    foreman: person(place.foreman),
    mechanic: person(place.mechanic),
    ids: office
      ? {
          id: office.id,
          name: office.ids,
          address: houseColumns(firm, office.full_address).short_address,
          phone: office.phone,
          phone2: office.phone2,
        }
      : { id: 0 },
    btn: stockParagraphs(record, place.short_address),
    elevators: { count: firm.table(unitsPath(desk)).pointingAt('address_id', record.address_id).length },
  }
}
