/*
 * Edits the declined forms of an employee's name in a table of six cases by three name parts. The
 * stored string is split into one form value per cell, and the table draws its inputs under the
 * same names, which is how each value finds its cell.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import '../customers.css'

/**
 * The position is the case number in the input names and in the stored string, so the order must
 * not change.
 */
const cases = ['Именительный', 'Родительный', 'Дательный', 'Винительный', 'Творительный', 'Предложный']
const parts = ['Фамилия', 'Имя', 'Отчество']

/**
 * Both the reading of the string and the drawing of the table use it: `pad[1][2]` is the Отчество
 * in the Родительный.
 */
const inputName = (caseNumber: number, partNumber: number) => `pad[${caseNumber}][${partNumber}]`

/** The server joins the cases by `:!!:` and the parts of a case by `::`. */
const declensionFields = (pardon: string) =>
  Object.fromEntries(
    pardon
      .split(':!!:')
      .flatMap((name, caseNumber) =>
        name.split('::').map((part, number) => [inputName(caseNumber, number), part]),
      ),
  )

const caseRow = (name: string, caseNumber: number) =>
  html`<tr>
    <th scope="row">${name}</th>
    ${parts.map(
      (part, number) =>
        html`<td><input class="form-control" name=${inputName(caseNumber, number)} aria-label="${part}, ${name}" autocomplete="off" /></td>`,
    )}
  </tr>`

const editor = dialogForm({
  area: 'system/customers',
  id: 'EditDeclination',
  title: 'Склонение по падежам',
  container: 'MDWindow',
  size: 'lg',
  load: 'customers/users/info',
  edit: 'customers/users/declension',
  // For example "А::Б:!!:В::Г" gives `pad[0][0]` А, `pad[0][1]` Б, `pad[1][0]` В and `pad[1][1]`
  // Г. A reply without an id gives no values at all.
  reads: ({ id, pardon }) => (id ? { id, ...declensionFields(String(pardon ?? '')) } : undefined),
  view: () =>
    html`<table class="declension">
      <thead><tr><td></td>${parts.map((part) => html`<th scope="col">${part}</th>`)}</tr></thead>
      <tbody>${cases.map(caseRow)}</tbody>
    </table>`,
})

export const EditDeclination = (id: number) => editor.open(id)
