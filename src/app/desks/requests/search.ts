/*
 * Opens a dialog that finds requests by number and lists the hits as links to their cards. The
 * desk's setting picks one of two looks, which differ in the inputs offered, the icon and the
 * details of each hit. A search reads the inputs, shows a loading line while the server answers,
 * and then either opens the only hit or draws the list. The button and the Enter key both start
 * the same search.
 */
import { html, nothing } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import { RequestType } from '../codes.ts'
import { type DeskDefinition, deskRoute, type OpenCard, requestsPath } from '../desk.ts'
import { drawIn, lines, textButton } from '../look.ts'

/** Its dates come as people read them. */
interface Hit {
  id: number
  num: number
  begindat: string
  /** Its number at the local dispatch office. */
  ids_num?: string
  address: string
  complaint: string
  typecomplaint?: number
  outtime?: string
  enddat?: string
  stopcode?: string
  answer?: string
  comments?: string
}

/**
 * The keys serve both as the names of the form fields and as the names of the values posted to the
 * server.
 */
const labels = { num: 'Номер заявки:', numIDS: 'Номер заявки ОДС:', num_id: 'ID заявки:' }

/**
 * The moment itself decides: when present it follows the green text, and when empty or absent the
 * red text stands alone.
 */
const outcome = (moment: string | undefined, done: string, notDone: string) =>
  moment ? html`<b class="text-success">${done}${moment}</b>` : html`<b class="text-danger">${notDone}</b>`

const closing = ({ enddat }: Hit) => outcome(enddat, 'Заявка закрыта ', 'Заявка не закрыта')

/**
 * Gives false for types other than stuck passengers, for whom a release time has no meaning.
 */
const passenger = ({ typecomplaint, outtime }: Hit) =>
  Number(typecomplaint) === RequestType.stuck &&
  outcome(outtime, 'Пассажир свобожден ', 'Пассажир не свобожден')

/**
 * Both looks have the same two functions, so the list item is drawn without asking which look is
 * in use. Their details also differ in order, not only in number.
 */
const looks = {
  full: {
    sign: ({ enddat }: Hit) => (enddat ? 'fas fa-check text-success' : 'fas fa-play text-danger'),
    details: (hit: Hit) => [passenger(hit), closing(hit), hit.stopcode, hit.answer, hit.comments],
  },
  short: {
    sign: () => 'fas fa-forward',
    details: (hit: Hit) => [closing(hit), hit.comments, hit.stopcode],
  },
}

const heading = ({ num, begindat, id, ids_num }: Hit) =>
  html`№<b>${num}</b> от <b>${begindat}</b> (ID: ${id}) ${ids_num ? html`(в ОДС № <u>${ids_num}</u>)` : nothing}`

/** Returns the function that opens the search for a request by one of its numbers. */
export function numberSearch(desk: DeskDefinition, openCard: OpenCard): () => unknown {
  const isFull = desk.search === 'full'
  const { sign, details } = looks[desk.search]
  // The short look leaves out the search by ID, so the inputs drawn and the numbers sent stay in
  // step: both come from this list.
  const inputs = Object.entries(labels).filter(([name]) => isFull || name !== 'num_id')

  const item = (hit: Hit) =>
    html`<li>
      ${icon(sign(hit))}
      <div>
        ${lines(
          textButton(heading(hit), () => openCard(hit.id)),
          `Адрес: ${hit.address}`,
          hit.complaint,
          ...details(hit),
        )}
      </div>
    </li>`

  async function find(form: Form): Promise<unknown> {
    const show = (content: unknown[]) => drawIn(form, 'results', content)
    const numbers = Object.fromEntries(inputs.map(([name]) => [name, form.text(name).trim()]))
    show([])
    // Spaces are trimmed first, so blank inputs count as empty. The old hits are already gone by
    // now, and no request is sent.
    if (!Object.values(numbers).some(Boolean)) return tell('error', 'Ошибка!', 'Укажите номер заявки')
    show([html`<li>${loadingState}</li>`])
    const asked = post<Hit[]>(requestsPath(desk, 'searchByNum'), numbers)
    // The loading line is removed when the wait ends, even by a failure, so it can't stay on the
    // screen for good.
    const reply = await form.visit.latest('hits', asked).finally(() => show([]))
    // Takes an array as well as an object with the hits as its values; a missing reply gives no
    // hits.
    const hits = Object.values(reply ?? {})
    // In the full look a single hit needs no choice, so its card opens at once and the list stays
    // empty.
    if (isFull && hits.length === 1) return openCard(hits[0]!.id)
    show(
      isFull && !hits.length
        ? [html`<li class="text-danger justify-content-center">Не найдено!</li>`]
        : hits.map(item),
    )
  }

  const dialog = dialogForm({
    area: deskRoute(desk.name),
    id: 'FormRequestSearch',
    title: 'Поиск заявки по номеру',
    icon: 'fas fa-search',
    fields: [
      ...inputs.map(([name, label]) => field.number(name, label, { width: 12 / inputs.length })),
      html`<ul class="results" aria-live="polite"></ul>`,
    ],
    ready: (form) =>
      form.visit.on(form.element, 'keydown', (event) => {
        // Only Enter pressed in an input starts a search. On the button it must keep its usual
        // effect, or the search would run twice.
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
        event.preventDefault()
        find(form)
      }),
    submit: false,
    buttons: (form) =>
      html`<button type="button" class="btn btn-primary order-last" @click=${() => find(form)}>Найти</button>`,
  })
  return () => dialog.open()
}
