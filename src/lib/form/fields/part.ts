import { html, nothing, type TemplateResult } from 'lit-html'
import '../../../assets/styles/forms/form.css'
import type { Form } from '../form.ts'
import { isLocked } from '../lock.ts'

/** Where a part of a form is drawn. */
export interface FormContext {
  /** Begins the ids of the form's fields. */
  id: string
  isNew: boolean
  /** The path of the selects' lists, unless a select names its own. */
  helper?: string
  /** The path that gives the record's files. */
  files?: string
  /** The id by which the record was requested. */
  recordId?: string | number
}

/** One piece of a form: a field, a group of fields, a line of text. */
export interface Part {
  draw: (context: FormContext) => TemplateResult
  /** Brings the drawn part to life; a promise holds once it can be filled. */
  start?: (form: Form, context: FormContext) => unknown
  /** Only in the form of a new record, or only in that of a stored one. */
  only?: 'new' | 'stored'
}

/** The same part with something more to start: a widget, or a rule of its own. */
export const withStart = (part: Part, more: NonNullable<Part['start']>): Part => ({
  ...part,
  start: (form, context) => Promise.all([part.start?.(form, context), more(form, context)]),
})

export interface Rules {
  only?: Part['only']
  /** Seen only while this holds; what isn't seen is sent all the same. */
  shown?: (form: Form) => boolean
  /** Can be changed, and is sent, only while this holds. */
  enabled?: (form: Form) => boolean
}

export interface FieldOptions extends Rules {
  /** The id of an input or a select, where it has a given one. */
  id?: string
  /** Columns out of twelve. */
  width?: number
  /** Stars the field and leaves the check to the server; with `'checked'` the form isn't sent while it is empty. */
  required?: boolean | 'checked'
  placeholder?: string
  /** A line below the field. */
  hint?: string | TemplateResult
  /** What it shows when the pointer rests on it. */
  tip?: string
  /** What a new record starts with. */
  value?: string | number | (() => string | number)
  /** The first field to be typed into. */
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
      const { id = fieldId(context, name), width, hint } = options
      const heading = html`<label class="form-label" for=${id}>${starred(label, options)}</label>`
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

/** The text of a label or legend, with the star of a required field. */
export const starred = (label: string | TemplateResult, { required }: FieldOptions) =>
  html`${label}${required ? html`<span class="required-mark" aria-hidden="true">*</span>` : nothing}`

/** Keeps a part shown and enabled as its rules say, whenever the form is filled or changed. */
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
