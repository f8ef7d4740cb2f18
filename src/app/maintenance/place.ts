import { codeTable } from '../../lib/data/codes.ts'
import { commonTypes, RequestType } from '../desks/codes.ts'
import { type Place, pick } from '../desks/place/place.ts'

const offeredTypes = {
  ...commonTypes,
  [RequestType.stuck]: { label: 'Застревание' },
  70: { label: 'Плановый простой' },
  [RequestType.emergencyStop]: { label: 'Аварийный простой' },
  97: { label: 'Упавший предмет' },
}

export const requestTypes = codeTable(
  { ...offeredTypes, [RequestType.stuckForced]: offeredTypes[RequestType.stuck] },
  Object.keys(offeredTypes),
)

const needs = { address_id: 'Сначала нужно указать адрес' }

export const liftPlace: Place = {
  helper: 'maintenance/helper',
  levels: [
    {
      name: 'address_id',
      label: 'Полный адрес дома',
      tip: 'Адрес установки',
      input: 'addresses',
      width: 8,
      check: { onAgree: 'address', line: 'StatusAddress' },
    },
    { name: 'front', label: 'Подъезд', input: 'fronts', by: { address: 'address_id' }, needs, width: 4 },
    {
      name: 'lift',
      label: 'Лифт',
      input: 'elevators',
      by: { address: 'address_id', front: 'front' },
      needs,
      width: 8,
      check: { onAgree: 'elevator', line: 'StatusElevator' },
    },
  ],
  requests: {
    type: 'onElevator',
    heading: 'Активные заявки по данному лифту:',
    types: requestTypes,
    shows: 'lift state',
  },
  picksIn: ({ address_id, address, address_txt, front, lift, title }) => [
    pick(address_id ?? address, address_txt),
    pick(front),
    pick(lift, title),
  ],
}
