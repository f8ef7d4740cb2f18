/*
 * Describes the basic fields of a form as `Part` objects; nothing touches the page until the form
 * calls `draw` and then `start`. Text-like inputs and text areas pass through `validated`, whose
 * listeners keep a custom validity message on the field up to date. Start values from the options
 * are drawn for new records only, and a stored record's values come later, announced by `filled`.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import type { Choice } from '../../data/settings.ts'
import { format, toInput } from '../../text/dates.ts'
import { numberInput, numberProblem } from '../../widgets/number-input.ts'
import type { Form } from '../form.ts'
import { hasShortYear, textFor } from '../stored-text.ts'
import { type FieldOptions, fieldId, labelled, type Part, startValue, withStart } from './part.ts'

export interface InputOptions extends FieldOptions {
  min?: number | string
  max?: number | string
  step?: number | string
  /** Maximum number of characters. */
  maxLength?: number
  /** Shown before the field, such as the first part of a number. */
  before?: string | TemplateResult
  /** Shown after the field: a unit, or a button. */
  after?: string | TemplateResult
}

type TextField = HTMLInputElement | HTMLTextAreaElement

/** Reports a text that is too long. `maxlength` would silently cut off the end of what is pasted. */
function problemOf(field: TextField, maxLength = Number.POSITIVE_INFINITY): string {
  // A field in a hidden part reports no problem, because the user could neither see the message
  // nor correct the text.
  if (field.closest('[hidden]')) return ''
  const { length } = field.value
  if (length > maxLength) return `Не больше ${maxLength} знаков, сейчас ${length}`
  if (!(field instanceof HTMLInputElement)) return ''
  // Numbers and mail addresses are both drawn as type `text`, so the input mode tells which check
  // applies.
  if (field.inputMode === 'decimal') return numberProblem(field)
  if (hasShortYear(field)) return 'Укажите год четырьмя цифрами'
  return field.inputMode === 'email' && field.value && !field.value.includes('@')
    ? 'В адресе нет знака @'
    : ''
}

/** Adds a check that keeps the form from being sent. It also runs after code has changed the field. */
const validated = (name: string, { maxLength }: InputOptions, part: Part): Part =>
  withStart(part, (form) => {
    const field = form.field<TextField>(name)!
    // An empty string lifts the earlier complaint; any other text makes the field invalid.
    const validate = () => field.setCustomValidity(problemOf(field, maxLength))
    form.visit.on(field, 'input', validate)
    form.visit.on(form.element, 'filled', validate)
    // Listens on the whole form, since a change elsewhere may hide this field or alter it. When
    // code dispatches the event, the microtask runs after that code and the other listeners have
    // finished, so the final state is checked.
    form.visit.on(form.element, 'change', () => queueMicrotask(validate))
  })

/**
 * A string gets a frame, a template goes in as it is. `newPassword` relies on that: it finds its
 * button as the input's next sibling.
 */
const beside = (part: InputOptions['after']) =>
  typeof part === 'string' ? html`<span class="input-group-text">${part}</span>` : (part ?? nothing)

/** A field without a label takes its name from its tip. */
const nameWithout = (label: string, { tip }: InputOptions) => (!label && tip) || nothing

/** Without a step any value is valid: a stored 10:15:37 must not keep a form from being sent. */
const hasSteps = ['time', 'datetime-local']

/** Otherwise a browser's date field accepts years of six digits. */
const latest: Record<string, string | undefined> = {
  date: '9999-12-31',
  'datetime-local': '9999-12-31T23:59',
  month: '9999-12',
}

/**
 * Takes the type first and returns the function that modules call. A caller's `max` and `step` win
 * over the defaults: a date without `max` gets 9999-12-31, a time without `step` gets `any`, and a
 * text gets neither.
 */
const input =
  (type: string, keyboard?: 'email') =>
  (name: string, label: string, options: InputOptions = {}): Part => {
    const part = labelled(name, label, options, (context) => {
      const field = html`<input
        class="form-control ${options.focus ? 'focus' : ''}"
        type=${type}
        inputmode=${keyboard ?? nothing}
        id=${options.id ?? fieldId(context, name)}
        name=${name}
        .value=${textFor({ type }, startValue(options, context))}
        min=${options.min ?? nothing}
        max=${options.max ?? latest[type] ?? nothing}
        step=${options.step ?? (hasSteps.includes(type) ? 'any' : nothing)}
        placeholder=${options.placeholder ?? nothing}
        title=${options.tip ?? nothing}
        aria-label=${nameWithout(label, options)}
        ?readonly=${options.readonly}
        autocomplete=${type === 'password' ? 'new-password' : 'off'}
      />`
      const { before, after } = options
      if (!before && !after) return field
      return html`<div class="input-group">
        ${beside(before)}${field}${beside(after)}
      </div>`
    })
    return validated(name, options, part)
  }

export const text = input('text')

/**
 * The field stays type `text`, where browsers don't enforce `min`, `max` or `step`; `numberInput`
 * takes it over once it is rendered.
 */
export function number(name: string, label: string, options: InputOptions = {}): Part {
  const part = text(name, label, options)
  return withStart(part, (form) => numberInput(form.field<HTMLInputElement>(name)!))
}

export const password = input('password')
/** The browser's own address field rejects Cyrillic addresses, or changes them. */
export const email = input('text', 'email')
export const phone = input('tel')
export const date = input('date')
export const dateTime = input('datetime-local')
export const time = input('time')
export const month = input('month')

/** The start value of a date field: today. */
export const today = () => toInput()

/** The start value of a field with date and time: now. */
export const now = () => format('Y-m-dTH:i')

export function area(name: string, label: string, options: InputOptions & { rows?: number } = {}): Part {
  const part = labelled(
    name,
    label,
    options,
    (context) => html`<textarea
      class="form-control ${options.focus ? 'focus' : ''}"
      id=${options.id ?? fieldId(context, name)}
      name=${name}
      rows=${options.rows ?? 2}
      placeholder=${options.placeholder ?? nothing}
      title=${options.tip ?? nothing}
      aria-label=${nameWithout(label, options)}
      ?readonly=${options.readonly}
      .value=${startValue(options, context)}
    ></textarea>`,
  )
  return validated(name, options, part)
}

/**
 * Without a `start` it follows no rules, and its value is drawn for stored records as well as new
 * ones.
 */
export const hidden = (name: string, value: string | number = ''): Part => ({
  draw: () => html`<input type="hidden" name=${name} value=${value} />`,
})

export interface TickOptions extends FieldOptions {
  /** The value that is sent when the box is ticked. */
  sends?: string | number
  ticked?: boolean
}

/**
 * The label doesn't enclose the box, so `id` must be the box's own id for a click on the label to
 * reach it.
 */
const checkLine = (id: string, label: string | TemplateResult, box: TemplateResult) =>
  html`<div class="form-check">${box}<label class="form-check-label" for=${id}>${label}</label></div>`

export const tick = (name: string, label: string | TemplateResult, options: TickOptions = {}): Part =>
  labelled(name, '', options, (context) => {
    const id = fieldId(context, name)
    // `ticked` counts for a new record only; the box of a stored one starts empty until the form
    // is filled.
    const isTicked = context.isNew && options.ticked
    return checkLine(
      id,
      label,
      html`<input
        class="form-check-input"
        type="checkbox"
        id=${id}
        name=${name}
        value=${options.sends ?? 1}
        title=${options.tip ?? nothing}
        ?checked=${isTicked}
      />`,
    )
  })

type RadioChoice = Choice & { hint?: string }

export interface RadioOptions extends FieldOptions {
  /** Side by side, three in a row at most. */
  inRow?: boolean
  /** A click on the chosen button clears it. */
  clearable?: boolean
}

export function radios(
  name: string,
  label: string,
  choices: RadioChoice[] | (() => RadioChoice[]),
  { inRow, clearable, ...options }: RadioOptions = {},
): Part {
  const part = labelled(name, '', options, (context) => {
    const start = startValue(options, context)
    // A function is called at each drawing, so the choices may come from data that wasn't there
    // when the field was declared.
    const offered = typeof choices === 'function' ? choices() : choices
    if (!offered.length) return html``
    return html`<fieldset class="choices" data-in-row=${inRow ? Math.min(offered.length, 3) : nothing}>
      ${label ? html`<legend class="form-label">${label}</legend>` : nothing}
      ${offered.map((choice) => {
        const id = `${fieldId(context, name)}-${choice.value}`
        return checkLine(
          id,
          choice.hint
            ? html`${choice.label}<small class="d-block form-text m-0">${choice.hint}</small>`
            : choice.label,
          html`<input class="form-check-input" type="radio" id=${id} name=${name} value=${choice.value} ?checked=${start === choice.value} />`,
        )
      })}
    </fieldset>`
  })
  return withStart(part, (form) => {
    if (clearable) clearOnSecondClick(form, name)
  })
}

/**
 * At a click `chosen` still holds the value from before it, because `click` comes before `change`.
 * With '2' chosen, a click on '3' doesn't match and `change` then stores '3'; the next click on
 * '3' matches and clears the choice.
 */
function clearOnSecondClick(form: Form, name: string): void {
  let chosen = form.text(name)
  const clearIfChosen = (event: Event) => {
    const { target } = event
    // A click on a label arrives twice, from the label and then from its button; only the button's
    // counts.
    if (!(target instanceof HTMLInputElement) || target.name !== name || target.value !== chosen) return
    // Otherwise the space key's own action could choose the button again right after it was
    // cleared.
    if (event instanceof KeyboardEvent) event.preventDefault()
    form.pick(name, '')
  }
  for (const type of ['change', 'filled'])
    form.visit.on(form.element, type, () => {
      chosen = form.text(name)
    })
  form.visit.on(form.element, 'click', clearIfChosen)
  form.visit.on<'keyup'>(form.element, 'keyup', (event) => event.key === ' ' && clearIfChosen(event))
}

export interface FileOptions extends FieldOptions {
  accepted?: string
  multiple?: boolean
}

/**
 * No start value is drawn, as browsers don't let code put a file path into such a field.
 */
export const file = (name: string, label: string, options: FileOptions = {}): Part =>
  labelled(
    name,
    label,
    options,
    (context) =>
      html`<input
        class="form-control"
        type="file"
        id=${fieldId(context, name)}
        name=${name}
        accept=${options.accepted ?? nothing}
        ?multiple=${options.multiple}
      />`,
  )
