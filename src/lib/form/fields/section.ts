/*
 * Draws a mixed list of parts and plain templates as one grid, and starts the parts once they are
 * rendered. Drawing and starting use the same `belongs` test, so a part that isn't drawn isn't
 * started either; its set-up would look for elements that aren't there. A section is itself a
 * part, so sections can be nested, and its promise waits for the parts inside.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import type { Form } from '../form.ts'
import { type FormContext, follow, type Part, type Rules } from './part.ts'

/** What a form is made of: fields, groups of fields, and templates for everything else. */
export type Parts = (Part | TemplateResult)[]

/**
 * A lit template has no `draw`, so this key alone tells the two apart.
 */
const isPart = (part: Part | TemplateResult): part is Part => 'draw' in part

const belongs = (part: Part | TemplateResult, { isNew }: FormContext) =>
  !isPart(part) || !part.only || part.only === (isNew ? 'new' : 'stored')

export const drawParts = (parts: Parts, context: FormContext): TemplateResult =>
  html`<div class="row g-3">
    ${parts
      .filter((part) => belongs(part, context))
      .map((part) => (isPart(part) ? part.draw(context) : html`<div class="col-12">${part}</div>`))}
  </div>`

export const startParts = (parts: Parts, form: Form, context: FormContext): Promise<unknown> =>
  Promise.all(parts.map((part) => isPart(part) && belongs(part, context) && part.start?.(form, context)))

export interface SectionOptions extends Rules {
  title?: string
  parts: Parts
}

/** Parts that follow the same rules. */
export const section = (id: string, { title, parts, only, ...rules }: SectionOptions): Part => ({
  only,
  draw: (context) => html`<section class="col-12" id=${id}>
    ${title ? html`<h3 class="form-section-title">${title}</h3>` : nothing}${drawParts(parts, context)}
  </section>`,
  start(form, context) {
    follow(form, `#${CSS.escape(id)}`, rules)
    return startParts(parts, form, context)
  },
})
