/*
 * Connects the dialogs for staff, instruments and import to the sync program. A list is requested
 * by a command and arrives later as a separate message, so `listFrom` puts a handler into
 * `KVFS.mess` before it sends. The import also reports each instrument through such handlers.
 */
import { RequestFailure } from '#lib/server/request.ts'
import { importInstruments } from '../shared/import.ts'
import { mapInstruments, mapStaff } from '../shared/mapping.ts'
import type { ListReader, RegistryId } from '../shared/records.ts'
import { startBatch } from './batches.ts'
import { KVFS, noConnection, requireConnection } from './client.ts'
import { registry } from './state.ts'

/** Sends a command and waits for the message that answers it, as long as the connection lasts. */
const listFrom =
  <T>(cmd: string, answer: string): ListReader<T> =>
  (visit) =>
    new Promise((resolve, reject) => {
      const fail = () => reject(new RequestFailure(200, '', noConnection))
      KVFS.mess[answer] = ({ list }: { list?: T[] }) => resolve(list)
      registry.changed.on(() => KVFS.status || fail(), visit)
      // `changed` tells only of later changes, so a connection that is already missing is checked
      // here. Once the promise has settled, further calls of `fail` do nothing.
      if (!KVFS.status || !KVFS.send({ cmd })) fail()
    })

export const dialogs = {
  staff: () =>
    requireConnection() &&
    mapStaff({
      employees: listFrom('getStaff', 'StaffListFSA'),
      // The later spread wins: an entry from the dialog replaces the one that `employees` has
      // under the same key.
      savedWith: (entries, employees) => ({ ...Object.fromEntries(employees.entries()), ...entries }),
    }),

  instruments: () => mapInstruments(listFrom('getEquipments', 'SIListFSA')),

  import: () =>
    importInstruments({
      instruments: listFrom('importEquipments', 'SIImportFSA'),
      shown({ imported, failed }) {
        KVFS.mess.SISuccessImportFSA = ({ id }: { id: RegistryId }) => imported(id)
        KVFS.mess.SIErrorImportFSA = ({ id, title }: { id: RegistryId; title?: string }) => failed(id, title)
      },
      start: (instruments) =>
        startBatch(
          'importSI',
          instruments.map(({ id }) => String(id)),
          'Импорт СИ',
        ),
    }),
}
