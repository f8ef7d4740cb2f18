/*
 * Builds the form section about the person who calls, and looks that person up by phone number.
 * The section's extra parts, a block button and a line for the caller's title, appear only on
 * desks that screen callers. A look-up clears the title, asks the server, then passes the answer
 * to the title line, the caller fields and the place picker in turn.
 */
import { html } from 'lit-html'
import { blackListNumber } from '#layout/services/black-list.ts'
import { type Part, withStart } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import { Caller, callerTypes, statedCaller } from '../codes.ts'
import { type DeskDefinition, requestsPath } from '../desk.ts'
import { drawIn } from '../look.ts'
import { goOnAfterReply, pickerOf } from '../place/fields.ts'
import { fillIn } from './fill-in.ts'

const blackListName = 'Добавить в черный список'

const blackListButton = html`<button
  type="button"
  class="btn btn-secondary blockPhone"
  title=${blackListName}
  aria-label=${blackListName}
>${icon('fas fa-phone-slash')}</button>`

export function callerFields(desk: DeskDefinition): Part {
  const { keepsCaller, screensCaller } = desk.intake
  const section = field.section('moreInf', {
    only: keepsCaller ? undefined : 'new',
    parts: [
      field.select('rtype', 'Заявка от:', callerTypes, { width: 3, value: Caller.unknown }),
      field.text('rrname', 'Имя', { width: 5, maxLength: 255, placeholder: 'Имя:' }),
      field.text('rphone', 'Телефон', {
        width: 4,
        maxLength: 255,
        placeholder: 'Телефон:',
        after: screensCaller ? blackListButton : undefined,
      }),
      ...(screensCaller ? [html`<div class="caller-title" data-call="title" role="status"></div>`] : []),
    ],
  })
  // The button is drawn as part of the phone field, so its handler is attached once the form has
  // started. The optional call covers desks that draw no such button. The number is read at the
  // click, not at the start.
  return withStart(section, (form) => {
    form.element
      .querySelector('.blockPhone')
      ?.addEventListener('click', () => blackListNumber(form.text('rphone')))
  })
}

/** Fills in what the server knows about a phone number, in place of what the last look-up has filled in. */
export async function lookUpCaller(
  desk: DeskDefinition,
  form: Form,
  phone = form.text('rphone'),
): Promise<void> {
  drawIn(form, 'caller-title', '')
  // An empty phone asks nothing of the server, yet its empty reply takes the same path, so the
  // title and the fields filled by the previous look-up are cleared too.
  const asked = phone ? post(requestsPath(desk, 'phone'), { phone }) : Promise.resolve<Reply>({})
  const reply = await form.visit.latest('caller', asked)
  // A reply whose caller type is 0, absent or not a number counts as "nobody known", and its other
  // values are ignored.
  const known = Number(reply?.rtype) ? reply : {}
  drawIn(form, 'caller-title', known.title ?? '')
  // A type that the table of callers doesn't have becomes the unknown one, which fillIn treats as
  // blank, so a later filling may replace it.
  const rtype = statedCaller(known.rtype) ? Number(known.rtype) : Caller.unknown
  fillIn(form, 'look-up', { rtype, rrname: String(known.rrname ?? '') })
  if (pickerOf(form).guess(desk.place.picksIn(known))) goOnAfterReply(form)
}
