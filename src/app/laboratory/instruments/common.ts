/*
 * Gathers what the instrument screens share: the hint path, the status codes, the inventory number
 * as a column and as a field, and the handling of missing rights and unreadable text. The prefix
 * of inventory numbers comes from the settings, so it is asked for when drawn and not fixed in the
 * definitions.
 */
import { html, type TemplateResult } from 'lit-html'
import { codeTable } from '#lib/data/codes.ts'
import { settingsTaken } from '#lib/data/settings.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { type Part, withStart } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { covers } from '#lib/session/session.ts'
import { inventoryNumber, inventoryPrefix } from '../settings/flags.ts'
import './instruments.css'
import { measuring } from './record.ts'

export const hint = `${measuring}/hint`

export const statuses = codeTable({
  8: { label: 'Действующее', icon: 'fas fa-check', color: 'text-success' },
  9: { label: 'Выведено из эксплуатации', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * Shows the number through `inventoryNumber`, as the card's title does, instead of the bare stored
 * value.
 */
export const inventoryColumn = () =>
  column.text('invn', 'Инв.№', { width: 90, text: ({ invn }) => inventoryNumber(invn) })

export const namingColumns = () => [
  column.text('title', 'Наименование', { width: 200, grows: true }),
  column.text('model', 'Модель', { width: 110 }),
  column.text('znum', 'Зав.№', { width: 90 }),
]

/**
 * The prefix is drawn as an empty label beside the input and filled in once the form starts. It is
 * not part of the field's value, so only the number itself is saved.
 */
export function inventoryField(width: number): Part {
  const before = html`<span class="input-group-text inventory-prefix"></span>`
  const part = field.text('invn', 'Инвентарный номер', { width, before })
  return withStart(part, (form) => {
    const showPrefix = () =>
      form.element.querySelector('.inventory-prefix')?.replaceChildren(inventoryPrefix())
    // Fills the label at once, then again whenever settings are taken, so a form opened before
    // they arrived still gets its prefix. The subscription is tied to the form's visit.
    showPrefix()
    settingsTaken.on(showPrefix, form.visit)
  })
}

/** Makes a stored record read-only for a user without the right to save it. */
export function readOnlyWithout(dialog: Dialog, right: string): void {
  // A new record is left alone: the right checked here concerns changing a stored one.
  if (!dialog.isNew && !covers(right)) dialog.makeReadOnly()
}

/** Shown instead of a table whose stored text can't be read, so that no save overwrites that text. */
export const unreadable = (
  text: string | null | undefined,
): TemplateResult => html`<div class="unreadable" role="alert">
  <p class="text-danger">
    <i class="fas fa-triangle-exclamation" aria-hidden="true"></i>
    Не удалось прочитать сохранённые данные. Они оставлены как есть, обратитесь к администратору.
  </p>
  <pre>${text}</pre>
</div>`
