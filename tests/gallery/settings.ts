/*
 * Places a settings form in the page's single tab by spreading the result of `settingsTab` into
 * it. The spread comes last, so an `id` or `title` in that result would replace the ones written
 * above it. The form mixes built fields with a block of plain markup, whose `data-option` repeats
 * the name of the tick `openSI`; the two have to be renamed together.
 */
import { html } from 'lit-html'
import * as field from '#lib/form/fields.ts'
import { settingsTab } from '#lib/form/settings.ts'
import type { Page } from '#lib/page/page.ts'

/**
 * Values become strings, as HTML options hold them: 10 gives the value '10' and the label '10
 * дней'. Both selects below share this array.
 */
const days = [10, 30].map((value) => ({ value: String(value), label: `${value} дней` }))

/** A settings pane with an option that shows its own block, a list and a server's list. */
export default {
  title: 'Настройки',
  tabs: [
    {
      id: 'list-tsettings',
      title: 'Настройки',
      ...settingsTab({
        path: 'gallery',
        parts: [
          field.tick('openSI', 'Показывать приборы'),
          html`<div data-option="openSI" class="h">
            <label><input type="radio" name="openSI[for]" value="10" /> 10 дней</label>
            <label><input type="radio" name="openSI[for]" value="30" /> 30 дней</label>
            <label><input type="checkbox" name="openSI[name]" value="1" /> С названием</label>
          </div>`,
          field.text('prefix', 'Приставка номера', { width: 6 }),
          field.select('period', 'Срок', days, { width: 6 }),
          field.select('weekdays', 'Дни', days, { width: 6, multiple: true }),
          field.lookup('chief', 'Начальник', {
            width: 6,
            path: 'samples/records/helper',
            input: 'respon',
          }),
        ],
      }),
    },
  ],
} satisfies Page
