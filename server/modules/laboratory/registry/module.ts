/*
 * Registers the registry's entities and the handlers for its lists and bindings, and counts the
 * protocols that wait to be published for the menu badge.
 */
import { defineModule } from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { bindInstrument, bindStaff, staffInfo } from './bindings.ts'
import { registryProtocols } from './federal.ts'
import { otherList, protocolsList } from './lists.ts'
import { addressStates } from './records.ts'

export default defineModule({
  entities: [registryProtocols, addressStates],
  handlers: {
    'laboratory/fgis/list/protocols': protocolsList,
    'laboratory/fgis/list/other': otherList,
    'laboratory/fgis/staffinfo': staffInfo,
    'laboratory/fgis/staff': bindStaff,
    'laboratory/fgis/si': bindInstrument,
  },
  indicators({ firm }) {
    // The same status for which `protocolsList` sets `can_pub` to 1, so badge and list agree.
    const isWaiting = ({ pstat }: { pstat: number }) => pstat === Status.approved
    return {
      badge: { fgis: firm.cached('to publish', () => [...firm.table(lifts)].filter(isWaiting).length) },
    }
  },
})
