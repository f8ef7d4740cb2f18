/*
 * Tells the shared place code what a lift is: the requests it can have, its levels, and how a
 * record yields the address, the entrance and the lift.
 */
import { commonTypes, RequestType } from '#app/desks/codes.ts'
import { liftLevels, type Place, pick } from '#app/desks/place/place.ts'
import { codeTable } from '#lib/data/codes.ts'

const offeredTypes = {
  ...commonTypes,
  [RequestType.stuck]: { label: 'Застревание' },
  70: { label: 'Плановый простой' },
  [RequestType.emergencyStop]: { label: 'Аварийный простой' },
  97: { label: 'Упавший предмет' },
}

/**
 * `stuckForced` has the label of `stuck`, but the second argument lists the keys of `offeredTypes`
 * and so leaves it out.
 */
export const requestTypes = codeTable(
  { ...offeredTypes, [RequestType.stuckForced]: offeredTypes[RequestType.stuck] },
  Object.keys(offeredTypes),
)

export const liftPlace: Place = {
  helper: 'maintenance/helper',
  levels: liftLevels('elevator'),
  requests: {
    type: 'onElevator',
    heading: 'Активные заявки по данному лифту:',
    types: requestTypes,
    shows: 'lift state',
  },
  // With a lift, a `front` of 0 that `pick` gives nothing for still becomes '0'; a null one stays
  // undefined.
  picksIn: ({ address_id, address, address_txt, front, lift, title }) => [
    pick(address_id ?? address, address_txt),
    // Beside a lift, 0 is the number of its entrance; otherwise it names none.
    pick(front) ?? (lift && front !== undefined && front !== null ? { value: '0', label: '0' } : undefined),
    pick(lift, title),
  ],
}
