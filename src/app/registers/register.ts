/*
 * Turns the description of a journal into a grid with its editing dialog, and supplies the signs
 * that journals share. The grid opens the dialog, and the dialog refers back to the grid for the
 * rows to refresh after a save.
 */
import { codeTable } from '#lib/data/codes.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { attachments } from '#lib/form/fields.ts'
import { coded } from '#lib/grid/columns.ts'
import { type GridScreen, gridScreen, type List } from '#lib/grid/screen.ts'
import type { Row } from '#lib/server/request.ts'

/** A journal of entries with attached files: everybody reads it, administrators add to it. */
interface Register {
  /** Where the server keeps it. */
  path: string
  /**
   * The omitted keys are the ones that `register` sets itself.
   */
  list: Omit<GridScreen, 'path' | 'add' | 'open' | 'menu'>
  entry: Omit<DialogForm, 'area' | 'path'>
  add: { label?: string; hint: string }
  /** What opens an entry. */
  opensBy: ('click' | 'menu')[]
}

export function register({ path, list, entry, add, opensBy }: Register): List {
  // The entry is spread over the defaults and may replace `more` or `saved`. `fields` comes after
  // it, so attachments stay last. `rows` is a function because `entries` is assigned only further
  // down.
  const form = dialogForm({
    area: path,
    path,
    saved: { rows: () => entries },
    more: { after: 700 },
    ...entry,
    fields: [...(entry.fields ?? []), attachments()],
  })
  const open = ({ id }: Row) => form.open(id)
  const edit = (row?: Row) => ({
    name: 'Редактировать',
    icon: 'fas fa-pen',
    disabled: !row,
    // Without a row the item is disabled and the action does nothing.
    action: () => row && open(row),
  })
  const entries: List = gridScreen({
    select: 'many',
    groupEdit: true,
    ...list,
    path: `${path}/list`,
    add: { label: 'Документ', ...add, adminOnly: true, open: () => form.open() },
    open: opensBy.includes('click') ? open : undefined,
    menu: opensBy.includes('menu') ? (row) => [edit(row)] : undefined,
  })
  return entries
}

/** A code shown as its icon; one that nobody knows shows nothing. */
export const asSign = { show: 'icon', otherwise: '', width: 90 } as const

/**
 * Callers turn their values into 0 or 1 first, as the services table does with its template.
 */
export const presence = codeTable({
  0: { label: 'Отсутствуют', icon: 'fas fa-minus', color: 'text-danger' },
  1: { label: 'Есть', icon: 'fas fa-check', color: 'text-success' },
})

export const attachedFiles = () => coded('files', 'Вложения', presence, asSign)
