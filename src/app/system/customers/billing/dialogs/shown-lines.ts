import { html, render } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import type { Fields } from '#lib/server/fields.ts'
import type { Reply } from '#lib/server/request.ts'
import type { LinesTable } from './lines.ts'

/** Where the dialog of a document has its lines. */
export const linesPlace = html`<div class="document-lines"></div>`

const tables = new WeakMap<object, LinesTable>()

/** The dialogs whose last save asked to remove all lines. */
const emptied = new WeakSet<object>()

export const placeIn = ({ element }: Pick<Dialog, 'element'>, selector: string) =>
  element.querySelector<HTMLElement>(selector)!

export function showLines(dialog: Dialog<object>, table: LinesTable): void {
  const part = table.list.part()
  const context = { id: dialog.form.id, isNew: dialog.isNew }
  tables.set(dialog, table)
  dialog.element.classList.replace('modal-lg', 'modal-xl')
  render(part.draw(context), placeIn(dialog, '.document-lines'))
  part.start?.(dialog, context)
}

/** What a save sends of the lines: nothing while they were not shown. */
export async function sentLines(dialog: object): Promise<Fields> {
  const sent = await tables.get(dialog)?.sent()
  if (sent === '') emptied.add(dialog)
  else emptied.delete(dialog)
  return sent === undefined ? {} : { list: sent }
}

/** A server may keep the lines that it was asked to remove. */
export function tellKeptLines({ rows = [] }: Reply, dialog: object): void {
  const kept = Number(rows[0]?.c_list)
  if (emptied.has(dialog) && kept > 0)
    tell('warning', 'Позиции не удалены', `Сервер оставил в документе позиции: ${kept} шт.`)
}
