/*
 * Opens the dialog that adds or edits a help category. The fields are the same for all sections;
 * the section's key only decides which paths the dialog talks to.
 */
import type { Opening } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { categorySelect, foldable, onlyStored, visibility } from './fields.ts'
import { type SectionKey, sections } from './sections.ts'

/**
 * Built once when the module loads and shared by every opening, so nothing here may depend on a
 * section or a category.
 */
const fields = [
  field.text('title', 'Название', { required: true, focus: true, placeholder: 'Название категории' }),
  field.area('description', 'Описание', { rows: 3, placeholder: 'Описание категории' }),
  categorySelect('Родительская категория', { required: true, d: { withMain: 1 } }),
  visibility('Доступно'),
  foldable(
    'Параметры SEO',
    [
      field.text('seo_title', 'SEO Title', { maxLength: 100 }),
      field.text('seo_keys', 'SEO Keys', { maxLength: 200 }),
      field.text('seo_desc', 'SEO Description', { maxLength: 250 }),
    ],
    { tip: 'Настройки SEO оптимизации' },
  ),
  field.text('comments', 'Комментарий', { maxLength: 255 }),
]

/**
 * `key` must be one of `sections`, since its path prefixes both the record's address and the
 * helper's.
 */
export const editCat = (key: SectionKey, id: number, opening: Opening) =>
  openFor(
    {
      area: 'helpcenter',
      id: 'FormSiteHelpCenterEditCat',
      title: { add: 'Добавить категорию', edit: 'Редактировать категорию' },
      path: `${sections[key].path}/cat`,
      helper: `${sections[key].path}/hint`,
      reads: onlyStored,
      missing: 'Запись не найдена',
      fields,
    },
    id,
    opening,
  )
