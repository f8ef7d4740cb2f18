/*
 * Loads three modules for their side effects and defines the dialog for a new comment, which has a
 * text area and a hidden `id`.
 */
import '#layout/services/feedback.ts'
import '#layout/services/version/about.ts'
import '#layout/services/version/update-form.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'

dialogForm({
  area: 'system',
  id: 'FormAddComment',
  title: 'Новый комментарий',
  icon: 'fas fa-plus',
  add: 'system/comments/add',
  fields: [field.hidden('id'), field.area('text', 'Комментарий', { rows: 4, focus: true })],
})
