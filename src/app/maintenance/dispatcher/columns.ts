/*
 * Builds the grid columns for lift requests and decides which requests count as people stuck in a
 * lift. `requestColumns` takes the kind of list, reads the screen width and hides columns by both,
 * while the type and deadline cells are worked out from the whole row. The stuck rule and the lift
 * state column are shared: the desk's row classes use the first, the list of appeals the second.
 */
import { html } from 'lit-html'
import { RequestType } from '#app/desks/codes.ts'
import type { ListKind } from '#app/desks/desk.ts'
import * as request from '#app/desks/requests/columns.ts'
import type { DeskRequest } from '#app/desks/requests/record.ts'
import { codeIcon, codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'
import { requestTypes } from '../place.ts'

const narrowScreen = 800

/**
 * A `stuckForced` request counts as stuck even with `outtime` filled in, a plain `stuck` one only
 * until then. `enddat` plays no part here, so a caller that wants open requests must test it too.
 */
export const isStuck = ({ typecomplaint, outtime }: DeskRequest) =>
  Number(typecomplaint) === RequestType.stuckForced ||
  (Number(typecomplaint) === RequestType.stuck && !outtime)

function typeCell(row: DeskRequest) {
  const label = requestTypes.get(row.typecomplaint)?.label ?? ''
  // An emergency stop is shown in red as well, though `isStuck` is false for it.
  const isUrgent = isStuck(row) || Number(row.typecomplaint) === RequestType.emergencyStop
  return isUrgent ? html`<b class="text-danger">${label}</b>` : label
}

export const liftState = <R extends Row>(hidden = false) =>
  request.warningFlag<R>(
    'work',
    'Работает',
    { label: 'Не работает', icon: 'fas fa-pause', color: 'text-danger' },
    { label: 'Лифт работает', icon: 'fas fa-play', color: 'text-success' },
    hidden,
  )

const deadlines = codeTable({
  0: { label: 'Сроки не нарушены', icon: 'fas fa-recycle', color: 'text-success' },
  1: { label: 'Нарушены сроки', icon: 'fas fa-radiation', color: 'text-danger' },
})

/** Only open requests have a deadline. */
const deadlineOf = ({ enddat, status }: DeskRequest) => (enddat ? undefined : deadlines.get(status))

function deadlineCell(row: DeskRequest) {
  const code = deadlineOf(row)
  return code ? codeIcon(code) : ''
}

export function requestColumns(kind: ListKind): column.Columns<DeskRequest> {
  // Read once per call, so a list keeps its columns until they are built again.
  const isNarrow = screen.availWidth < narrowScreen
  const hideStatus = isNarrow || kind === 'finished'
  return [
    column.id(),
    request.number({ hidden: isNarrow }),
    request.conveyed(hideStatus || kind === 'plane'),
    liftState(hideStatus),
    column.coded('status', 'Статус', deadlines, {
      width: 40,
      hidden: hideStatus,
      className: 'desk-sign',
      // A closed request may still hold a status of 0 or 1, so the text goes through `deadlineOf`
      // to stay as empty as the cell.
      text: (row) => deadlineOf(row)?.label ?? '',
      cell: deadlineCell,
    }),
    column.group('Адрес', request.place(isNarrow)),
    request.type(requestTypes, { cell: typeCell }),
    ...request.times(kind === 'work' || kind === 'plane'),
    column.group('Отвественные', [
      column.reference('mechanic', 'Назначен', { width: 150 }),
      column.reference('foreman', 'Прораб', { width: 150, whenOpen: true }),
      column.reference('mechanic_l', 'Линейный механик', { width: 150, whenOpen: true }),
    ]),
    request.complaint(),
    request.comment(),
  ]
}
