import { html, nothing, type TemplateResult } from 'lit-html'
import '../../../assets/styles/forms/form.css'
import type { Form } from '../form.ts'
import { isLocked } from '../lock.ts'

/** What a part of a form needs to know about the form. */
export interface FormContext {
  /** The prefix of the fields' ids. */
  id: string
  isNew: boolean
  /** The path of those selects that have none of their own. */
  helper?: string
  /** The path that lists the record's files. */
  files?: string
  /** The id by which the record was requested. */
  recordId?: string | number
}

/** One piece of a form: a field, a group of fields, a line of text. */
export interface Part {
  draw: (context: FormContext) => TemplateResult
  /** Sets up the part once it is rendered. Its promise resolves when the part can be filled. */
  start?: (form: Form, context: FormContext) => unknown
  /** Only in the form of a new record, or only in that of a stored one. */
  only?: 'new' | 'stored'
}

/** The same part with further set-up. */
export const withStart = (part: Part, more: NonNullable<Part['start']>): Part => ({
  ...part,
  start: (form, context) => Promise.all([part.start?.(form, context), more(form, context)]),
})

export interface Rules {
  only?: Part['only']
  /** Whether it is visible. A hidden field is still sent. */
  shown?: (form: Form) => boolean
  /** Whether it can be changed. A disabled field isn't sent. */
  enabled?: (form: Form) => boolean
}

export interface FieldOptions extends Rules {
  /** The id of its element, if others rely on it. */
  id?: string
  /** Columns out of twelve. */
  width?: number
  /**
   * Marks the field with a star; the server checks it. With `'checked'` an empty field keeps the form from being
   * sent.
   */
  required?: boolean | 'checked'
  placeholder?: string
  /** A line below the field. */
  hint?: string | TemplateResult
  /** A hint that appears when the pointer rests on it. */
  tip?: string
  /** The start value in the form of a new record. */
  value?: string | number | (() => string | number)
  /** Gets the focus when the form opens. */
  focus?: boolean
  readonly?: boolean
}

export const fieldId = (context: FormContext, name: string) => `${context.id}-${name}`

export const startValue = ({ value = '' }: FieldOptions, { isNew }: FormContext) =>
  isNew ? String(typeof value === 'function' ? value() : value) : ''

const columns = (width = 12) => (width === 12 ? 'col-12' : `col-md-${width}`)

/** A field with its label above it and its hint below. */
export function labelled(
  name: string,
  label: string | TemplateResult,
  options: FieldOptions,
  control: (context: FormContext) => TemplateResult,
): Part {
  return {
    only: options.only,
    draw(context) {
      const { id = fieldId(context, name), width, required, hint } = options
      const heading = html`<label class="form-label" for=${id}>${label}${required ? requiredMark : nothing}</label>`
      return html`<div class="form-group ${columns(width)}" data-part=${name}>
        ${label ? heading : nothing}
        ${control(context)}
        ${hint ? html`<div class="form-text">${hint}</div>` : nothing}
      </div>`
    },
    start(form) {
      if (options.required === 'checked') form.field(name)?.setAttribute('required', '')
      else if (options.required) form.field(name)?.setAttribute('aria-required', 'true')
      follow(form, `[data-part="${CSS.escape(name)}"]`, options)
    },
  }
}

const requiredMark = html`<span class="required-mark" aria-hidden="true">*</span>`

/** Shows and enables a part as its rules say, whenever the form is filled or changed. */
export function follow(form: Form, selector: string, { shown, enabled }: Rules): void {
  const element = form.element.querySelector<HTMLElement>(selector)
  if (!element || !(shown || enabled)) return
  const apply = () => {
    if (shown) element.hidden = !shown(form)
    if (!enabled) return
    const isEnabled = enabled(form)
    for (const control of element.querySelectorAll<HTMLInputElement>('input, select, textarea, button'))
      control.disabled = !isEnabled || isLocked(control)
  }
  form.visit.on(form.element, 'change', apply)
  form.visit.on(form.element, 'filled', apply)
  apply()
}
