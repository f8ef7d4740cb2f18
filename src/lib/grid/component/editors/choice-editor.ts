import type { ICellEditorComp, ICellEditorParams } from 'ag-grid-community'
import { html } from 'lit-html'
import { tell } from '../../../dialog/question.ts'
import { handlerNamed } from '../../../registry.ts'
import type { Fields } from '../../../server/fields.ts'
import type { Row } from '../../../server/request.ts'
import { rand } from '../../../text/random.ts'
import { ownMarkup, plainText } from '../../../text/sanitised.ts'
import { localSelect } from '../../../widgets/select/local-select.ts'
import type { SelectBox } from '../../../widgets/select/select-box.ts'
import { serverSelect } from '../../../widgets/select/server-select.ts'
import type { FilterChoice } from '../../columns/column.ts'
import { gridOf } from '../grid-of.ts'

interface Settings {
  /** The path of the entries, and what is sent with each request. */
  helper?: string
  dsel?: Fields
  /** The choices, if there is no path; `text` is markup where a choice has an `id`. */
  list?: (FilterChoice | { id: string | number; text: string })[]
  /** A further button in the search field. */
  btn?: { btn?: string; title?: string; onclick: string | (() => void) }
  /** Set when the list depends on a value that the row doesn't have: the edit ends at once. */
  error?: boolean
  refusal?: string
}

const highestKey = 4999
/** Without this class ag-grid takes a click on the list for a click outside the editor. */
const partOfEditor = 'ag-custom-component-popup'

/** A list of choices over the cell. Choosing one ends the edit; without a choice nothing changes. */
export const setTabColSel = () =>
  class ChoiceEditor implements ICellEditorComp<Row> {
    readonly #place = document.createElement('div')
    readonly #select = document.createElement('select')
    #params!: ICellEditorParams<Row> & Settings
    #box?: SelectBox

    init(params: ICellEditorParams<Row> & Settings): void {
      const { column, error, refusal } = params
      this.#params = params
      if (refusal) tell('error', 'Ошибка!', refusal)
      if (error || refusal) return
      this.#select.id = `Sel2TabCol${rand(1, highestKey)}`
      this.#select.setAttribute('aria-label', column.getColDef().headerName ?? '')
      this.#select.append(new Option('', ''))
      this.#place.className = 'grid-choice-editor'
      this.#place.style.width = `${Math.max(column.getActualWidth(), 200)}px`
      this.#place.append(this.#select)
      gridOf(params).groupEdit.noteRange(column.getColId())
    }

    isCancelBeforeStart = () => Boolean(this.#params.error || this.#params.refusal)
    isPopup = () => true
    getPopupPosition = () => 'over' as const
    getGui = () => this.#place

    afterGuiAttached(): void {
      const box = this.#draw()
      this.#box = box
      this.#select.addEventListener('change', () => this.#params.stopEditing())
      this.#place.addEventListener(
        'keydown',
        ({ key }) => key === 'Escape' && this.#params.stopEditing(),
        true,
      )
      // An Enter before the entries have arrived must not end the edit.
      this.#place.addEventListener(
        'keydown',
        (event) => event.key === 'Enter' && event.defaultPrevented && event.stopPropagation(),
      )
      box.open()
      this.#startTyping(box.element.querySelector('input'))
    }

    #draw(): SelectBox {
      const { helper, dsel, list = [], btn, column } = this.#params
      const onclick = typeof btn?.onclick === 'string' ? handlerNamed(btn.onclick) : btn?.onclick
      const button = btn && {
        content: html`${btn.btn ? ownMarkup(btn.btn) : html`<i class="fas fa-plus" aria-hidden="true"></i>`}`,
        title: btn.title ?? '',
        act: () => {
          this.#params.stopEditing()
          onclick?.()
        },
      }
      const options = { button, listClass: partOfEditor }
      if (helper)
        return serverSelect(this.#select, helper, { d: dsel ?? { input: column.getColId() }, ...options })
      for (const choice of list)
        this.#select.append(
          'value' in choice
            ? new Option(choice.text, choice.value)
            : new Option(plainText(choice.text), String(choice.id)),
        )
      return localSelect(this.#select, options, (value) => {
        const choice = list.find((one) => ('value' in one ? one.value : String(one.id)) === value)
        if (!choice) return undefined
        const look = 'value' in choice ? (choice.look ?? choice.text) : ownMarkup(choice.text)
        return html`${look instanceof DocumentFragment ? look.cloneNode(true) : look}`
      })
    }

    /** The letter that started the edit becomes the first one of the search. */
    #startTyping(field: HTMLInputElement | null): void {
      const { eventKey } = this.#params
      if (!field || eventKey?.length !== 1) return
      field.value = eventKey
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }

    getValue = () => this.#select.value
    isCancelAfterEnd = () => this.#select.value === ''

    destroy(): void {
      this.#box?.remove()
    }
  }
