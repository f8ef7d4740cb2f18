import { refill } from '../form/save-field.ts'
import { type SavedFieldsOptions, savedFields } from '../form/saved-fields.ts'
import type { Block } from '../page/panel.ts'
import type { Card } from './record-page.ts'

/**
 * Fields of the page's record that are saved one by one, each with the record's `id`. When the record is reloaded
 * they show its new values, except for fields that were changed meanwhile.
 */
export const recordFields = <R extends { id: number | string }>(
  card: Card<R>,
  options: Omit<SavedFieldsOptions, 'load' | 'fill'>,
): Block =>
  card.embed(
    savedFields({
      data: () => ({ id: card.record?.id }),
      ...options,
      load: () => card.record,
      ready(form) {
        card.reloaded.on(({ record, requestedAt }) => refill(form, record, requestedAt), form.visit)
        options.ready?.(form)
      },
    }),
  )
