/*
 * Lists the lifts of requests in a grid whose rows can be edited, duplicated or removed from their
 * request. The grid is defined once without a filter and narrowed by its users; `liftsAt` does so
 * for an address. Edits and duplication go to addresses under `liftsPath`, but removal belongs to
 * the request and goes through `remove`, which asks, posts and then reloads the list.
 */
import { type CodeTable, codeIcon, codeTable } from '#lib/data/codes.ts'
import { askAndSend } from '#lib/form/ask.ts'
import * as column from '#lib/grid/columns.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { gridScreen, type ListFace } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { edited, equipment, protocolStatus } from '../lifts/columns.ts'
import type { Lift } from '../lifts/lift.ts'
import { requestsPath } from './request.ts'

export const liftsPath = `${requestsPath}/data`

/**
 * The look shared by an address that was not found and one without information; the two differ by
 * label alone.
 */
const unmatched = { icon: 'fas fa-radiation', color: 'text-danger' }
const unknownQuality = { label: 'Нет информации', ...unmatched }

/** How well the address matches the federal address register. */
const qualities: CodeTable = codeTable({
  2: { label: 'Найден в ФИАС', icon: 'fas fa-check', color: 'text-success' },
  10: { label: 'Не найден в ФИАС', ...unmatched },
  '': unknownQuality,
})

/**
 * A constant so that the columns below can take the option in shorthand, as `{ whenOpen }`.
 */
const whenOpen = true

const duplicate = rowsAction<Lift>({
  name: 'Дублировать',
  icon: 'far fa-clone',
  access: `${liftsPath}/duplicate`,
  // The server gets the id of the first row passed in, and `lift!` relies on the list not being
  // empty.
  all: ([lift]) => post(`${liftsPath}/duplicate`, { id: lift!.id }),
})

/** The lifts of a request or of an address, which `within` chooses. */
export const lifts = gridScreen<Lift>({
  id: 'LeftRequests',
  path: `${liftsPath}/list`,
  edit: `${liftsPath}/edit`,
  groupEdit: true,
  select: 'many',
  sort: { id: 'desc', address: 'asc' },
  columns: [
    column.id(),
    column.number('pnum', '№п/п', { hidden: true }),
    protocolStatus('Статус', 66),
    column.group('Адрес установки', [
      column.text('city', 'Город', { whenOpen }),
      column.text('citydist', 'Район', { whenOpen }),
      edited('address'),
      column.coded('qc', 'ФИАС', qualities, {
        width: 60,
        // A `qc` without an entry in `qualities` still gets an icon: 2 shows the check mark, while
        // 5 falls back to the look of `unknownQuality`.
        cell: ({ qc }) => codeIcon(qualities.get(qc) ?? unknownQuality),
        filterAll: '(Выделить все)',
      }),
      edited('front'),
    ]),
    edited('idnum'),
    edited('mtn'),
    column.group('Оценка', [
      edited('sip'),
      edited('sip2', { whenOpen }),
      edited('trainee', { whenOpen }),
      edited('expr', { whenOpen }),
      edited('plandat'),
    ]),
    column.group('Спец.организация', [edited('scid', { heading: 'Организация' }), edited('prorab')]),
    column.group('Характеристики', [
      edited('factory'),
      edited('ltp', { whenOpen }),
      edited('gp', { whenOpen, bounds: [0, 15_000] }),
      edited('speed', { whenOpen, bounds: [0, 9], filter: 'number' }),
      edited('stops', { whenOpen, bounds: [0, 100] }),
      edited('ystart', { whenOpen, bounds: [1960, 2030] }),
      ...equipment(),
    ]),
    edited('owner'),
    edited('price', { bounds: [0, 1_000_000] }),
    edited('comment'),
    edited('dop1'),
    edited('dop2'),
    edited('dop3'),
    edited('dopn'),
  ],
  menu: (lift) => [
    {
      name: 'Удалить из заявки',
      icon: 'fas fa-xmark',
      access: `${requestsPath}/delete`,
      disabled: !lift,
      // The menu is also built without a lift. The entry then stays visible but disabled, and the
      // check here keeps `remove` from being called without a record.
      action: (list) => lift && remove(lift, list),
    },
    duplicate.on(lift),
  ],
})

/**
 * Asks before removing, and names the lift by address and number. Empty parts are filtered out
 * first, so a lift without `idnum` shows its address with no dangling ', лифт '.
 */
async function remove({ id, address_txt, idnum }: Lift, list: ListFace<Lift>): Promise<void> {
  const removed = await askAndSend({
    icon: 'warning',
    title: `Вы хотите удалить запись № ${id} из задания?`,
    text: [address_txt, idnum].filter(Boolean).join(', лифт '),
    yes: 'Да',
    danger: true,
    // Posts to the same path that the menu entry names as its `access`; keep the two in step.
    send: () => post(`${requestsPath}/delete`, { id }),
  })
  // Compared with undefined and not tested for truth, so that an empty or null reply still reloads
  // the list.
  if (removed !== undefined) list.reload()
}

/**
 * Every row has the same address here, so that column is hidden.
 */
export const liftsAt = (address: number) => lifts.within({ data: { address }, hide: ['address'] })
