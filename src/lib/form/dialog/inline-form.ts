/*
 * Shows a button that gives way to the form of a new record in the same element. The button is
 * only hidden, so it can return with the focus when the form's visit ends.
 */
import { html } from 'lit-html'
import '../../../assets/styles/pages/panel.css'
import type { Embeddable } from '../../page/embed.ts'
import type { DialogForm, Opening } from './definition.ts'
import { openFor } from './dialog-form.ts'

/** A button that is replaced by the form of a new record, until that is saved or cancelled. */
export const inlineForm = (id: string, label: string, form: DialogForm, opening?: Opening): Embeddable => ({
  id,
  view: () => html`<div class="inline-form">
    <button type="button" class="btn btn-secondary" id=${id}><i class="fas fa-plus" aria-hidden="true"></i> ${label}</button>
  </div>`,
  enter(visit, place) {
    const element = place.querySelector<HTMLElement>('.inline-form')!
    const button = element.querySelector('button')!
    visit.on(button, 'click', async () => {
      // Hidden before the wait, so that a second click can't open another form meanwhile.
      button.hidden = true
      const dialog = await openFor(form, 0, { ...opening, page: { element, visit, inline: true } })
      // Saving and cancelling both end this visit.
      dialog.visit.onEnd(() => {
        button.hidden = false
        button.focus()
      })
    })
  },
})
