import { html, render } from 'lit-html'
import '../../assets/styles/form.css'
import { pageInit } from '../marked.ts'
import type { Tab } from '../page/tabs.ts'
import { post, type Reply } from '../server/request.ts'
import type { Visit } from '../visit.ts'
import { boxOf } from '../widgets/select/select-box.ts'
import type { FormContext } from './fields/part.ts'
import { drawParts, type Parts, startParts } from './fields/section.ts'
import { chooseOne, optionFor } from './fill.ts'
import { Form } from './form.ts'
import { saveEachField } from './save-field.ts'
import { type Control, controlsOf, isMarkable, isRecord, isTickBox, type Values } from './values.ts'

/** A field's place in the settings record: `openSI[for]` is the member `for` of `openSI`. */
const keyOf = (name: string) => name.replaceAll('[', '__').replaceAll(']', '')

/** Puts a nested record into the fields of a settings form, silently. */
export function fillSettings(pane: HTMLElement, record: Values, parent = ''): void {
  for (const [member, value] of Object.entries(record)) {
    const key = parent ? `${parent}__${member}` : member
    for (const control of controlsOf(pane))
      if (keyOf(control.name) === key) fillSetting(control, value, record[`${member}_txt`])
    if (isRecord(value)) fillSettings(pane, value, key)
  }
}

function fillSetting(control: Control, value: unknown, label: unknown): void {
  if (isTickBox(control)) control.checked = isRecord(value) || Number(value) > 0
  else if (isMarkable(control)) control.checked = control.value === String(value)
  else if (!(control instanceof HTMLSelectElement)) {
    if (control.type !== 'file') control.value = String(value ?? '')
  } else if (control.multiple) {
    const chosen = isRecord(value) ? Object.values(value).map(String) : String(value ?? '').split(',')
    for (const option of control.options) option.selected = false
    for (const one of chosen.filter(Boolean)) optionFor(control, one, one).selected = true
    boxOf(control)?.show()
  } else {
    chooseOne(control, value, label ?? value)
    control.classList.remove('empty')
  }
}

/** Blocks that belong to a ticked box are seen with it. */
function followOptions(pane: HTMLElement): void {
  for (const box of controlsOf(pane).filter(isTickBox))
    for (const block of document.querySelectorAll<HTMLElement>(
      `[data-option="${CSS.escape(keyOf(box.name))}"]`,
    )) {
      block.classList.toggle('h', !box.checked)
      block.parentElement?.classList.toggle('dashedBorder', box.checked)
    }
}

const bound = new WeakSet<HTMLElement>()

/**
 * Loads the values of a settings form, and from then on saves each field as it changes. Until then nothing can be
 * typed: it would not be saved.
 */
export async function startSettings(
  pane: HTMLElement,
  module: string,
  after?: (reply: Reply) => unknown,
): Promise<void> {
  const url = `${module}/settings`
  pane.inert = true
  const reply = await post<Reply>(url)
  if (!isRecord(reply.res)) return
  fillSettings(pane, reply.res)
  followOptions(pane)
  after?.(reply)
  pane.inert = false
  if (bound.has(pane)) return
  bound.add(pane)
  pane.addEventListener('change', () => followOptions(pane))
  saveEachField(pane, { url, data: { save: true }, rev: true })
}

export interface Settings {
  /** The module's path, such as `registers/risks`; its settings lie under `<path>/settings`. */
  path: string
  parts: Parts
  ready?: (form: Form, reply: Reply) => unknown
}

/** The content of a settings tab. */
export const settingsTab = ({
  path,
  parts,
  ready,
}: Settings): Required<Pick<Tab, 'view' | 'show' | 'once'>> => {
  const place: FormContext = { id: path.replaceAll('/', '-'), isNew: true, helper: `${path}/helper` }
  return {
    once: true,
    view: () => html`<div class="settings-form"></div>`,
    async show(visit: Visit, pane: HTMLElement) {
      const form = new Form(pane, visit)
      render(drawParts(parts, place), pane.querySelector<HTMLElement>('.settings-form')!)
      pane.inert = true
      await startParts(parts, form, place)
      pageInit(pane)
      await startSettings(pane, path, (reply) => {
        pane.dispatchEvent(new CustomEvent('filled', { detail: reply.res }))
        ready?.(form, reply)
      })
    },
  }
}
