import type { ICellEditorComp, ICellEditorParams } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import { textFor } from '../../../form/stored-text.ts'
import type { Row } from '../../../server/request.ts'
import { numberInput } from '../../../widgets/number-input.ts'
import { typedValue } from '../../columns/typed-value.ts'
import { gridOf } from '../grid-of.ts'

interface Settings {
  type?: string
  /** The field whose value an empty cell starts with. */
  ifnull?: string
  attr?: Record<string, string | number>
}

const isCharacter = (key: string | null) => key?.length === 1

const refusals: Record<string, (typed: string) => string> = {
  number: (typed) => `«${typed}» — не число`,
  date: () => 'Такой даты нет',
  month: () => 'Такого месяца нет',
}

/** An input inside the cell. If it is left empty, the value stays. */
export const setInpType = () =>
  class TypedInput implements ICellEditorComp<Row> {
    readonly #input = document.createElement('input')
    #type = 'text'
    #isTypedOver = false
    /** A stored text that the input can't show, such as one with two lines. It is kept unless the user changes it. */
    #refitted?: { stored: string; shown: string }

    init(params: ICellEditorParams<Row> & Settings): void {
      const { type = 'text', ifnull, attr = {}, value, data, column, eventKey } = params
      this.#type = type
      this.#input.className = 'ag-input-field-input ag-text-field-input'
      if (type === 'number') numberInput(this.#input)
      else this.#input.type = type
      this.#input.setAttribute('aria-label', column.getColDef().headerName ?? '')
      for (const [name, setting] of Object.entries(attr)) this.#input.setAttribute(name, String(setting))
      this.#isTypedOver = isCharacter(eventKey) && ['text', 'number'].includes(type)
      const start = value || (ifnull ? data[ifnull] : '')
      const stored = String(start ?? '')
      const shown = textFor(this.#input, stored)
      if (shown !== stored) this.#refitted = { stored, shown }
      this.#input.value = this.#isTypedOver ? eventKey! : shown
      gridOf(params).groupEdit.noteRange(column.getColId())
    }

    getGui = () => this.#input

    afterGuiAttached(): void {
      this.#input.focus()
      if (!this.#isTypedOver) this.#input.select()
    }

    getValue = () =>
      this.#input.value === this.#refitted?.shown
        ? this.#refitted.stored
        : typedValue(this.#type, this.#input.value)

    isCancelAfterEnd(): boolean {
      const { value, validity } = this.#input
      // For a date that doesn't exist the browser returns an empty value.
      const isRefused = validity.badInput || (value !== '' && this.getValue() === undefined)
      const refusal = isRefused && refusals[this.#type]?.(value)
      if (refusal) toast('warning', `${refusal}: в ячейке осталось прежнее значение`)
      return isRefused || value === ''
    }
  }
