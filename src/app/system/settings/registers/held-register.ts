import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { withStart } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { type GridScreen, gridScreen, type List } from '#lib/grid/screen.ts'
import { whenOutdated } from '#lib/outdated.ts'
import { post, type Row, unasked } from '#lib/server/request.ts'

interface Register extends Pick<GridScreen, 'id' | 'menu' | 'height' | 'sort'> {
  /** Base of the paths: `<path>/list`, `<path>/info` and so on. */
  path: string
  columns: Exclude<GridScreen['columns'], (...values: never[]) => unknown>
  add: { label: string; hint: string }
  form: Omit<DialogForm, 'area' | 'path'>
  /** Refills the list that the rest of the client chooses from. */
  share?(records: [key: string, record: Row][]): void
}

/** A short register that is loaded whole and edited in a dialog. */
export function heldRegister({ path, columns, add, form, share, ...screen }: Register) {
  let loads = 0

  /** Belongs to no visit, because the shared list has to be updated even if the page is left right after a save. */
  async function load(): Promise<Row[]> {
    const turn = ++loads
    const records = Object.entries(await post<Record<string, Row>>(`${path}/list`))
    if (turn === loads) share?.(records)
    return records.map(([, record]) => record)
  }

  const editor = dialogForm({
    ...form,
    area: 'system/settings',
    path,
    saved: { after: () => (list.isShown() ? list.reload() : load()) },
  })

  const list: List = gridScreen({
    rows: load,
    columns: [column.id(), ...columns],
    sort: { id: 'desc' },
    select: 'add',
    height: 320,
    without: ['copyDown', 'export'],
    open: ({ id }) => editor.open(id),
    add: { ...add, open: () => editor.open() },
    menu: () => [],
    started: (_list, visit) => whenOutdated(() => unasked(load().then(list.setRows)), visit),
    ...screen,
  })

  return { ...list, load }
}

export const namesByKey = (records: [string, Row][]) =>
  Object.fromEntries(records.map(([key, { name }]) => [key, String(name ?? '')]))

/** A password or token. A stored one is never shown, whatever the server sends; an empty field keeps it. */
export function secretField(
  name: string,
  label: string,
  options: field.InputOptions = {},
): field.Parts[number] {
  const part = field.password(name, label, options)
  return withStart(part, (form, place) => {
    const input = form.field<HTMLInputElement>(name)!
    if (!place.isNew) input.placeholder = 'Пустое поле оставит прежнее значение'
    form.visit.on(form.element, 'filled', ({ detail }) => {
      if (name in detail) input.value = ''
    })
  })
}
