import { html } from 'lit-html'

/** An icon beside a text that says the same, so a screen reader skips it. */
export const icon = (classes: string) => html`<i class=${classes} aria-hidden="true"></i>`
