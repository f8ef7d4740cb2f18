/*
 * Replaces a month field that the browser treats as plain text by a select of months and a number
 * field for the year. The input stays in the page, hidden, and still holds the value as `2024-05`.
 * What code sets goes through `show` into the two parts; what the user edits goes through `take`
 * back into the input, which then raises its usual events.
 */
import { html, render } from 'lit-html'
import { whenDrawn } from '../marked.ts'
import { format } from '../text/dates.ts'

const months = Array.from({ length: 12 }, (_, month) => new Date(2000, month))

/** Some browsers show a plain text field for months, which is replaced by a list of months and a year. */
whenDrawn('input[type=month]', (input) => {
  if (input instanceof HTMLInputElement && input.type !== 'month') replaceByParts(input)
})

function replaceByParts(input: HTMLInputElement): void {
  const group = document.createElement('div')
  group.className = 'input-group flex-nowrap'
  render(
    html`<select class="form-select select-picker" aria-label=${input.labels?.[0]?.textContent ?? 'Месяц'}>
        <option value=""></option>
        ${months.map((month) => html`<option value=${format('m', month)}>${format('F', month)}</option>`)}
      </select>
      <input class="form-control" type="number" min="1900" max="2999" placeholder="Год" aria-label="Год" />`,
    group,
  )
  const month = group.querySelector('select')!
  const year = group.querySelector('input')!
  // The prototype's accessor still reaches the real value after the input gets its own `value`
  // property; otherwise `show` would call itself.
  const ownValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!

  function show(value: string) {
    // "2024-05-17" gives "2024-05", "2024" and "05"; a text that doesn't begin like this empties
    // all three.
    const [whole = '', yearPart = '', monthPart = ''] = /^(\d{4})-(\d\d)/.exec(value) ?? []
    ownValue.set?.call(input, whole)
    year.value = yearPart
    month.value = monthPart
    year.required = Boolean(whole)
  }

  function take({ target }: Event) {
    if (target === month && month.value && !year.value) year.value = format('Y')
    // Has to precede the validity check: only a required year is invalid when empty, and without
    // that a month alone would give "-05".
    year.required = month.value !== ''
    ownValue.set?.call(input, month.value && year.validity.valid ? `${year.value}-${month.value}` : '')
    for (const type of ['input', 'change']) input.dispatchEvent(new Event(type, { bubbles: true }))
  }

  function followDisabled() {
    month.disabled = year.disabled = input.disabled || input.readOnly
  }

  show(input.value)
  followDisabled()
  // Lets code set the value as in a real month input.
  Object.defineProperty(input, 'value', { get: ownValue.get, set: show })
  new MutationObserver(followDisabled).observe(input, { attributeFilter: ['disabled', 'readonly'] })
  group.addEventListener('change', take)
  input.hidden = true
  input.after(group)
}
