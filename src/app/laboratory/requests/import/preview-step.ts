/*
 * Builds the preview table of the import, with a header of two rows and a body of four. The
 * headings list is the source of both the header cells and the column order: flattened into keys,
 * it decides whose preview is taken from the mapping for each column, which keeps the cells under
 * their headings.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { type Check, previewOf } from './rules/check.ts'
import type { ImportKey } from './rules/fields.ts'
import type { Mapping } from './rules/mapping.ts'

type Heading = [key: ImportKey, text: string | TemplateResult, tip?: string]

interface Group {
  text: string
  tip?: string
  columns: Heading[]
}

/**
 * The order here is the order of the columns from left to right. A plain entry is one column, a
 * group is as many as it lists; the front field has no column.
 */
const headings: (Heading | Group)[] = [
  ['address', 'Адрес'],
  ['idnum', 'Зав№', 'Идентификационный (заводской или регистрационный) номер лифта'],
  {
    text: 'Готовность',
    columns: [
      ['mtn', 'Месяц', 'Месяц готовности к освидетельствованию'],
      ['plandat', 'План', 'Плановая дата освидетельствования'],
    ],
  },
  {
    text: 'Cпец.Организация',
    tip: 'Организация, привлеченная для обслуживания лифта',
    columns: [
      ['scid', 'Назв/ИНН', 'Название или ИНН организации, обслуживающей лифт'],
      ['prorab', 'Представ.', 'ФИО представителя организации, обслуживающей лифт лифта'],
    ],
  },
  {
    text: 'Характеристики лифта',
    tip: 'Технические характеристики лифта',
    columns: [
      ['factory', 'Изгот.', 'Изготовитель лифта'],
      ['ltp', 'Тип', 'Тип лифта'],
      ['gp', 'г/п', 'Грузоподъемность'],
      ['speed', 'V', 'Номинальная скорость лифта'],
      ['stops', 'Ост.', 'Количество остановок'],
      ['ystart', 'Ввод', 'Год ввода в эксплуатацию'],
    ],
  },
  {
    text: 'Владелец',
    tip: 'Владелец лифтового оборудования',
    columns: [
      ['owner', 'Назв./ИНН', 'Название или ИНН владельца лифта'],
      ['uowner', 'Представитель', 'ФИО представителя владельца лифта'],
    ],
  },
  ['sip', html`Назначенный<br />специалист`, 'Специалист, назначенный для оценки лифта'],
  ['price', 'Цена', 'Стоимость работы по оценки лифта'],
  ['comment', 'Комм.', 'Комментарий к лифту'],
  {
    text: 'Доп.поле',
    tip: 'Дополнительные информационные поля',
    columns: [
      ['dop1', '1'],
      ['dop2', '2'],
      ['dop3', '3'],
      ['dopn', '#'],
    ],
  },
]

/**
 * A group gives its columns in its own place and a plain heading gives itself, so the keys run
 * address, idnum, mtn, plandat, scid and so on.
 */
const keys = headings.flatMap((entry) => ('columns' in entry ? entry.columns : [entry])).map(([key]) => key)

const heading = ([, text, tip]: Heading, rows = 1) =>
  html`<th scope="col" rowspan=${rows} title=${tip ?? nothing}>${text}</th>`

/**
 * A group lies across its columns, whose headings fill the second row: «Готовность» spans 2, with
 * «Месяц» and «План» below it. A plain heading spans both rows, so the second row must leave it
 * out.
 */
const upperHeading = (entry: Heading | Group) =>
  'columns' in entry
    ? html`<th scope="colgroup" colspan=${entry.columns.length} title=${entry.tip ?? nothing}>${entry.text}</th>`
    : heading(entry, 2)

/** The first rows as the import will read them, by the mapping as it is now. */
export function previewTable(mapping: Mapping, { count }: Check): TemplateResult {
  // One array of four strings per field. The body turns them around: its row index picks the same
  // place from each array, and the fourth place goes with the row numbered by the count.
  const columns = keys.map((key) => previewOf(mapping, key))
  return html`<div class="force-table-responsive mb-3" tabindex="0">
    <table class="table table-bordered table-sm import-preview">
      <thead>
        <tr><th scope="col" rowspan="2">№</th>${headings.map(upperHeading)}</tr>
        <tr>${headings.flatMap((entry) => ('columns' in entry ? entry.columns.map((one) => heading(one)) : []))}</tr>
      </thead>
      <tbody>
        ${[1, 2, 3, count].map(
          (number, row) =>
            html`<tr><td>${number}.</td>${columns.map((cells) => html`<td>${cells[row]}</td>`)}</tr>`,
        )}
      </tbody>
    </table>
  </div>`
}
