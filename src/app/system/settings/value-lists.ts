/*
 * Edits the system's lists of values in two grids side by side: categories on the left, the values
 * of the opened category on the right. The module variable opened links them: OpenCatList sets it,
 * and the grid and form of values read their parent id from it. Both forms are built from
 * entryForm.
 */
import { html } from 'lit-html'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { columns } from '#lib/page/panel.ts'
import type { Row } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'

/** The category whose values are shown. */
let opened: Row | undefined

/** What the forms of a category and of a value share; `title` is the field of the name that people see. */
const entryForm = (kind: 'category' | 'param', title: string, list: () => List) =>
  ({
    area: 'system/settings',
    add: `system/lists/add${kind}`,
    edit: `system/lists/edit${kind}`,
    fields: [
      field.text(title, 'Название', { required: true, focus: true }),
      field.text('latname', 'Внутреннее имя', { hint: 'Латиницей: по нему запись находят экраны системы' }),
    ],
    more: {
      name: 'more',
      // Empties both fields and returns the focus to the name, ready for the next entry.
      clears(dialog) {
        for (const name of [title, 'latname']) dialog.set(name, '')
        dialog.focus(title)
      },
    },
    saved: {
      reload: list,
      // Clears the filter first, so that it can't keep the saved entry out of sight. If the opened
      // category itself was renamed, its heading is updated too; with none opened,
      // Number(undefined) is NaN, which equals no id.
      after(_reply, dialog) {
        list().setFilter({})
        if (kind === 'category' && dialog.id === Number(opened?.id))
          nameOpened({ id: dialog.id, cname: dialog.text(title) })
      },
    },
  }) satisfies Partial<DialogForm>

/**
 * The grid is passed as a function because categories is a const declared further down; reading it
 * here directly would throw while the module loads.
 */
const categoryForm = dialogForm({
  ...entryForm('category', 'cname', () => categories),
  id: 'CatFEdit',
  title: { add: 'Новая категория', edit: 'Редактирование категории' },
})

const valueForm = dialogForm({
  ...entryForm('param', 'pname', () => values),
  id: 'ListFEdit',
  title: { add: 'Новый параметр', edit: 'Редактирование параметра' },
  // Reads opened when the view is drawn, so the heading names the category that is open at that
  // time.
  view: () => html`<h3 class="form-section-title">${opened?.cname}</h3>`,
})

const columnsWith = (title: string) => [
  column.id({ filter: 'text' }),
  column.text('latname', 'Вн.Имя', { width: 200, hidden: true }),
  column.text(title, 'Название списка', { width: 300, grows: true }),
]

const categories: List = gridScreen({
  id: 'TTabSystemLists',
  path: 'system/lists/listcategory',
  columns: columnsWith('cname'),
  height: 420,
  open: OpenCatList,
  add: { hint: 'Добавить список', open: () => categoryForm.open() },
  // The menu gets the visit along with the row, because OpenCatList may have to enter the grid of
  // values.
  menu: (row, visit) =>
    row
      ? [
          { name: 'Открыть категорию', icon: 'fas fa-folder-open', action: () => OpenCatList(row, visit) },
          {
            name: 'Редактировать список',
            icon: 'fas fa-pen',
            // Supplies the row that the grid already holds as the record, so the form needs no
            // request to load it.
            action: () => categoryForm.open(row.id, { loads: async () => row }),
          },
        ]
      : [],
})

/**
 * A function and not a fixed object: the grid of values is created while opened is still
 * undefined, and pid has to follow each later choice.
 */
const inOpened = () => ({ pid: opened?.id })

const values: List = gridScreen({
  id: 'TTabSystemPListsX',
  path: 'system/lists/listparam',
  data: inOpened,
  columns: columnsWith('pname'),
  height: 420,
  // Locks pid to the row's own parent, whereas a new value takes the parent from the opened
  // category.
  open: (row) => valueForm.open(row.id, { loads: async () => row, locked: { pid: row.pid } }),
  add: { hint: 'Добавить значение', open: () => valueForm.open(0, { locked: inOpened() }) },
  menu: () => [],
})

/**
 * Sets the state and the heading together, so they can't name different categories. If the panel
 * isn't in the document, only the state changes.
 */
function nameOpened(category: Row): void {
  opened = category
  document.querySelector('.plist-title .panel-title')?.replaceChildren(`Список: ${category.cname}`)
}

/**
 * The category has to be set before the grid is entered or reloaded, because the request takes its
 * pid from opened.
 */
function OpenCatList(category: Row, visit: Visit): void {
  nameOpened(category)
  const panel = document.querySelector<HTMLElement>('.plist-title')!
  panel.hidden = false
  // The first opening enters the grid; later ones only reload it with the new pid.
  if (values.isShown()) values.reload()
  else values.enter(visit)
  // With 'nearest' the page scrolls only if the panel isn't already in full view.
  panel.scrollIntoView({ block: 'nearest' })
}

export const valueLists: Embeddable = {
  id: 'value-lists',
  // The panel of values starts hidden and untitled, and enter starts only the categories. opened
  // outlives a visit, but the panel appears only once a category is opened again.
  view: () =>
    columns(
      html`<section class="panel">
        <header class="panel-header"><h3>Категории</h3></header>
        <div class="panel-content">${categories.view()}</div>
      </section>`,
      html`<section class="panel plist-title" hidden>
        <header class="panel-header"><h3 class="panel-title"></h3></header>
        <div class="panel-content">${values.view()}</div>
      </section>`,
    ),
  enter: categories.enter,
}
