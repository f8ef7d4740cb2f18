import { html, nothing, render, type TemplateResult } from 'lit-html'
import type { Form } from '#lib/form/form.ts'
import { fromDB } from '#lib/text/dates.ts'

export const dayAndTime = (moment?: string | null) => fromDB(moment, 'd.m.Y в H:i')

/** Looks like a link and acts like a button. */
export const textButton = (content: unknown, act: () => unknown, look = '') =>
  html`<button type="button" class="desk-link ${look}" @click=${() => act()}>${content}</button>`

/** One below the other; what is empty is left out. */
export const lines = (...contents: unknown[]) =>
  contents.map((line) => (line ? html`<div>${line}</div>` : nothing))

/** Renders into the form's element with this class. */
export function drawIn(form: Form, className: string, content: TemplateResult | unknown[] | string): void {
  const element = form.element.querySelector<HTMLElement>(`.${className}`)
  if (element) render(content, element)
}

/** A count that shows from 1 on. */
export const countBadge = (className: string, count: number, look = 'desk-count') =>
  html`<span class="badge rounded-pill ${look} ${className}">${count > 0 ? count : nothing}</span>`
