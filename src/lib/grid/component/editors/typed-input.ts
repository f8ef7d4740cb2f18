import type { ICellEditorComp, ICellEditorParams } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import { textFor } from '../../../form/stored-text.ts'
import type { Row } from '../../../server/request.ts'
import { numberInput } from '../../../widgets/number-input.ts'
import { gridOf } from '../grid.ts'

interface Settings {
  type?: string
  /** A field of the row that an empty cell starts from. */
  ifnull?: string
  attr?: Record<string, string | number>
}

const isCharacter = (key: string | null) => key?.length === 1

/** An input inside the cell. Left empty, it changes nothing. */
export const setInpType = () =>
  class TypedInput implements ICellEditorComp<Row> {
    readonly #input = document.createElement('input')
    #isTypedOver = false
    /** A stored text that the input can't show as it is, such as one with two lines; untouched it stays so. */
    #refitted?: { stored: string; shown: string }

    init(params: ICellEditorParams<Row> & Settings): void {
      const { type = 'text', ifnull, attr = {}, value, data, column, eventKey } = params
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
      gridOf(params).edits.noteRange(column.getColId())
    }

    getGui = () => this.#input

    afterGuiAttached(): void {
      this.#input.focus()
      if (!this.#isTypedOver) this.#input.select()
    }

    getValue(): string | number {
      const { inputMode, value } = this.#input
      if (value === this.#refitted?.shown) return this.#refitted.stored
      return inputMode === 'decimal' && value !== '' ? Number(value) : value
    }

    isCancelAfterEnd(): boolean {
      const { value } = this.#input
      const isNoNumber = Number.isNaN(this.getValue())
      if (isNoNumber) toast('warning', `«${value}» — не число: в ячейке осталось прежнее значение`)
      return value === '' || isNoNumber
    }
  }
