import { confirmed, tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import type { Row } from '#lib/server/request.ts'
import { KVFS, requireConnection } from './client.ts'
import { batchNotice } from './notices.ts'

/** Hands a batch to the program, which drives its notice and its rows from here on. False when it can't be reached. */
export const startBatch = (cmd: string, list: unknown[], title: string, onLost?: () => void): boolean =>
  requireConnection() && KVFS.send({ cmd, messID: batchNotice(title, list.length, onLost), list })

/**
 * A command over the distinct values of a field in the selected rows; without a question it starts at once. True when
 * the program has got it.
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
    // Some rows may have gone out unreported: left ticked, they would go with the next batch again.
    return startBatch(cmd, values, 'Обработка данных', () => {
      list.deselect()
      list.reload()
    })
  }
