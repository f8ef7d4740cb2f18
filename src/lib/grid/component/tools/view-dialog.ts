/*
 * Defines the dialog that creates or renames a saved view, and the deletion of a view. For a new
 * view, hidden fields carry the grid's state, which the opener passes as presets; an existing view
 * also gets a delete button. Deletion asks first, and can also be used without the dialog.
 */
import { html } from 'lit-html'
import { confirmed } from '../../../dialog/question.ts'
import type { Dialog } from '../../../form/dialog/dialog.ts'
import { dialogForm } from '../../../form/dialog/dialog-form.ts'
import * as field from '../../../form/fields.ts'
import { post } from '../../../server/request.ts'

/**
 * The keys are the icon classes that are submitted as "ico"; the values name them for tooltips and
 * screen readers.
 */
const icons = {
  'fas fa-caret-right': 'Стрелка',
  'fas fa-circle': 'Круг',
  'far fa-dot-circle': 'Точка',
  'fas fa-user': 'Человек',
  'fas fa-user-friends': 'Люди',
  'fas fa-ruble-sign': 'Рубль',
  'fas fa-bug': 'Жук',
  'fas fa-calendar-alt': 'Календарь',
  'fas fa-chart-line': 'График',
  'fas fa-clipboard-check': 'Список с отметкой',
  'fas fa-exclamation-circle': 'Внимание',
  'far fa-grin': 'Улыбка',
  'far fa-frown': 'Грусть',
  'far fa-gem': 'Алмаз',
  'fas fa-history': 'История',
  'far fa-lightbulb': 'Лампочка',
  'fas fa-retweet': 'Повтор',
  'far fa-bell': 'Колокольчик',
  'fas fa-times-circle': 'Крестик',
  'fas fa-question': 'Вопрос',
}

/**
 * The first icon is checked by default, so a new view has an icon even if the user picks none.
 */
const iconChooser = html`<fieldset class="grid-view-icons" id="SelectIcoForListAdd">
  <legend class="form-label">Значок</legend>
  ${Object.entries(icons).map(
    ([icon, name], place) => html`<label title=${name}>
      <input type="radio" name="ico" value=${icon} aria-label=${name} ?checked=${place === 0} /><i class="fa-fw ${icon}" aria-hidden="true"></i>
    </label>`,
  )}
</fieldset>`

/** The dialog for a new view of a grid, or for the name of a saved one. */
export const viewDialog = dialogForm({
  area: 'system',
  id: 'FormAddMyTableList',
  title: { add: 'Добавление списка', edit: 'Переименовать список' },
  size: 'sm',
  path: 'system/myTables',
  load: '',
  fields: [
    field.text('title', 'Название', { required: true, focus: true }),
    iconChooser,
    ...['TableName', 'FilterModel', 'ColumnState', 'Pivot', 'GroupState'].map((name) => ({
      ...field.hidden(name),
      only: 'new' as const,
    })),
  ],
  buttons: (dialog) =>
    dialog.isNew
      ? html``
      : html`<button type="button" class="btn btn-warning pull-left" @click=${() => removeFrom(dialog)}>Удалить</button>`,
})

async function removeFrom({ id, opening, close }: Dialog): Promise<void> {
  // If the user declines, the dialog stays open.
  if (!(await removed(id))) return
  close()
  // Deleting reports like a save, with an empty reply, so the opener's handler reloads its list.
  opening.onSaved?.({})
}

/** Asks, and deletes the view. */
export async function removed(id: number): Promise<boolean> {
  const isSure = await confirmed({
    title: 'Вы действительно хотите удалить этот список?',
    yes: 'Да, удалить',
    danger: true,
    no: 'Нет, отменить',
  })
  // Awaited, so callers get true only after the request has succeeded and can then reload.
  if (isSure) await post('system/myTables/delete', { id })
  return isSure
}
