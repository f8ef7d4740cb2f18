import type { Firm } from '#server/authoring.ts'
import { RequestType } from '../codes.ts'
import { houseColumns } from '../served/houses.ts'
import { liftAddresses, servedLifts } from '../served/lifts.ts'

/** Messages have no type, so it is guessed from their words. */
export const typeOfComplaint = (complaint: string) =>
  /застр[яе]/i.test(complaint) ? RequestType.stuck : RequestType.technical

const entrance = /(?:^|\s)(?:подъезд|под|п)[\s.]+(\d+)/i

/** The served house whose street is named and followed by its number, with the text after that number. */
function houseIn(firm: Firm, text: string) {
  for (const { id, address } of firm.table(liftAddresses)) {
    const { street, house } = houseColumns(firm, address)
    const words = street.replace(/[^\p{L} ]/gu, '').split(' ')
    const found = new RegExp(`${words.at(-1)}\\D{1,12}${Number(house)}\\b(.*)`, 'i').exec(text)
    if (found) return { id, rest: found[1] ?? '' }
  }
  return undefined
}

/** Reads the place and the problem out of a message. */
export function parsedMessage(firm: Firm, text: string) {
  const { id: address = 0, rest = text } = houseIn(firm, text) ?? {}
  const front = address && Number(entrance.exec(rest)?.[1] ?? 0)
  const lifts = firm.table(servedLifts).pointingAt('address_id', address)
  const elevator = lifts.find((lift) => lift.front === front)?.id ?? 0
  const problem = rest
    .replace(entrance, '')
    .replace(/^[\s.,]+/, '')
    .replace(/ ([.,!?])/g, '$1')
    .trim()
  return {
    info: { address, front, elevator, problem },
    more: {
      address: firm.captionOf(liftAddresses.path, address),
      front: String(front || ''),
      elevator: firm.captionOf(servedLifts.path, elevator),
    },
  }
}
