import { confirmed, tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import type { Row } from '#lib/server/request.ts'
import { KVFS, requireConnection } from './client.ts'
import { batchNotice } from './notices.ts'

/** Sends a batch to the program, which then updates its notice and its rows. False when it can't be reached. */
export const startBatch = (cmd: string, list: unknown[], title: string, onLost?: () => void): boolean =>
  requireConnection() && KVFS.send({ cmd, messID: batchNotice(title, list.length, onLost), list })

/**
 * Sends a command for the distinct values of a field in the selected rows, after the question if there is one. True when
 * the program has received it.
 */
export const process =
  (cmd: string, field: string, question?: string) =>
  async (list: Pick<ListFace<Row>, 'selected' | 'deselect' | 'reload'>): Promise<boolean> => {
    const values = [...new Set(list.selected().map((row) => row[field]))]
    if (!values.length) {
      tell('error', 'Ошибка!', 'Не выбраны протоколы')
      return false
    }
    if (question && !(await confirmed({ title: question.replace('_COUNT_', String(values.length)) })))
      return false
    // Some rows may have been sent without a report. Left ticked, they would be sent again with the next batch.
    return startBatch(cmd, values, 'Обработка данных', () => {
      list.deselect()
      list.reload()
    })
  }
