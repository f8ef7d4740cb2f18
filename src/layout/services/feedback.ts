/*
 * Describes the dialog in which a user writes what the product lacks, sent to `system/feedback`.
 * Once the form is ready, its textarea becomes a rich text editor and a check on submitting is
 * added.
 */
import { html } from 'lit-html'
import '../../assets/styles/frame/version.css'
import { assetAddress } from '#lib/config.ts'
import { tell } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { session } from '#lib/session/session.ts'
import { richText } from '#lib/widgets/rich-text/rich-text.ts'

/** A user's suggestion to the product's makers. */
export const feedbackForm = dialogForm({
  area: 'system',
  id: 'FormIWantInKorvim',
  title: 'Чего не хватает в Korvim?',
  add: 'system/feedback',
  submit: 'Отправить',
  view: () => html`<img class="about-logo" src=${assetAddress('images/logo.svg')} alt="Korvim" />`,
  fields: [field.text('name', 'Как к Вам обращаться'), field.area('text', 'Комментарий')],
  // A function, so the name is read from the session when it is called and not when the module
  // loads.
  initial: () => ({ name: session.user.name }),
  async ready(form) {
    const { element, visit } = form
    visit.on(element, 'submit', (event) => {
      // Text of nothing but spaces counts as empty. The event is then stopped as well as
      // cancelled, so that handlers further up don't see the submission.
      if (form.text('text').trim()) return
      event.preventDefault()
      event.stopPropagation()
      tell('warning', 'Напишите, чего не хватает')
    })
    const area = element.querySelector<HTMLTextAreaElement>('textarea')!
    await richText(area, visit, {
      buttons: ['bold', 'italic', 'underline', 'strikethrough', 'table', 'link'],
      placeholder: 'Напишите здесь Ваш комментарий...',
      focus: true,
    })
  },
})
