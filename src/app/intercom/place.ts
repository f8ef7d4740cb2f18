/*
 * Defines where an intercom request belongs: first the address of the house, then the entrance,
 * which depends on it. The request and complaint desks share this one definition.
 */
import { commonTypes } from '#app/desks/codes.ts'
import { type Place, pick } from '#app/desks/place/place.ts'
import { codeTable } from '#lib/data/codes.ts'

export const requestTypes = codeTable(commonTypes)

export const intercomPlace: Place = {
  helper: 'intercom/helper',
  levels: [
    {
      name: 'address',
      label: 'Полный адрес дома',
      tip: 'Адрес установки',
      input: 'addresses',
      width: 8,
      check: { onAgree: 'address', line: 'StatusAddress' },
    },
    {
      name: 'intercom',
      label: 'Подъезд',
      input: 'intercoms',
      by: ['address'],
      needs: { address: 'Сначала нужно указать адрес' },
      width: 4,
      check: { onAgree: 'front', line: 'StatusAddress' },
    },
  ],
  requests: {
    type: 'onFront',
    heading: 'Активные заявки по данному домофону:',
    types: requestTypes,
    shows: 'caller',
  },
  // Pairs each value with its _txt counterpart from the reply, the address before the intercom
  // that depends on it, as in levels.
  picksIn: ({ address, address_txt, intercom, intercom_txt }) => [
    pick(address, address_txt),
    pick(intercom, intercom_txt),
  ],
}
