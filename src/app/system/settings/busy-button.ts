/*
 * Shows running work on a button in two ways: actionButton is drawn anew by its owner with isBusy,
 * while whileBusy changes a button already in the page and puts it back.
 */
import { html } from 'lit-html'

interface ButtonOptions {
  id: string
  label: string
  icon: string
  isBusy?: boolean
  action(): unknown
}

export const actionButton = ({ id, label, icon, isBusy, action }: ButtonOptions) =>
  html`<button type="button" class="btn btn-secondary" id=${id} ?disabled=${isBusy} @click=${() => action()}>
    <i class=${isBusy ? 'fas fa-spinner fa-spin' : icon} aria-hidden="true"></i> ${label}
  </button>`

/** The button that holds this icon is disabled, and the icon spins, until the work has ended. */
export async function whileBusy<T>(iconId: string, work: Promise<T>): Promise<T> {
  const icon = document.getElementById(iconId)
  const button = icon?.closest('button')
  // With no such icon, or an icon outside a button, the work still runs and its result is
  // returned; there is just nothing to mark.
  if (!icon || !button) return work
  const look = icon.className
  icon.className = 'fas fa-spinner fa-spin'
  button.disabled = true
  try {
    return await work
  } finally {
    icon.className = look
    button.disabled = false
  }
}
