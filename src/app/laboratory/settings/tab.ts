import { html } from 'lit-html'
import type { Part } from '#lib/form/fields/part.ts'
import { drawParts, type Parts, startParts } from '#lib/form/fields/section.ts'
import { type Settings, settingsTab } from '#lib/form/settings.ts'
import { type Control, isTickBox } from '#lib/form/values.ts'
import type { Tab } from '#lib/page/tabs.ts'

/** A tab with some of the laboratory's settings. */
export const tabOfSettings = (parts: Parts, ready?: Settings['ready']): Tab => ({
  id: 'list-t-settings',
  title: 'Настройки',
  icon: 'fas fa-gear',
  access: 'laboratory/settings',
  ...settingsTab({ path: 'laboratory', parts, ready, saved: saveOptionsOf }),
})

/** The members of a setting, seen while its box is ticked. */
export const optionsOf = (box: string, parts: Parts): Part => ({
  draw: (place) =>
    html`<div class="col-12"><div><div class="h" data-option=${box}>${drawParts(parts, place)}</div></div></div>`,
  start: (form, place) => startParts(parts, form, place),
})

/** A box shares its key with its members, so saving it may drop them: those that show as chosen follow it. */
function saveOptionsOf(box: Control): void {
  if (!isTickBox(box) || !box.checked) return
  for (const option of document.querySelectorAll(`[data-option="${CSS.escape(box.name)}"] :checked`))
    option.dispatchEvent(new Event('change', { bubbles: true }))
}
