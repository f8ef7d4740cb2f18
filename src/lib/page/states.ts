/*
 * Notices that take the place of content while it loads, when there is none, or when loading has
 * failed.
 */
import { html, type TemplateResult } from 'lit-html'

/** Shown instead of the content of a page or a panel. */
export const loadingState = html`<p class="content-state" role="status">
  <i class="fas fa-spinner fa-spin" aria-hidden="true"></i> Загрузка...
</p>`

export const emptyState = (text: string): TemplateResult => html`<p class="content-state">${text}</p>`

/**
 * `retry` is called without the click event, so its optional parameters keep their defaults.
 */
export const failedState = (text: string, retry: () => unknown): TemplateResult =>
  html`<p class="content-state">
    <span class="text-danger" role="alert">
      <i class="fas fa-triangle-exclamation" aria-hidden="true"></i> ${text}
    </span>
    <button type="button" class="btn btn-sm btn-secondary" @click=${() => retry()}>Повторить</button>
  </p>`
