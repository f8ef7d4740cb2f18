/*
 * Turns a record into a list of labelled values. Each fact reads its own value from the record,
 * and `facts` then decides between a line, a dash and nothing.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import '../../assets/styles/pages/facts.css'
import '../../assets/styles/pages/record.css'
import type { Code } from '../data/codes.ts'

export type FactValue = string | number | TemplateResult | false | null | undefined

export interface FactOptions<R> {
  /** Without a value the fact is left out; by default it shows a dash. */
  optional?: boolean
  shown?(record: R): boolean
}

/** A labelled value of a record; `facts.ts` has the kinds. */
export interface Fact<R> extends FactOptions<R> {
  name: string
  label: string
  value(record: R): FactValue
}

export function facts<R>(record: R, list: Fact<NoInfer<R>>[]): TemplateResult {
  const line = ({ name, label, value, optional, shown }: Fact<R>) => {
    // Asked before `value`, which is therefore not called for a hidden fact.
    if (shown && !shown(record)) return nothing
    const content = value(record)
    // Zero counts as a value and shows as 0; an empty string, null, undefined or false gives a
    // dash, or no line with `optional`.
    const isEmpty = !content && content !== 0
    if (isEmpty && optional) return nothing
    return html`<dt>${label}</dt><dd cn=${name}>${isEmpty ? '–' : content}</dd>`
  }
  return html`<div class="fact-list"><dl class="facts">${list.map(line)}</dl></div>`
}

export const statusBadge = ({ label, icon, color = '' }: Code): TemplateResult =>
  html`<span class="status-badge ${color}">
    ${icon ? html`<i class=${icon} aria-hidden="true"></i>` : nothing}${label}
  </span>`
