import { whenDrawn } from '../marked.ts'
import { format } from '../text/dates.ts'

/**
 * Fields that start with today's date, or with the present moment. They are marked as filled by the client: a stored
 * record that holds no date empties them again.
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

/** Takes back a date that nobody typed. */
export function forgetToday(field: HTMLInputElement): void {
  if (field.dataset[filledByClient] === undefined) return
  delete field.dataset[filledByClient]
  field.value = ''
}
