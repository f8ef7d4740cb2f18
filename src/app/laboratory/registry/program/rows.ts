import { faceOf } from '../../../../lib/grid/list/face.ts'
import type { Row } from '../../../../lib/server/request.ts'
import { Status } from '../../codes.ts'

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

export const setData = ({ tab, id, col, val }: CellMessage) => listNamed(tab).patch(id, { [col]: val })

/** Unlike the others it takes the id only in the row's own type. A protocol that is sent leaves its list. */
export function changeIco(message: CellMessage): void {
  const { tab, id, col, val } = message
  if (listNamed(tab).row(id)?.id !== id) return
  if (tab === 'FGISProList' && col === 'status' && Number(val) === Status.sent) removeRow(message)
  else setData(message)
}
