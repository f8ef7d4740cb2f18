import { html, nothing, type TemplateResult } from 'lit-html'
import type { Choice } from '../../data/settings.ts'
import { toInput } from '../../text/dates.ts'
import { type FieldOptions, fieldId, labelled, type Part, startValue } from './part.ts'

export interface InputOptions extends FieldOptions {
  min?: number | string
  max?: number | string
  step?: number | string
  /** The most letters. */
  most?: number
  /** Stands before the field, such as the first part of a number. */
  before?: string
  after?: string
}

const input =
  (type: string) =>
  (name: string, label: string, options: InputOptions = {}): Part =>
    labelled(name, label, options, (place) => {
      const field = html`<input
        class="form-control ${options.focus ? 'focus' : ''}"
        type=${type}
        id=${fieldId(place, name)}
        name=${name}
        .value=${startValue(options, place)}
        min=${options.min ?? nothing}
        max=${options.max ?? nothing}
        step=${options.step ?? nothing}
        maxlength=${options.most ?? nothing}
        placeholder=${options.placeholder ?? nothing}
        title=${options.tip ?? nothing}
        ?readonly=${options.readonly}
        autocomplete=${type === 'password' ? 'new-password' : 'off'}
      />`
      const { before, after } = options
      if (!before && !after) return field
      return html`<div class="input-group">
        ${before ? html`<span class="input-group-text">${before}</span>` : nothing}${field}
        ${after ? html`<span class="input-group-text">${after}</span>` : nothing}
      </div>`
    })

export const text = input('text')
export const number = input('number')
export const password = input('password')
export const email = input('email')
export const phone = input('tel')
export const date = input('date')
export const dateTime = input('datetime-local')
export const time = input('time')
export const month = input('month')

/** The start value of a date field that begins with today. */
export const today = () => toInput()

export const area = (name: string, label: string, options: InputOptions & { rows?: number } = {}): Part =>
  labelled(
    name,
    label,
    options,
    (place) => html`<textarea
      class="form-control ${options.focus ? 'focus' : ''}"
      id=${fieldId(place, name)}
      name=${name}
      rows=${options.rows ?? 2}
      maxlength=${options.most ?? nothing}
      placeholder=${options.placeholder ?? nothing}
      title=${options.tip ?? nothing}
      ?readonly=${options.readonly}
      .value=${startValue(options, place)}
    ></textarea>`,
  )

export const hidden = (name: string, value: string | number = ''): Part => ({
  draw: () => html`<input type="hidden" name=${name} value=${value} />`,
})

export interface TickOptions extends FieldOptions {
  /** What a ticked box sends. */
  sends?: string | number
  ticked?: boolean
}

const checkLine = (id: string, label: string | TemplateResult, box: TemplateResult) =>
  html`<div class="form-check">${box}<label class="form-check-label" for=${id}>${label}</label></div>`

export const tick = (name: string, label: string | TemplateResult, options: TickOptions = {}): Part =>
  labelled(name, '', options, (place) => {
    const id = fieldId(place, name)
    const isTicked = place.isNew && options.ticked
    return checkLine(
      id,
      label,
      html`<input class="form-check-input" type="checkbox" id=${id} name=${name} value=${options.sends ?? 1} title=${options.tip ?? nothing} ?checked=${isTicked} />`,
    )
  })

export interface RadioOptions extends FieldOptions {
  /** The choices stand side by side, three at most. */
  inRow?: boolean
}

export const radios = (
  name: string,
  label: string,
  choices: Choice[] | (() => Choice[]),
  { inRow, ...options }: RadioOptions = {},
): Part =>
  labelled(name, '', options, (place) => {
    const start = startValue(options, place)
    const offered = typeof choices === 'function' ? choices() : choices
    if (!offered.length) return html``
    return html`<fieldset class="choices" data-in-row=${inRow ? Math.min(offered.length, 3) : nothing}>
      ${label ? html`<legend class="form-label">${label}</legend>` : nothing}
      ${offered.map((choice) => {
        const id = `${fieldId(place, name)}-${choice.value}`
        return checkLine(
          id,
          choice.label,
          html`<input class="form-check-input" type="radio" id=${id} name=${name} value=${choice.value} ?checked=${start === choice.value} />`,
        )
      })}
    </fieldset>`
  })

export interface FileOptions extends FieldOptions {
  accepted?: string
  multiple?: boolean
}

export const file = (name: string, label: string, options: FileOptions = {}): Part =>
  labelled(
    name,
    label,
    options,
    (place) =>
      html`<input class="form-control" type="file" id=${fieldId(place, name)} name=${name} accept=${options.accepted ?? nothing} ?multiple=${options.multiple} />`,
  )
