/*
 * Draws the open and closed requests known at a place into one element. The factory returns a
 * function that takes a new set of requests, stores it in a shared variable and draws. Drawing
 * reads that variable together with the number of older requests to show, so the button for more
 * only has to raise the number and draw the same set again.
 */
import { html, nothing, render } from 'lit-html'
import { codeIcon } from '#lib/data/codes.ts'
import { isOn } from '#lib/data/settings.ts'
import { formatPhone } from '#lib/text/contacts.ts'
import { icon } from '#lib/text/icon.ts'
import { phrase } from '#lib/text/phrase.ts'
import { statedCaller, typeName } from '../codes.ts'
import { dayAndTime, textButton } from '../look.ts'
import type { Place, RequestAtPlace, RequestsAtPlace } from './place.ts'

/** How many older closed requests are shown at a time. */
const step = 2

const running = { label: 'Лифт в работе', icon: 'fas fa-cog fa-spin', color: 'text-secondary' }
const standing = { label: 'Лифт НЕ работает', icon: 'fas fa-pause', color: 'text-danger' }

function caller({ flat, rrname, rphone }: RequestAtPlace): string {
  // Empty parts drop out before joining: flat 12 without a name or phone gives "(кв.12) ", and
  // with nothing known there are no brackets at all. The trailing space parts the text from the
  // request link.
  const known = [flat && `кв.${flat}`, rrname, rphone && formatPhone(String(rphone))].filter(Boolean)
  return known.length ? `(${known.join(' ')}) ` : ''
}

function notes({ stopcode, answer, comments }: RequestAtPlace, isClosed: boolean) {
  // The stop code is told for closed requests only. Each text that is left gets its own full stop,
  // so two of them read as "A. B."
  const sentences = [isClosed && stopcode, answer, comments].filter(Boolean)
  return sentences.length ? html` <i>(${sentences.map((text) => `${text}.`).join(' ')})</i>` : nothing
}

/** Returns the function that renders the open and the closed requests of a place into the element. */
export function requestsBlock(element: HTMLElement, place: Place, openCard: (id: number) => unknown) {
  const { heading, types, shows } = place.requests
  let shown: RequestsAtPlace = {}
  let olderCount = step

  const title = (request: RequestAtPlace) =>
    html`Заявка от <b>${statedCaller(request.rtype)?.label ?? 'Не известного источника'}</b>
      ${shows === 'caller' ? caller(request) : nothing}${textButton(phrase`№${request.num} от ${dayAndTime(request.begindat)}`, () => openCard(request.id), 'text-decoration-underline')}
      <b>(${typeName(types, request.typecomplaint)})</b>`

  const openLine = (request: RequestAtPlace) =>
    html`<li>
      ${shows === 'lift state' ? codeIcon(isOn(request.work) ? running : standing) : nothing}
      ${title(request)}: ${request.complaint}${notes(request, false)}
    </li>`

  const closedLine = (request: RequestAtPlace) =>
    html`<li>
      ${icon('fas fa-check text-success')} ${title(request)}<br />
      Закрыта <b>${dayAndTime(request.enddat)}</b>: ${request.complaint}${notes(request, true)}
    </li>`

  function closedPart(closed: RequestAtPlace[]) {
    // Fresh requests are all listed, the older ones step by step. Of five older ones the list
    // shows 2, then 4, then 5: the third limit is 6, which exceeds the length, so the button goes.
    const older = closed.filter(({ fresh }) => !isOn(fresh))
    return html`<section class="bd-green">
      <h3>Закрытые заявки:</h3>
      <ol>${closed.filter(({ fresh }) => isOn(fresh)).map(closedLine)}</ol>
      <ul>${older.slice(0, olderCount).map(closedLine)}</ul>
      ${older.length > olderCount ? textButton('Показать еще', listShowMore, 'more') : nothing}
    </section>`
  }

  function listShowMore(): void {
    olderCount += step
    draw()
  }

  function draw(): void {
    const [open, closed] = [shown.list ?? [], shown.closed ?? []]
    // With both lists empty or absent the whole element is hidden, so that no blank block remains
    // on the form.
    element.hidden = !open.length && !closed.length
    render(
      html`${open.length ? html`<section class="bd-red"><h3>${heading}</h3><ul>${open.map(openLine)}</ul></section>` : nothing}
      ${closed.length ? closedPart(closed) : nothing}`,
      element,
    )
  }

  return (requests: RequestsAtPlace) => {
    // The comparison is by identity: another object, even with equal content, folds the older
    // requests back to the first step, while passing the same object again keeps what the user has
    // unfolded.
    if (requests !== shown) olderCount = step
    shown = requests
    draw()
  }
}
