import { html } from 'lit-html'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import { boxOf } from '#lib/widgets/select/select-box.ts'
import { drawIn, lines } from '../look.ts'
import { PlacePicker } from './picker.ts'
import type { Level, Place, Verdict } from './place.ts'
import { requestsBlock } from './requests-block.ts'

const places = new WeakMap<Form, { picker: PlacePicker; after: string }>()

/** The picker of a form that has `placeFields`. */
export const pickerOf = (form: Form) => places.get(form)!.picker

interface PlaceOptions {
  /** Opens one of the requests that the place already has. */
  openCard(id: number): unknown
  /** The field with the caller's number, by which the server may order the addresses. */
  phone?: string
  /** The field that gets the focus once the place is complete. */
  after: string
  /** Further fields of a level's check. */
  checkFields?(onAgree: string, form: Form): Fields
}

/** The selects of a place, the lines that say why it is not served, and the requests that it already has. */
export function placeFields(place: Place, options: PlaceOptions): { selects: field.Parts; requests: Part } {
  const { helper: path, levels } = place
  const { phone } = options
  const select = ({ name, label, check: _check, ...lookup }: Level, level: number) =>
    field.lookup(name, label, { path, ...(level === 0 && phone && { by: { phone } }), ...lookup })
  const statusLines: Part = {
    draw: () =>
      html`${linesOf(place).map((line) => html`<div class="col-12 place-status ${line}" id=${line} role="status" hidden></div>`)}`,
  }
  return {
    selects: [...levels.map(select), statusLines],
    requests: {
      draw: () => html`<div class="col-12 activeRequests" id="activeRequests" hidden></div>`,
      start: (form) => connect(form, place, options),
    },
  }
}

const linesOf = ({ levels }: Place) => [...new Set(levels.flatMap(({ check }) => check?.line ?? []))]

function connect(form: Form, place: Place, { openCard, after, checkFields }: PlaceOptions): void {
  const { visit } = form
  const drawRequests = requestsBlock(form.element.querySelector('.activeRequests')!, place, openCard)
  const picker = new PlacePicker(place.levels, {
    check: (onAgree, id) =>
      post<Verdict>(place.helper, { onAgree, id, ...checkFields?.(onAgree, form) }, { visit, readsOk: true }),
    requestsAt: (id) => post(place.helper, { type: place.requests.type, id }, { visit }),
    changed() {
      drawLevels(form, place, picker)
      drawRequests(picker.requests)
      // They may push the field that is being typed into out of sight.
      form.element.querySelector(':focus')?.scrollIntoView({ block: 'nearest' })
    },
    isSearching: () => Boolean(form.element.querySelector<HTMLInputElement>('[aria-expanded=true]')?.value),
  })
  places.set(form, { picker, after })

  for (const [level, { name }] of place.levels.entries())
    form.on(name, () => {
      // An entrance may have the number 0.
      const value = form.text(name)
      picker.choose([value ? { value, label: chosenLabel(form, name) } : undefined], { from: level })
      goOn(form)
    })
}

export const chosenLabel = (form: Form, name: string) =>
  form.text(name) ? (form.field<HTMLSelectElement>(name)?.selectedOptions[0]?.text.trim() ?? '') : ''

function drawLevels(form: Form, place: Place, picker: PlacePicker): void {
  let isElsewhere = false
  for (const [level, { name }] of place.levels.entries()) {
    const { value = '', label, verdict } = picker.at(level) ?? {}
    const isOther = form.text(name) !== value
    // A list that is open further down still offers the entries of the earlier place.
    isElsewhere ||= isOther
    if (isElsewhere) boxOf(form.field(name)!)?.close()
    if (isOther) form.set(name, value, label)
    mark(form, name, verdict)
  }
  for (const line of linesOf(place)) {
    const texts = picker.status(line)
    form.element.querySelector(`.${line}`)!.toggleAttribute('hidden', !texts.length)
    drawIn(form, line, lines(...texts))
  }
}

function mark(form: Form, name: string, verdict?: Verdict): void {
  const part = form.element.querySelector(`[data-part="${name}"]`)!
  part.classList.toggle('is-served', Boolean(verdict?.ok))
  part.classList.toggle('is-unserved', Boolean(verdict && !verdict.ok))
  if (!verdict) form.sign(name)
  else if (verdict.ok) form.sign(name, 'good', 'Обслуживается')
  else form.sign(name, 'bad', 'Не обслуживается')
}

/** Opens the list of the next level, or goes to the field after a complete place. */
function goOn(form: Form, name = pickerOf(form).next?.name): void {
  if (name) form.open(name)
  else form.focus(places.get(form)!.after)
}

/**
 * The same after a reply of the server, unless the form is no longer shown or the dispatcher is typing into another
 * field. `name` opens another level.
 */
export function goOnAfterReply(form: Form, name?: string): void {
  const focused = document.activeElement
  const isInText = focused?.matches('input, textarea') && focused.role !== 'combobox'
  if (form.element.isConnected && !isInText) goOn(form, name)
}
