/*
 * Fills a new request's form from a pasted message. The button opens a question with one text
 * field, the text is normalised and sent to the server, and the ids in the reply are picked in the
 * form. Nothing is saved here; the user still has the form to finish.
 */
import { html } from 'lit-html'
import { drawIn } from '#app/desks/look.ts'
import { pickerOf } from '#app/desks/place/fields.ts'
import { askAndSend } from '#lib/form/ask.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import type { Part } from '#lib/form/fields/part.ts'
import { iconButton } from '#lib/page/panel.ts'
import { post, quietly } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import { foundPlace, normalised, type Parsed } from './rules.ts'

const placeholder = 'Вставьте здесь сообщение'

const messageField: Part = {
  draw: () => html`<div class="col-12">
    <div class="parser-tools d-flex justify-content-between mb-1"></div>
    <textarea class="form-control" id="inputMessForRobot" name="text" rows="10" placeholder=${placeholder} aria-label=${placeholder}></textarea>
  </div>`,
  start(question) {
    const put = (text: string) => {
      question.set('text', text)
      question.focus('text')
    }
    const paste = async () => {
      // Where the browser offers no clipboard, reading it throws at once; the async wrapper turns
      // that into a rejection, which `quietly` can handle. Undefined then leaves the text as it
      // was.
      const text = await quietly((async () => navigator.clipboard.readText())())
      if (text !== undefined) put(text)
    }
    drawIn(question, 'parser-tools', [
      iconButton({ hint: 'Очистить', icon: 'fas fa-strikethrough', action: () => put('') }),
      iconButton({ hint: 'Вставить из буфера обмена', icon: 'fas fa-clipboard', action: paste }),
    ])
  },
}

const parse = (message: string) =>
  post<Parsed>(
    'maintenance/requests/robot',
    { NotSendInfo: true, showMore: true, text: normalised(message), action: 'start' },
    { isChange: false },
  )

/** Asks for a message and fills the form of a new request with what the server reads in it. */
async function fillFromMessage(form: AnyDialog): Promise<void> {
  const reply = await askAndSend({
    title: 'Вставьте сообщение:',
    fields: [messageField],
    yes: html`${icon('fas fa-arrow-down')} Готово`,
    no: html`${icon('fas fa-xmark')} Отмена`,
    // An empty text sends no request.
    send: (_, question) => (question.text('text') ? parse(question.text('text')) : undefined),
  })
  // The form may have been closed while the question was open or the server was reading.
  if (!reply?.info || !reply.more || !form.visit.alive) return
  const place = foundPlace(reply)
  // Picked before the place is checked, so a recognised complaint is kept even when no address was
  // found.
  if (reply.info.problem) form.pick('complaint', reply.info.problem)
  // Empty only when the address itself is missing; an address without an entrance is still chosen.
  if (!place.length) return
  pickerOf(form).choose(place)
  form.markChanged()
}

export const parserButton = (form: AnyDialog) =>
  html`<button type="button" class="btn btn-white" title="Заполнить заявку из сообщения" @click=${() => fillFromMessage(form)}>
    ${icon('fas fa-robot')} Из сообщения
  </button>`
