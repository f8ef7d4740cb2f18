/*
 * Shows a list of choices for a text field and lets the keyboard or the pointer pick one, while
 * the focus stays in the field. The owner passes content to `show` and forwards key events to
 * `take`; the list keeps the content, the marked place and the open state in a closure and draws
 * itself anew after each change. While open it is repositioned on every frame. When its end comes
 * near it calls `onEnd`, and the owner can answer with a longer content.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/forms/choice-list.css'

export interface Choice {
  /** How it is drawn. */
  look: string | TemplateResult
  /** A heading above the choices of one group. */
  group?: string
  /**
   * The arrow keys skip it, and neither click nor Enter picks it.
   */
  disabled?: boolean
  /**
   * The field's present value, as opposed to the marked choice that Enter would pick.
   */
  chosen?: boolean
  /**
   * Has to close the list itself if it should close, since picking alone leaves it open.
   */
  pick: () => void
}

export interface ListContent {
  choices: Choice[]
  /** A line below the choices, such as "Загрузка" or "Ничего не найдено". */
  note?: string | TemplateResult
  /** Runs when the end of the list is in sight. */
  onEnd?: () => void
  /** The choice that is marked at first; by default the first one. */
  active?: number
  /** The list has only grown: the marked choice stays. */
  isLonger?: boolean
}

export interface ChoiceList {
  readonly isOpen: boolean
  show: (content: ListContent) => void
  hide: () => void
  /** Handles arrows, Enter and Escape; true if the list has used the key. */
  take: (event: KeyboardEvent) => boolean
}

const gap = 2
const tallest = 320
const narrowest = 220
const nearEnd = 80
/**
 * Numbers the lists so that their element ids, which the ARIA attributes refer to, stay distinct.
 */
let count = 0

/**
 * A list of choices below a field, which keeps the focus. The list moves with the field, and closes when that is
 * removed.
 */
export function choiceList(field: HTMLInputElement, anchor: HTMLElement, className = ''): ChoiceList {
  const id = `choices-${++count}`
  const element = document.createElement('div')
  element.id = id
  element.className = `choice-list ${className}`
  element.setAttribute('role', 'listbox')
  // Without this a press on the list would take the focus from the field.
  element.addEventListener('mousedown', (event) => event.preventDefault())
  element.addEventListener('scroll', askForMore)

  let content: ListContent = { choices: [] }
  // The index of the marked choice, or -1 if none is marked.
  let active = -1
  let isOpen = false

  field.setAttribute('role', 'combobox')
  field.setAttribute('aria-controls', id)
  field.setAttribute('aria-autocomplete', 'list')
  field.setAttribute('aria-expanded', 'false')
  field.autocomplete = 'off'

  // Puts the list below the anchor, or above it if the space below is too small and there is more
  // above. In a window 800 high, with an anchor from 700 to 730 and a content height of 400, 70 is
  // less than 320, so the list goes above with `bottom` at 102px and a height of up to 320px.
  function place() {
    const { left, top, bottom, width } = anchor.getBoundingClientRect()
    const below = window.innerHeight - bottom
    const isAbove = below < Math.min(element.scrollHeight, tallest) && top > below
    // At least 220 wide even for a narrow field, but never wider than the window less its gaps.
    const wide = Math.min(Math.max(width, narrowest), window.innerWidth - 2 * gap)
    Object.assign(element.style, {
      width: `${wide}px`,
      left: `${Math.max(gap, Math.min(left, window.innerWidth - wide - gap))}px`,
      top: isAbove ? '' : `${bottom + gap}px`,
      bottom: isAbove ? `${window.innerHeight - top + gap}px` : '',
      maxHeight: `${Math.min(tallest, (isAbove ? top : below) - 2 * gap)}px`,
    })
  }

  // Runs once per frame, as scrolling or layout changes anywhere may move the anchor. It stops by
  // itself once the list is closed.
  function follow() {
    if (!isOpen) return
    if (!anchor.isConnected) return hide()
    place()
    requestAnimationFrame(follow)
  }

  // Can call `onEnd` repeatedly for the same content: on scrolling, and after each `show` whose
  // list ends within 80 pixels of the visible part.
  function askForMore() {
    if (element.scrollHeight - element.scrollTop - element.clientHeight < nearEnd) content.onEnd?.()
  }

  const optionId = (place: number) => `${id}-${place}`

  function draw() {
    const { choices, note } = content
    render(
      html`${choices.map(
        (choice, place) => html`${
          choice.group && choice.group !== choices[place - 1]?.group
            ? html`<div class="choice-group" role="presentation">${choice.group}</div>`
            : nothing
        }<div
          id=${optionId(place)}
          class="choice ${place === active ? 'active' : ''} ${choice.chosen ? 'chosen' : ''}"
          role="option"
          aria-selected=${choice.chosen ? 'true' : 'false'}
          aria-disabled=${choice.disabled ? 'true' : nothing}
          @click=${() => pick(choice)}
          @pointermove=${() => place !== active && activate(place)}
        >${choice.look}</div>`,
      )}
      ${note ? html`<div class="choice-note" role="status">${note}</div>` : nothing}`,
      element,
    )
    // The focus never enters the list, so this attribute tells screen readers which choice is
    // marked.
    if (active >= 0) field.setAttribute('aria-activedescendant', optionId(active))
    else field.removeAttribute('aria-activedescendant')
  }

  function activate(place: number) {
    active = place
    draw()
  }

  function pick(choice: Choice | undefined) {
    if (choice && !choice.disabled) choice.pick()
  }

  // Marks the next enabled choice in a direction, without wrapping round. With the second of three
  // choices disabled, a step down from 0 lands on 2; a further step finds nothing and the mark
  // stays.
  function move(step: 1 | -1) {
    const { choices } = content
    let place = active
    do place += step
    while (choices[place]?.disabled)
    if (!choices[place]) return
    activate(place)
    element.querySelector('.active')?.scrollIntoView({ block: 'nearest' })
    // The last choice can be reached without any scrolling, so more is asked for here too.
    if (place === choices.length - 1) content.onEnd?.()
  }

  function show(next: ListContent) {
    content = next
    // The mark is an index, so a longer list must keep its earlier choices in place. If all
    // choices are disabled, findIndex gives -1 and nothing is marked.
    if (!next.isLonger) active = next.active ?? next.choices.findIndex((choice) => !choice.disabled)
    if (!isOpen) {
      isOpen = true
      document.body.append(element)
      field.setAttribute('aria-expanded', 'true')
      requestAnimationFrame(follow)
    }
    draw()
    // Follows the drawing, because the side is chosen by the height of the new content.
    place()
    if (!next.isLonger) element.querySelector('.active')?.scrollIntoView({ block: 'nearest' })
    askForMore()
  }

  function hide() {
    if (!isOpen) return
    isOpen = false
    active = -1
    // Drops the old callbacks along with the choices.
    content = { choices: [] }
    element.remove()
    field.setAttribute('aria-expanded', 'false')
    field.removeAttribute('aria-activedescendant')
  }

  function take(event: KeyboardEvent): boolean {
    // While an input method is composing, Enter and the arrows belong to it.
    if (!isOpen || event.isComposing) return false
    if (event.key === 'ArrowDown') move(1)
    else if (event.key === 'ArrowUp') move(-1)
    else if (event.key === 'Enter' && active >= 0) pick(content.choices[active])
    else if (event.key === 'Escape') hide()
    else return false
    // Keeps the arrows from moving the caret and Enter from submitting a form. Stopping the event
    // also keeps an Escape for the list from reaching handlers further out, such as a dialog's.
    event.preventDefault()
    event.stopPropagation()
    return true
  }

  return {
    // A getter, since a plain property would keep the value from the time of creation.
    get isOpen() {
      return isOpen
    },
    show,
    hide,
    take,
  }
}
