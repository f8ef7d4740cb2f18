/*
 * Puts a text field with a list beside a native select, which stays in the form and remains the
 * only holder of the choice. Typing goes from the field to a `Search`, which reports back so that
 * the list is redrawn. Picking, clearing and taking back a tag change the select's options and
 * then dispatch `input` and `change` on it; the box hears that `change` itself and redraws from
 * the select. Code that changes the select without an event must call `show`.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../../assets/styles/forms/select-box.css'
import { type Choice, type ChoiceList, choiceList } from '../choice-list.ts'
import { type Entry, Search, type Source } from './search.ts'

export interface BoxOptions {
  placeholder?: string
  /** The choice can be cleared. */
  clearable?: boolean
  /** Without it the user can't type into the field. */
  search?: boolean
  /** The most entries that can be chosen. */
  maxChosen?: number
  /**
   * `show` rewrites the whole class of the box each time, so a lasting extra class has to come
   * from here.
   */
  boxClass?: string
  listClass?: string
  /** A further button at the end of the field while the list is open. */
  button?: { content: Choice['look']; title: string; act: () => void }
}

const boxes = new WeakMap<Element, SelectBox>()

/** The box of a select, if it has one. */
export const boxOf = (select: Element): SelectBox | undefined => boxes.get(select)

/** Shows a select as a box with a search. Called again, it replaces source and options. */
export function selectBox(select: HTMLSelectElement, source: Source, options: BoxOptions = {}): SelectBox {
  // Must come before the new box is built. `remove` restores the tab index and the label's target,
  // which the constructor then records as the original state; otherwise it would record -1 and the
  // old field's id.
  boxes.get(select)?.remove()
  const box = new SelectBox(select, source, options)
  boxes.set(select, box)
  return box
}

const texts = {
  loading: html`<span class="spinner-border spinner-border-sm" aria-hidden="true"></span> Загрузка...`,
  none: 'Ничего не найдено',
  failed: 'Не удалось загрузить список',
  tooShort: 'Введите больше букв',
  full: (count: number) => `Можно выбрать не больше ${count}`,
}

let count = 0

/** The box of a select. The choice stays in the select itself; the box changes it as a user would. */
export class SelectBox {
  readonly element = document.createElement('div')
  readonly #select: HTMLSelectElement
  readonly #options: BoxOptions
  readonly #field = document.createElement('input')
  readonly #tags = document.createElement('span')
  readonly #tools = document.createElement('span')
  readonly #list: ChoiceList
  readonly #search: Search
  /**
   * Ends the observer and the listeners on the select and its form, which outlive the box.
   * Listeners on the box's own elements need no signal.
   */
  readonly #life = new AbortController()
  readonly #before: { tabIndex: number; label?: HTMLLabelElement; labelled?: string }
  /** Enter was pressed before the entries for the typed text arrived: chooses one if only one is possible. */
  #isEnterAhead = false

  constructor(select: HTMLSelectElement, source: Source, options: BoxOptions) {
    this.#select = select
    this.#options = options
    // `#list` is assigned only below. That works because `Search` merely stores the callback until
    // something is asked.
    this.#search = new Search(source, () => this.#drawList())
    const [label] = select.labels ?? []
    // Read before `#build`, which overwrites both the tab index and the label's `htmlFor`.
    this.#before = { tabIndex: select.tabIndex, label, labelled: label?.htmlFor }
    this.#list = choiceList(this.#field, this.element, options.listClass)
    this.#build(label)
    this.#follow()
    this.show()
  }

  #build(label?: HTMLLabelElement): void {
    const field = this.#field
    field.type = 'text'
    field.id = `select-${++count}`
    field.className = 'select-field'
    field.spellcheck = false
    field.readOnly = this.#options.search === false
    if (label) label.htmlFor = field.id
    else field.setAttribute('aria-label', this.#select.getAttribute('aria-label') ?? this.#select.title)
    this.element.title = this.#select.title
    this.#tags.className = 'select-tags'
    this.#tools.className = 'select-tools'
    this.element.append(this.#tags, field, this.#tools)
    this.#select.classList.add('boxed-select')
    this.#select.tabIndex = -1
    this.#select.setAttribute('aria-hidden', 'true')
    this.#select.after(this.element)
  }

  #follow(): void {
    const { signal } = this.#life
    const [select, field, box] = [this.#select, this.#field, this.element]
    select.addEventListener('change', () => this.show(), { signal })
    select.addEventListener('focus', () => field.focus(), { signal })
    // The `reset` event fires before the controls get their initial values back, so the redraw
    // waits for a later task.
    select.form?.addEventListener('reset', () => setTimeout(() => this.show()), { signal })
    const changes = new MutationObserver(() => this.show())
    // Sees options added directly to the select and these two attributes. Setting `value` or
    // `selected` from code is no mutation and goes unnoticed here.
    changes.observe(select, { childList: true, attributeFilter: ['disabled', 'hidden'] })
    signal.addEventListener('abort', () => changes.disconnect())

    field.addEventListener('input', (event) => {
      // The field lies in the same form as the select. Its own `input` and `change` would
      // otherwise reach listeners further up as if they were changes of a form value.
      event.stopPropagation()
      this.#openWith(field.value)
    })
    field.addEventListener('change', (event) => event.stopPropagation())
    field.addEventListener('keydown', (event) => this.#onKey(event))
    field.addEventListener('blur', () => this.close())
    box.addEventListener('mousedown', (event) => this.#onPress(event))
  }

  /**
   * An option with neither value nor text counts as no choice. One with an empty value but a
   * visible text still counts.
   */
  get #chosen(): HTMLOptionElement[] {
    return [...this.#select.selectedOptions].filter((option) => option.value || option.text.trim())
  }

  /**
   * A single select is never full, and neither is a multiple one without `maxChosen`. With a limit
   * of 6, the sixth choice makes it full.
   */
  get #isFull(): boolean {
    return (
      this.#select.multiple && this.#chosen.length >= (this.#options.maxChosen ?? Number.POSITIVE_INFINITY)
    )
  }

  /** Shows the present choice, also after code has changed it. */
  show(): void {
    const [select, field, { isOpen }, chosen] = [this.#select, this.#field, this.#list, this.#chosen]
    const isDisabled = select.matches(':disabled')
    const text = select.multiple ? '' : (chosen[0]?.text.trim() ?? '')
    const hint = this.#options.placeholder ?? select.getAttribute('placeholder') ?? ''
    const states = [isDisabled && 'disabled', isOpen && 'open', select.multiple && 'multiple']
    this.element.className = ['select-box form-select', this.#options.boxClass, ...states]
      .filter(Boolean)
      .join(' ')
    this.element.hidden = select.hidden
    field.disabled = isDisabled
    // While the list is open the field holds the typed text, which a redraw must not overwrite.
    if (!isOpen) field.value = text
    // With "Berlin" chosen in a single select, opening empties the field and shows "Berlin" as its
    // placeholder. A multiple select with tags shows no hint.
    field.placeholder = (isOpen && text) || (select.multiple && chosen.length ? '' : hint)
    render(select.multiple ? chosen.map((option) => this.#tag(option)) : nothing, this.#tags)
    // An empty reference is stored as 0 and shown as an empty box.
    const hasChoice = chosen.some(({ value, text }) => value !== '0' || text.trim())
    render(this.#toolButtons(!isDisabled && hasChoice, isOpen), this.#tools)
  }

  #tag(option: HTMLOptionElement): TemplateResult {
    const takeBack = () => {
      option.selected = false
      this.#tellChange()
    }
    return html`<span class="select-tag">${option.text}<button
      type="button" tabindex="-1" class="btn-close" aria-label="Убрать ${option.text}" @click=${takeBack}
    ></button></span>`
  }

  #toolButtons(canClear: boolean, isOpen: boolean): TemplateResult {
    const { clearable, button } = this.#options
    // The button is drawn only while the list is open, so `refusal` comes from the latest request.
    // If the source refused, the list is opened again to show the reason instead of running the
    // action.
    const act = () => {
      this.close()
      if (this.#search.refusal) this.open()
      else button?.act()
    }
    const clearing = () =>
      html`<button
        type="button"
        tabindex="-1"
        class="btn-close"
        title="Очистить"
        aria-label="Очистить"
        @click=${() => this.#clear()}
      ></button>`
    const own = ({ title, content }: NonNullable<typeof button>) =>
      html`<button
        type="button"
        tabindex="-1"
        class="btn btn-success btn-sm"
        title=${title}
        aria-label=${title}
        @click=${act}
      >${content}</button>`
    return html`${clearable && canClear ? clearing() : nothing} ${button && isOpen ? own(button) : nothing}`
  }

  open(): void {
    if (this.#list.isOpen || this.#select.matches(':disabled')) return
    this.#field.focus()
    // If a question is open above the form, the list must not cover it.
    if (document.activeElement === this.#field) this.#openWith('')
  }

  #openWith(text: string): void {
    const wasOpen = this.#list.isOpen
    this.#isEnterAhead = false
    // The list has to be open before the search starts: `ask` can report at once, and `#drawList`
    // ignores reports while the list is closed.
    if (!wasOpen) this.#list.show({ choices: [] })
    this.#field.value = text
    this.show()
    // Typing waits for the source's pause, while opening asks immediately.
    if (wasOpen) this.#search.type(text.trim())
    else this.#search.ask(text.trim())
  }

  /**
   * Stopping the search makes a late answer void. `show` must follow `hide`, because only with a
   * closed list does it replace the typed text by the present choice.
   */
  close(): void {
    this.#search.stop()
    this.#list.hide()
    this.show()
    // Marks the text so that the next typed letter replaces the old choice instead of being added
    // to it.
    if (document.activeElement === this.#field) this.#field.select()
  }

  /** Removes the box and shows the plain select again. */
  remove(): void {
    this.close()
    this.#life.abort()
    this.element.remove()
    const { tabIndex, label, labelled = '' } = this.#before
    this.#select.tabIndex = tabIndex
    this.#select.removeAttribute('aria-hidden')
    this.#select.classList.remove('boxed-select')
    if (label) label.htmlFor = labelled
    boxes.delete(this.#select)
  }

  #drawList(): void {
    if (!this.#list.isOpen) return
    // When a request starts the entries are empty, so nothing matches until the answer is there.
    // For "anna", with "Anna" and "Annabel" found, the exact title decides and "Anna" is picked.
    const meant = this.#isEnterAhead && this.#search.onlyMatch
    if (meant && !meant.disabled && !this.#isFull) return void this.#pick(meant)
    const values = this.#chosen.map(({ value }) => value)
    // In a full box the chosen entries stay enabled, so that they can be taken back; the others
    // are disabled.
    const choices = this.#search.entries.map((entry) => {
      const chosen = values.includes(entry.value)
      const pick = () => this.#pick(entry)
      return {
        ...entry,
        look: entry.look ?? entry.title,
        chosen,
        pick,
        disabled: entry.disabled || (this.#isFull && !chosen),
      }
    })
    const place = choices.findIndex((choice) => choice.chosen)
    this.#list.show({
      choices,
      note: this.#note(),
      active: place < 0 ? undefined : place,
      isLonger: this.#search.page > 1,
      onEnd: () => this.#search.askMore(),
    })
  }

  #note() {
    const { state, entries, refusal } = this.#search
    if (state === 'refused') return refusal
    if (state === 'asking') return texts.loading
    if (state === 'failed') return texts.failed
    if (state === 'too short') return texts.tooShort
    // `maxChosen` is certainly set here, since without it the limit is infinite and `#isFull`
    // stays false.
    if (this.#isFull) return texts.full(this.#options.maxChosen!)
    return entries.length ? undefined : texts.none
  }

  #pick(entry: Entry): void {
    const select = this.#select
    // The source may offer entries for which the select has no option yet. Such an option is
    // appended, so that the select can hold and send its value.
    const known = [...select.options].find(({ value }) => value === entry.value)
    const wasChosen = known?.selected ?? false
    const option = known ?? new Option(entry.title, entry.value)
    if (!known) select.append(option)
    // In a multiple select, picking a chosen entry takes it back; in a single one it stays chosen.
    option.selected = !select.multiple || !wasChosen
    // Comes after the option is set, because closing redraws the field from the select.
    this.close()
    // Choosing the same entry again repeats a failed save.
    if (wasChosen && !select.multiple && !select.ariaInvalid) return
    this.#tellChange()
    entry.picked?.()
  }

  #clear(): void {
    const select = this.#select
    if (select.multiple) for (const option of this.#chosen) option.selected = false
    else chooseNothing(select)
    this.close()
    this.#tellChange()
  }

  /**
   * Changing options from code fires no events, so both are dispatched here. They bubble, so
   * listeners on the form or the document hear them too.
   */
  #tellChange(): void {
    this.#select.dispatchEvent(new Event('input', { bubbles: true }))
    this.#select.dispatchEvent(new Event('change', { bubbles: true }))
  }

  #onKey(event: KeyboardEvent): void {
    const isEnter = event.key === 'Enter' && this.#list.isOpen
    // Enter in an open list never sends the form.
    if (isEnter) event.preventDefault()
    // The entries shown are out of date, so Enter is only remembered; `#drawList` acts on it when
    // the answer arrives, and further typing cancels it.
    if (isEnter && this.#search.isBehind) this.#isEnterAhead = true
    else if (this.#list.take(event)) {
      if (!this.#list.isOpen) this.close()
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      this.open()
    } else if (event.key === 'Backspace' && this.#select.multiple && !this.#field.value) {
      // Last in the order of the options, which need not be the order of picking.
      const last = this.#chosen.at(-1)
      if (!last) return
      last.selected = false
      this.#tellChange()
    }
  }

  #onPress(event: MouseEvent): void {
    const isButton = event.target instanceof Element && event.target.closest('button')
    const isTyping = this.#list.isOpen && event.target === this.#field && this.#field.value
    // With text in the open field, a press keeps its usual effect of placing the caret or marking
    // text.
    if (isTyping) return
    // Keeps the focus in the field. A blur would close the list and remove the further button
    // before its click arrives.
    event.preventDefault()
    if (isButton) return
    if (this.#list.isOpen) this.close()
    else this.open()
  }
}

/** A single select always has a chosen option. An empty one stands for "nothing". */
export function chooseNothing(select: HTMLSelectElement, label = ''): void {
  // Without an option of this value, the assignment below would leave the select with no chosen
  // option. Neither step fires an event; the caller has to announce the change, as `#clear` does.
  if (![...select.options].some(({ value }) => !value)) select.prepend(new Option(label, ''))
  select.value = ''
}
