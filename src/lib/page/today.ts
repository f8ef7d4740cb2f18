import { whenDrawn } from '../marked.ts'
import { format } from '../text/dates.ts'

/**
 * Fields that start with today's date or the present time. They are marked, so that a stored record without a date
 * empties them again.
 */
const filledByClient = 'startsToday'

const startWith = (form: string) => (field: HTMLElement) => {
  if (!(field instanceof HTMLInputElement) || field.value) return
  field.value = format(form)
  field.dataset[filledByClient] = ''
  field.dispatchEvent(new Event('change', { bubbles: true }))
}

whenDrawn('.setToday', startWith('Y-m-d'))
whenDrawn('.setTodayTime', startWith('Y-m-dTH:i'))

/** Removes a date that the client has filled in itself. */
export function forgetToday(field: HTMLInputElement): void {
  if (field.dataset[filledByClient] === undefined) return
  delete field.dataset[filledByClient]
  field.value = ''
}
