/*
 * Shows how far the saving of an open protocol has got: a button for the current state, and an
 * alert with the reason after a failed save. Both templates read `protocol.saving` anew at each
 * drawing and keep nothing, so a change shows only once the page is redrawn.
 */
import { html, nothing } from 'lit-html'
import { failureText } from '#lib/server/failure.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { autoSaveTimeOut, type SaveState } from '../saving.ts'

const idle = { label: 'Сохранить', icon: 'fa-floppy-disk', look: 'btn-warning' }

const looks: Record<SaveState, typeof idle> = {
  saved: idle,
  unsaved: idle,
  counting: { ...idle, label: `АвтоЗапись (${autoSaveTimeOut}с)` },
  failed: idle,
  busy: { label: 'Запись...', icon: 'fa-spinner fa-spin', look: 'btn-outline-danger' },
  done: { label: 'Готово', icon: 'fa-check', look: 'btn-outline-success' },
}

export function saveButton(protocol: OpenProtocol) {
  const { state } = protocol.saving
  const { label, icon, look } = looks[state]
  // During a save and just after it the click handler does nothing. The button is marked with
  // `aria-disabled` and not `disabled`, so it can keep the focus meanwhile.
  const takesClick = state !== 'busy' && state !== 'done'
  return html`<button type="button" id="savePData" class="btn ${look}" ?hidden=${state === 'saved'}
    aria-label=${label} aria-disabled=${!takesClick} @click=${() => takesClick && protocol.saving.savedata()}>
    <i class="fas fa-fw ${icon}" aria-hidden="true"></i> <span class="save-label">${label}</span>
  </button>`
}

/** Shown until a save succeeds. */
export const saveFailure = ({ saving: { failure } }: OpenProtocol) =>
  failure === undefined
    ? nothing
    : html`<p class="save-failure" role="alert">
        <i class="fas fa-triangle-exclamation" aria-hidden="true"></i>
        <b>Изменения не записаны.</b> ${failureText(failure, '')}
      </p>`
