/*
 * Fills the fields of a settings pane from a stored, possibly nested record, shows or hides the
 * blocks that depend on tick boxes, and has each field saved as it changes. There are two ways in:
 * one takes over a pane whose markup exists already, the other draws the fields through
 * `savedFields`. Both read and save under the same `<path>/settings`, and the pane stays inert
 * until it is filled.
 */
import { html } from 'lit-html'
import type { Tab } from '../page/tabs.ts'
import { post, type Reply } from '../server/request.ts'
import { boxOf } from '../widgets/select/select-box.ts'
import type { Parts } from './fields/section.ts'
import { chooseOne, optionFor } from './fill.ts'
import type { Form } from './form.ts'
import { asNameAndVal, type FieldSaving, saveEachField } from './save-field.ts'
import { savedFields } from './saved-fields.ts'
import { textFor } from './stored-text.ts'
import { type Control, controlsOf, isMarkable, isRecord, isTickBox, type Values } from './values.ts'

/** A field's place in the settings: `openSI[for]` is the member `for` of `openSI`. */
const keyOf = (name: string) => name.replaceAll('[', '__').replaceAll(']', '')

/** Puts nested settings into the fields of a form, without change events. */
export function fillSettings(pane: HTMLElement, record: Values, parent = ''): void {
  for (const [member, value] of Object.entries(record)) {
    const key = parent ? `${parent}__${member}` : member
    // With parent `openSI` and member `for` the key is `openSI__for`, which is also what the name
    // `openSI[for]` becomes. Controls that share a name are all filled.
    for (const control of controlsOf(pane))
      if (keyOf(control.name) === key) fillSetting(control, value, record[`${member}_txt`])
    // A record is offered to a control of its own name first, such as a multiple select, and then
    // searched for members. Arrays count as records, so their indexes become members.
    if (isRecord(value)) fillSettings(pane, value, key)
  }
}

function fillSetting(control: Control, value: unknown, label: unknown): void {
  // '1' ticks the box; '0', null and text that isn't a number don't. A record ticks it even when
  // empty.
  if (isTickBox(control)) control.checked = isRecord(value) || Number(value) > 0
  else if (isMarkable(control)) control.checked = control.value === String(value)
  else if (!(control instanceof HTMLSelectElement)) {
    // Browsers throw when a script gives a file input a value other than ''.
    if (control.type !== 'file') control.value = textFor(control, String(value ?? ''))
  } else if (control.multiple) {
    // '3,5' chooses two options. An empty value splits into one empty string, which is filtered
    // out below, so nothing stays selected.
    const chosen = isRecord(value) ? Object.values(value).map(String) : String(value ?? '').split(',')
    for (const option of control.options) option.selected = false
    for (const one of chosen.filter(Boolean)) optionFor(control, one, one).selected = true
    boxOf(control)?.show()
  } else {
    chooseOne(control, value, label)
    control.classList.remove('empty')
  }
}

/** Shows blocks only while their tick box is ticked. */
function followOptions(pane: HTMLElement): void {
  // The blocks are sought in the whole document, so they may lie outside the pane.
  for (const box of controlsOf(pane).filter(isTickBox))
    for (const block of document.querySelectorAll<HTMLElement>(
      `[data-option="${CSS.escape(keyOf(box.name))}"]`,
    )) {
      block.classList.toggle('h', !box.checked)
      block.parentElement?.classList.toggle('dashedBorder', box.checked)
    }
}

const savingOf = (module: string): FieldSaving => ({
  path: `${module}/settings`,
  data: { save: true },
  as: asNameAndVal,
})

const bound = new WeakSet<HTMLElement>()

/** Loads and saves a settings form in a deployment's markup. */
export async function startSettings(
  pane: HTMLElement,
  module: string,
  after?: (reply: Reply) => unknown,
): Promise<void> {
  const saving = savingOf(module)
  pane.inert = true
  const reply = await post<Reply>(saving.path)
  if (!isRecord(reply.res)) return
  fillSettings(pane, reply.res)
  followOptions(pane)
  after?.(reply)
  pane.inert = false
  // A pane may be started again to refill it; a second set of listeners would save each change
  // twice.
  if (bound.has(pane)) return
  bound.add(pane)
  pane.addEventListener('change', () => followOptions(pane))
  saveEachField(pane, saving)
}

export interface Settings extends Pick<FieldSaving, 'saved'> {
  /** The module's path, such as `registers/risks`; its settings have the path `<path>/settings`. */
  path: string
  /** The id of the fields' element, if a page has several panes of one path. */
  id?: string
  parts: Parts
  ready?: (form: Form, reply: Reply) => unknown
}

/** The content of a settings tab. */
export function settingsTab({
  path,
  id = path.replaceAll('/', '-'),
  parts,
  ready,
  saved,
}: Settings): Required<Pick<Tab, 'view' | 'show' | 'once'>> {
  const saving = savingOf(path)
  // Kept from `load` for `ready`, which `savedFields` calls with the form alone.
  let reply: Reply = {}
  const { view, enter } = savedFields({
    ...saving,
    saved,
    id,
    helper: `${path}/helper`,
    parts,
    async load(visit) {
      reply = await post(saving.path, {}, { visit })
      return isRecord(reply?.res) ? reply.res : undefined
    },
    fill({ element }, values) {
      fillSettings(element, { ...values })
      followOptions(element)
      // Filling fires no change events, hence the direct call above; this listener covers the
      // user's own changes.
      element.addEventListener('change', () => followOptions(element))
      // The event doesn't bubble, so listeners belong on this element. The fields are still inert
      // when it fires.
      element.dispatchEvent(new CustomEvent('filled', { detail: values }))
    },
    ready: (form) => ready?.(form, reply),
  })
  return { once: true, view: (visit) => html`<div class="settings-form">${view(visit)}</div>`, show: enter }
}
