/*
 * Runs the page on which the access rights of an employee or a department are edited. `enter`
 * creates one `RightsEditor` for the visit, and `refresh` loads the catalogue and the rights
 * together, builds the tree and draws it. From then on the editor calls `redraw` whenever a change
 * is queued or settled, and the whole section is rendered again from the editor's state. The tree
 * variable doubles as the sign that loading is done.
 */
import { html, nothing, render } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { ChangeTitle, type Header } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { iconButton, panel } from '#lib/page/panel.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import { get } from '#lib/server/request.ts'
import { formatName } from '#lib/text/names.ts'
import type { Visit } from '#lib/visit.ts'
import { profilePage, staffCrumb, users } from '../employee.ts'
import { type Entry, treeOf } from './catalogue.ts'
import { type Holder, RightsEditor } from './editor.ts'
import './rights.css'
import { isChecked, renderTree, saveMark, type Tree } from './tree.ts'

const departmentsTab = '#/system/users?tab=departments'

const departmentHeader = ({ id }: Holder): Header => ({
  a: 'Права',
  d: 'Редактирование прав доступа отдела',
  p: [
    { a: departmentsTab, n: 'Отделы' },
    { a: departmentsTab, n: `№ ${id}` },
  ],
})

const employeeHeader = (employee: Holder): Header => ({
  a: 'Доступ',
  d: 'Редактирование прав доступа сотрудника',
  p: [staffCrumb, { a: profilePage(employee.id), n: formatName(employee) }],
})

const departmentLine = ({ name }: Holder) => html`<h3 id="username">Отдел: ${name}</h3>`

const employeeLines = ({ fname, name, funct }: Holder, editor: RightsEditor) => html`<div>
    <h3 id="username">Сотрудник: ${fname} ${name}${editor.hasFullAccess ? html`<b class="text-danger"> (полный доступ)</b>` : nothing}</h3>
    <div id="userfunct" class="text-secondary">${funct}</div>
  </div>
  <label id="fullAccess" class="form-check form-switch">
    <input
      type="checkbox"
      role="switch"
      class="form-check-input"
      name="admin"
      .checked=${live(editor.wantedFullAccess ?? editor.hasFullAccess)}
      @change=${(event: Event) => editor.setFullAccess(isChecked(event))}
    />
    Полный доступ ${saveMark(editor.wantedFullAccess !== undefined, editor.isFullAccessRefused)}
  </label>`

/**
 * Finds the element that `view` has rendered, so it must run after the view is in the page. The
 * returned promise rejects when the first load fails.
 */
function enter(visit: Visit, page: HTMLElement): Promise<void> {
  const place = page.querySelector<HTMLElement>('.rights')!
  const to = String(visit.params.t)
  // The letter's case is ignored for the choice of layout, but the editor gets `to` just as the
  // address has it.
  const isDepartment = to.toLowerCase() === 'd'
  // `redraw` uses `tree`, which is declared below; that works because the constructor merely
  // stores the callback.
  const editor = new RightsEditor({ id: Number(visit.params.id), to }, redraw)
  let tree: Tree | undefined

  function redraw(): void {
    const { holder } = editor
    // A save may settle during a refresh or after the page is left, as the queue outlives the
    // visit. Without this check it would replace the loading state or draw for a visit that has
    // ended.
    if (!tree || !holder || !visit.alive) return
    render(
      html`<section class="panel">
        <div class="rights-head">
          ${isDepartment ? departmentLine(holder) : employeeLines(holder, editor)}
          ${iconButton({ hint: 'Обновить', icon: 'fas fa-rotate', action: refresh })}
        </div>
        <div id="AccessList">${renderTree(tree)}</div>
      </section>`,
      place,
    )
  }

  async function refresh(): Promise<void> {
    // Cleared first, so that a redraw from a running save cannot put the old tree back over the
    // loading state.
    tree = undefined
    render(panel('', loadingState), place)
    try {
      // Both requests run side by side, though `editor.load` first waits for queued saves, so the
      // rights it reads include them.
      const loading = Promise.all([get<Record<string, Entry>>(`${users}/accesslist`), editor.load()])
      const [catalogue] = await visit.latest('rights', loading)
      // The fresh map forgets which branches the user had opened or closed before this refresh.
      tree = { branches: treeOf(catalogue), editor, toggled: new Map(), redraw }
    } catch (failure) {
      render(panel('', failedState('Не удалось загрузить права', refresh)), place)
      throw failure
    }
    // The title needs the holder's name, which is known once `load` has filled `editor.holder`.
    if (editor.holder) ChangeTitle((isDepartment ? departmentHeader : employeeHeader)(editor.holder), visit)
    redraw()
  }

  return refresh()
}

export default {
  title: 'Права доступа',
  icon: 'fas fa-user-lock',
  view: () => html`<div class="rights"></div>`,
  enter,
} satisfies Page
