import { faceOf } from '#lib/grid/list/face.ts'
import type { Row } from '#lib/server/request.ts'
import { Status } from '../../codes.ts'
import { noteUnrecorded } from '../shared/doubles.ts'

/** The program names a list by the id of its element. */
interface RowMessage {
  tab: string
  id: Row['id']
}

interface CellMessage extends RowMessage {
  col: string
  val: unknown
}

const listNamed = (id: string) => faceOf<Row>({ id })

export const removeRow = ({ tab, id }: RowMessage) => listNamed(tab).remove([id])

const isProtocolStatus = ({ tab, col }: CellMessage) => tab === 'FGISProList' && col === 'status'

export function setData(message: CellMessage): void {
  const { tab, id, col, val } = message
  listNamed(tab).patch(id, { [col]: val })
  // Also unticks a row that a search hides, so that it isn't sent again.
  if (isProtocolStatus(message) && Number(val) !== Status.approved) listNamed(tab).deselect([id])
}

/** Unlike the others it takes the id only in the row's own type. A protocol that is sent leaves its list. */
export function changeIco(message: CellMessage): void {
  const { tab, id, val } = message
  const loaded = listNamed(tab).row(id)
  if (loaded && loaded.id !== id) return
  if (isProtocolStatus(message) && Number(val) === Status.sent) {
    noteUnrecorded(id, false)
    removeRow(message)
  } else setData(message)
}
