import { html, nothing, render, type TemplateResult } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { live } from 'lit-html/directives/live.js'
import type { Choice } from '#lib/data/settings.ts'
import { tell } from '#lib/dialog/question.ts'
import { drawnSelect, drawnTick } from '#lib/form/drawn-controls.ts'
import { pageInit } from '#lib/marked.ts'
import { boxOf } from '#lib/widgets/select/select-box.ts'
import { serverSelect } from '#lib/widgets/select/server-select.ts'
import { parentOf } from '../../lifts/fields.ts'
import { type ImportKey, importKeys, importLabels, listKeys } from './rules/fields.ts'
import { lastHeaderRow } from './rules/headers.ts'
import { type Mapping, monthEntry } from './rules/mapping.ts'
import { importPath } from './upload.ts'

const parentMissing = {
  scid: 'Сначала нужно указать специализированную организацию',
  owner: 'Сначала нужно указать владельца',
}

const noColumn = { value: '', label: '-' }
const titlesShown = 8

const months = Array.from({ length: 12 }, (_, place) => monthEntry(place + 1))

const years = () => Array.from({ length: 6 }, (_, place) => String(new Date().getFullYear() - 1 + place))

const goOn = html`<button type="submit" class="btn btn-primary">Продолжить</button>`

/** The second step: shows a mapping in its form, and changes it as the user says. */
export class ColumnsStep {
  readonly #form: HTMLFormElement
  readonly #mapping: Mapping
  readonly #onChange: () => void

  constructor(form: HTMLFormElement, mapping: Mapping, onChange: () => void) {
    this.#onChange = onChange
    this.#form = form
    this.#mapping = mapping
  }

  /** Called after every change of the mapping. */
  draw(): void {
    this.#onChange()
    render(
      html`${this.#source()}
        <div class="import-fields">${importKeys.map((key) => this.#field(key))}</div>
        <div class="text-end">${goOn}</div>`,
      this.#form,
    )
    for (const key of listKeys) this.#startList(key)
    pageInit(this.#form)
    for (const select of this.#form.querySelectorAll('select')) boxOf(select)?.show()
  }

  /** Changes the mapping, and draws it again. */
  #changes<Value>(change: (value: Value) => unknown) {
    return (value: Value) => {
      change(value)
      this.draw()
    }
  }

  #source(): TemplateResult {
    const mapping = this.#mapping
    const sheets = Object.entries(mapping.workbook?.list ?? {}).map(([value, { name }]) => ({
      value,
      label: name,
    }))
    const setHeaderRow = this.#changes(({ target }: { target: HTMLInputElement }) =>
      mapping.setHeaderRow(Number(target.value)),
    )
    const titles = mapping.columns.slice(0, titlesShown).map(({ title }) => title)
    return html`<div class="import-source">
      <div>
        <label class="form-label" for="import-elist">Лист</label>
        ${this.#select('elist', sheets, mapping.sheet, (sheet) => mapping.setSheet(sheet))}
      </div>
      <div>
        <label class="form-label" for="import-indx">Строка с заголовком</label>
        <input
          class="form-control"
          type="number"
          id="import-indx"
          name="indx"
          min="1"
          max=${lastHeaderRow}
          .value=${live(String(mapping.headerRow))}
          @change=${setHeaderRow}
        />
      </div>
      <ul class="import-titles" aria-label="Заголовки столбцов">
        ${[...titles, ...(titles.length > 6 ? ['......'] : [])].map((title) => html`<li>${title}</li>`)}
      </ul>
      ${goOn}
    </div>`
  }

  #field(key: ImportKey): TemplateResult {
    const mapping = this.#mapping
    const label = importLabels[key]
    const held = mapping.columnOf(key)
    const offered = (held ? [held] : mapping.freeColumns).map(({ id, title }) => ({
      value: String(id),
      label: title,
    }))
    const setColumn = (value: string) => mapping.setColumn(key, value === '' ? undefined : Number(value))
    return html`<div class="import-field" role="group" aria-label=${label}>
      <label for="import-${key}">${label}</label>
      <div class="import-column">
        ${this.#select(key, held ? offered : [noColumn, ...offered], String(held?.id ?? ''), setColumn, {
          isDisabled: mapping.isListed(key),
        })}
        <button
          type="button"
          class="panel-button text-danger"
          title="Убрать столбец"
          aria-label="Убрать столбец"
          ?disabled=${!held}
          @click=${() => this.#clear(key)}
        ><i class="fas fa-xmark" aria-hidden="true"></i></button>
      </div>
      <div class="import-options">${this.#options(key)}</div>
      <div class="import-hint">${mapping.isListed(key) ? this.#list(key) : samples(mapping.samples(key))}</div>
    </div>`
  }

  #clear(key: ImportKey): void {
    this.#mapping.setColumn(key, undefined)
    this.draw()
    this.#control(key)?.focus()
  }

  #options(key: ImportKey): TemplateResult | typeof nothing {
    const mapping = this.#mapping
    if (key === 'address')
      return html`${this.#box('address_city_man', 'Указать город', mapping.addsCity, (isOn) => {
        mapping.addsCity = isOn
      })}
        <input
          class="form-control"
          name="address_city"
          placeholder="Город"
          aria-label="Город"
          ?hidden=${!mapping.addsCity}
          .value=${mapping.city}
          @input=${({ target }: { target: HTMLInputElement }) => {
            mapping.city = target.value
            this.#onChange()
          }}
        />`
    if (key === 'front')
      return this.#box('front_inaddress', 'Указан в поле "Адрес"', mapping.isFrontInAddress, (isOn) => {
        mapping.isFrontInAddress = isOn
      })
    if (!listKeys.includes(key)) return nothing
    return this.#box(`${key}_set`, 'Выбрать из списка', mapping.isListed(key), (isOn) =>
      this.#switchList(key, isOn),
    )
  }

  #switchList(key: ImportKey, isOn: boolean): void {
    const parent = parentOf(key)
    if (isOn) {
      if (!this.#mapping.useList(key) && parent) tell('error', 'Так нельзя!', parentMissing[parent])
      return
    }
    this.#mapping.dropList(key)
    this.draw()
    boxOf(this.#control(key)!)?.open()
  }

  #list(key: ImportKey) {
    if (key === 'mtn') return this.#monthAndYear()
    // Another organisation gets a new, empty list of representatives.
    return keyed(
      this.#organisationOf(key),
      html`<div><select class="form-select" name="${key}_id" aria-label="${importLabels[key]} из списка"></select></div>`,
    )
  }

  #monthAndYear(): TemplateResult {
    const mapping = this.#mapping
    const setYear = (year: string) => {
      mapping.year = Number(year)
    }
    return html`<div class="import-month">
      ${this.#select(
        'mtn_id',
        months.map(({ id, title }) => ({ value: id, label: title })),
        mapping.chosen('mtn')?.id ?? '',
        (month) => mapping.choose('mtn', monthEntry(Number(month))),
        { label: 'Месяц' },
      )}
      ${this.#select(
        'mtn_y_id',
        years().map((year) => ({ value: year, label: year })),
        String(mapping.year),
        setYear,
        { label: 'Год' },
      )}
    </div>`
  }

  #startList(key: ImportKey): void {
    const select = this.#control(`${key}_id`)
    if (!select || boxOf(select) || key === 'mtn') return
    const cid = this.#organisationOf(key)
    serverSelect(select, `${importPath}/helper`, {
      d: { input: key, ...(cid && { cid }) },
      placeholder: 'Выберите из списка',
      picked: ({ id, title = '' }) => {
        this.#mapping.choose(key, { id: String(id), title })
        this.draw()
      },
    })
  }

  #organisationOf(key: ImportKey): string | undefined {
    const parent = parentOf(key)
    return parent && this.#mapping.chosen(parent)?.id
  }

  #control(name: string) {
    return this.#form.querySelector<HTMLSelectElement>(`select[name="${name}"]`)
  }

  #select(
    name: string,
    choices: Choice[],
    chosen: string,
    choose: (value: string) => void,
    options: { label?: string; isDisabled?: boolean } = {},
  ) {
    const changing = { id: `import-${name}`, choose: this.#changes(choose) }
    return html`<div>${drawnSelect({ name, choices, chosen, ...changing, ...options })}</div>`
  }

  #box(name: string, label: string, isTicked: boolean, tick: (isTicked: boolean) => void) {
    return drawnTick({ name, label, isTicked, tick: this.#changes(tick) })
  }
}

const samples = (values: string[]) => values.map((value) => html`<div class="import-sample">${value}</div>`)
