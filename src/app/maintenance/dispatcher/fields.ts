/*
 * Holds the fields that the request card and the staff reply dialog share, so that both use the
 * same names and labels.
 */
import { html } from 'lit-html'
import * as field from '#lib/form/fields.ts'

/** Its label follows the tick. */
export const isWork = field.tick(
  'isWork',
  html`<b class="when-ticked text-success">Лифт в работе</b><b class="when-clear text-danger">Лифт не работает</b>`,
)

export const outtime = field.dateTime('outtime', 'Время освобождения:', { width: 6 })

export const stopCode = field.lookup('stopcode', 'Код причины поломки:', { input: 'stopCode', width: 6 })
