/*
 * Draws the tree of API methods as a table in which rights are granted, narrowed and withdrawn.
 * `shownRows` flattens the open branches into a list of rows with their depth, and `row` fills the
 * cells for each. Inputs take their state from `editor.wanted`, so they follow a click at once,
 * while the highlight of their labels follows `editor.stored`. A click passes a change to the
 * editor, whose redraw callback leads back to `renderTree`; the one state kept in the tree itself
 * is `toggled`.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import {
  type Branch,
  firstLevel,
  levelIn,
  levelsOf,
  type Method,
  revoked,
  subRightsIn,
  subRightsOf,
} from './catalogue.ts'
import type { RightsEditor } from './editor.ts'

export interface Tree {
  branches: Branch[]
  /**
   * The source of both the wanted and the stored rights; its `wanted` is worked out anew at each
   * access.
   */
  editor: RightsEditor
  /** The branches that the user has opened or closed himself. */
  toggled: Map<string, boolean>
  redraw(): void
}

const savingMark = html`<i class="fas fa-spinner fa-spin text-warning" role="status" aria-label="Сохраняется"></i>`

const refusedMark = html`<i class="fas fa-triangle-exclamation text-danger" role="img" title="Не сохранено" aria-label="Не сохранено"></i>`

/**
 * Saving has to be tested first: the editor puts a method among the refused before it sends the
 * save and takes it out on success, so both flags are true while the request runs.
 */
export const saveMark = (isSaving: boolean, isRefused: boolean) =>
  isSaving ? savingMark : isRefused ? refusedMark : nothing

export const isChecked = ({ target }: Event) => target instanceof HTMLInputElement && target.checked

/**
 * Rows are keyed by `branch.key`, a path of positions such as '/0/1' for the second child of the
 * first root. Opening a branch therefore inserts rows and leaves the elements of the others with
 * their own branches.
 */
export function renderTree(tree: Tree): TemplateResult {
  const rows = tree.branches.flatMap((branch) => shownRows(branch, 0, tree))
  return html`<table class="table rights-tree">
    <thead><tr><th>Модуль</th><th>Доступ</th><th>Ограничение</th><th>Описание</th><th>API Method</th></tr></thead>
    <tbody>${repeat(
      rows,
      ({ branch }) => branch.key,
      ({ branch, depth }) => row(branch, depth, tree),
    )}</tbody>
  </table>`
}

/**
 * Level 0 is a granted level, and `levelIn` gives -1 for an absent method, hence the comparison
 * with 0 instead of a truth test. A branch without an entry counts as not granted.
 */
const isGranted = ({ entry }: Branch, { editor }: Tree) =>
  entry !== undefined && levelIn(editor.wanted, entry.method) >= 0

/**
 * Searches at any depth and leaves out the branch itself. It goes on below a child that is not
 * granted, since a grandchild may still be.
 */
const grantedBelow = (branch: Branch, tree: Tree): boolean =>
  branch.children.some((child) => isGranted(child, tree) || grantedBelow(child, tree))

/** The branch of a method that is not granted is closed, unless that would hide a right that is. */
const isOpen = (branch: Branch, tree: Tree) =>
  tree.toggled.get(branch.key) ?? (!branch.entry || isGranted(branch, tree) || grantedBelow(branch, tree))

/**
 * A closed branch keeps its own row and hides what is below it. An open root with two leaves gives
 * the depths 0, 1 and 1.
 */
const shownRows = (branch: Branch, depth: number, tree: Tree): { branch: Branch; depth: number }[] => [
  { branch, depth },
  ...(isOpen(branch, tree) ? branch.children.flatMap((child) => shownRows(child, depth + 1, tree)) : []),
]

/**
 * A branch that merely groups others has no entry, so its remaining cells stay empty. The toggle
 * appears only where there are children to show.
 */
function row(branch: Branch, depth: number, tree: Tree): TemplateResult {
  const { entry } = branch
  return html`<tr>
    <th scope="row" style="--depth: ${depth}">${branch.children.length ? toggle(branch, tree) : branch.name}</th>
    <td>${entry && accessCell(entry, tree.editor)}</td>
    <td class="rights-limits">${entry && restrictionCell(entry, tree.editor)}</td>
    <td class="rights-description">${entry?.desc}</td>
    <td class="rights-method">${entry?.method}</td>
  </tr>`
}

/**
 * The flip starts from the state on screen, which may be the default. A branch that is open
 * because it holds a grant is thus stored as closed on the first click, and from then on the
 * stored choice wins over any change of rights.
 */
function toggle(branch: Branch, tree: Tree): TemplateResult {
  const open = isOpen(branch, tree)
  const flip = () => {
    tree.toggled.set(branch.key, !open)
    tree.redraw()
  }
  return html`<button type="button" class="rights-toggle" aria-expanded=${open} @click=${flip}>
    <i class="fas fa-fw fa-angle-${open ? 'down' : 'right'}" aria-hidden="true"></i>${branch.name}
  </button>`
}

/** An input shows the user's choice; its label is highlighted only once the server has that right. */
const choice = (input: TemplateResult, label: string, isHeld: boolean) =>
  html`<label class="rights-choice ${isHeld ? 'is-granted' : ''}">${input}${label}</label>`

/**
 * Ticking the box grants the level from `firstLevel`: 0 for a method without restrictions, 1 where
 * the default levels apply. `live` compares with the box in the page instead of the last drawn
 * value, because a click changes the box between two draws.
 */
function accessCell(entry: Method, editor: RightsEditor): TemplateResult {
  const { method } = entry
  const box = html`<input
    type="checkbox"
    class="form-check-input MethodChange"
    name=${method}
    .checked=${live(levelIn(editor.wanted, method) >= 0)}
    @change=${(event: Event) => editor.change({ method, access: isChecked(event) ? firstLevel(entry) : revoked })}
  />`
  // Both lookups go by method alone, so saving a level or a sub-right also shows its mark here,
  // beside the main checkbox.
  const mark = saveMark(editor.isSaving(method), editor.refused.has(method))
  return html`<span class="rights-mark">${mark}</span>${choice(box, 'Доступен', levelIn(editor.stored, method) >= 0)}`
}

/**
 * Lists the levels first and the sub-rights after them; with restriction 0 both lists are empty
 * and so is the cell.
 */
function restrictionCell(entry: Method, editor: RightsEditor): TemplateResult[] {
  const { method } = entry
  const { stored, wanted } = editor
  // Levels are object keys and therefore strings, so they are turned into numbers before they are
  // compared or sent.
  const levels = levelsOf(entry).map(([level, label]) => {
    const radio = html`<input
      type="radio"
      class="form-check-input AccessChange"
      name="access-${method}"
      value=${level}
      .checked=${live(levelIn(wanted, method) === Number(level))}
      @change=${() => editor.change({ method, access: Number(level) })}
    />`
    return choice(radio, label, levelIn(stored, method) === Number(level))
  })
  // With `rx` set, `access` is no level but a switch: 0 adds the sub-right and -1 removes it. The
  // level of the method stays as it was.
  const subRights = subRightsOf(entry).map(([rx, label]) => {
    const box = html`<input
      type="checkbox"
      class="form-check-input AccessRXChange"
      name="acc-rx-${method}"
      data-rx=${rx}
      .checked=${live(subRightsIn(wanted, method).includes(rx))}
      @change=${(event: Event) => editor.change({ method, access: isChecked(event) ? 0 : revoked, rx })}
    />`
    return choice(box, label, subRightsIn(stored, method).includes(rx))
  })
  return [...levels, ...subRights]
}
