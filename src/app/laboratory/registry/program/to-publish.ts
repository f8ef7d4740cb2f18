/*
 * Gives the list of protocols to publish its buttons and its row menu for work through the
 * program, and takes in the program's answers about addresses. The buttons are built from the
 * connection state in `registry`, and the commands read the selection from the list they are
 * handed. `updAddress` works the other way: it writes the answers into the rows that are in the
 * list.
 */
import type { ListFace } from '#lib/grid/screen.ts'
import { registryButtons, sendButton } from '../shared/connection.ts'
import { confirmDoubles, noteUnrecorded } from '../shared/doubles.ts'
import { AddressState, type ProtocolRow, toPublishList, toPublishMenu } from '../shared/protocols.ts'
import { process } from './batches.ts'
import { checkSign, genProtScan } from './scans.ts'
import { registry } from './state.ts'

const sendProt = process('sendProt', 'id', 'Отправляем протоколы во ФГИС? (_COUNT_ шт.)')

/** The program reports a protocol only once its turn has come; until then the list shows it as unsent. */
async function sendProtocols(list: ListFace<ProtocolRow>): Promise<void> {
  // Read before the first wait, so that the rows asked about are also the rows noted below.
  const rows = list.selected()
  // The order matters: nothing is sent until the doubles are confirmed, and no row is noted when
  // either step is declined.
  if ((await confirmDoubles(rows)) && (await sendProt(list)))
    for (const { id } of rows) noteUnrecorded(id, true)
}

export const toPublish = toPublishList.within({
  stateName: toPublishList.id,
  ...registryButtons<ProtocolRow>(registry, () => [
    { name: 'Проверить подписи у протоколов', icon: 'fas fa-signature', place: 'last', action: checkSign },
    {
      name: 'Обновить КЛАДР',
      label: 'Обновить КЛАДР',
      icon: 'fas fa-location-dot',
      isCompact: true,
      place: 'last',
      needsConnection: true,
      action: process(
        'updateAddress',
        'address',
        'Запускаем процесс получения КЛАДРа из ФГИС? (_COUNT_ шт.)',
      ),
    },
    sendButton(sendProtocols),
  ]),
  // The menu may come without a row, hence the check before the scan of one.
  menu: (row, _visit, list) =>
    toPublishMenu(row, list, {
      ofRow: { name: 'Подготовить скан', action: () => row && genProtScan([row], list) },
      ofSelected: { name: 'Подготовить выделенные', action: () => genProtScan(list.selected(), list) },
    }),
})

/** Whether the registry knows each address exactly, by the address's id. */
export function updAddress({ list }: { list: Record<string, boolean> }): void {
  // Several protocols may share an address, so the search goes through the rows. With `{ '5':
  // false }` each row of address 5 becomes inexact, while a row of address 8 keeps its state: an
  // absent address is not the same as `false`.
  for (const { id, address } of toPublish.rows())
    if (Object.hasOwn(list, address))
      toPublish.patch(id, { fgisadr: list[address] ? AddressState.current : AddressState.inexact })
}
