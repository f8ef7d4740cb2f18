import { html } from 'lit-html'

/** An icon beside a text with the same meaning. Screen readers skip it. */
export const icon = (classes: string) => html`<i class=${classes} aria-hidden="true"></i>`
