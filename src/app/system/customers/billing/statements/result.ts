/*
 * Shows what became of the payments in an imported statement, in one tab for each outcome that has
 * any. Payments without an invoice also get a lookup in their row, and submitting the dialog sends
 * the choices back to the path of the import. `showResult` opens the dialog, `paymentTabs` lays
 * out the tabs and gets its lookups from `manualMatch`.
 */
import { html, nothing } from 'lit-html'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import type { FormContext, Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import { emptyState } from '#lib/page/states.ts'
import { showTab } from '#lib/page/tabs.ts'
import { grouped } from '../../contracts/card/wording.ts'
import '../billing.css'

export const importPath = 'customers/invoice/importBank'

interface Payment {
  /** `num` is the number of the payment order; `cname` and `inn` are the payer's. */
  info: { date: string; sum: number | string; cname: string; inn: string; purpose: string; num: string }
}

/**
 * The keys are also those of the server's reply and part of the tabs' ids, so they can't be
 * renamed here alone.
 */
const titles = { new: 'Новые оплаты', old: 'Учтены ранее', error: 'Не сопоставлены' }

type Outcome = keyof typeof titles

/**
 * An outcome may be missing from the reply; it is then read as an empty list.
 */
export type ImportResult = Partial<Record<Outcome, Payment[]>>

/**
 * The order of the tabs. Since the last one shown is opened first, `error` has to stay at the end
 * for unmatched payments to come up at once.
 */
const outcomes: Outcome[] = ['new', 'old', 'error']

/** The choice of the invoice for the payment in row `n`. */
function manualMatch({ info: { inn, date, num } }: Payment, n: number): Part {
  // Offers invoices by the payer's INN and the payment's date.
  const select = field.lookup(`invoice[${n}]`, `Счет для платежа ${n}`, {
    path: 'customers/helper',
    input: 'clientInvoices',
    d: { inn, date },
    clearable: true,
    placeholder: 'Выберите счет',
  })
  // The hidden fields carry the same index as the select, so for row 2 `invoice[2]`, `num[2]` and
  // `date[2]` together say which payment was given which invoice.
  const parts = [select, field.hidden(`num[${n}]`, num), field.hidden(`date[${n}]`, date)]
  // Keeps everything else of the select, such as its `start`, and replaces just the drawing, so
  // that the hidden fields come along with it.
  return { ...select, draw: (place) => html`${parts.map((part) => part.draw(place))}` }
}

/**
 * `matches` goes by the index of `payments`; an empty list leaves out the whole column, heading
 * included.
 */
const table = (payments: Payment[], matches: Part[], place: FormContext) =>
  html`<table class="table payments">
    <thead>
      <tr><th>№</th><th>Платеж</th><th>Плательщик</th><th>Назначение</th>${matches.length ? html`<th>Счет</th>` : nothing}</tr>
    </thead>
    <tbody>
      ${payments.map(
        ({ info }, index) => html`<tr>
          <td>${index + 1}</td>
          <td>${info.date}<br /><b>${grouped(info.sum)} руб.</b></td>
          <td>${info.cname}<br /><span class="text-secondary">ИНН: ${info.inn}</span></td>
          <td>${info.purpose}</td>
          ${matches[index] ? html`<td>${matches[index].draw(place)}</td>` : nothing}
        </tr>`,
      )}
    </tbody>
  </table>`

function paymentTabs(result: ImportResult): Part {
  const paymentsOf = (outcome: Outcome) => result[outcome] || []
  const shown = outcomes.filter((outcome) => paymentsOf(outcome).length)
  // Made once, before drawing, so that `draw` and `start` work with the same parts. Counting from
  // 1 makes the index agree with the number shown in the row.
  const matches = paymentsOf('error').map((payment, index) => manualMatch(payment, index + 1))
  // Has no `start`, because there is no tab to open.
  if (!shown.length) return { draw: () => emptyState('В выписке нет поступлений') }
  return {
    // `ns rmr`: these tabs must not replace the tab that is remembered for the page.
    draw: (place) => html`<div class="col-12">
      <ul class="nav nav-tabs" role="tablist">
        ${shown.map(
          (outcome) => html`<li role="presentation">
            <a href="#" role="tab" class="ns rmr" data-id="invoice-${outcome}">
              ${titles[outcome]} <span class="badge text-bg-${outcome === 'error' ? 'danger' : 'secondary'}">${paymentsOf(outcome).length}</span>
            </a>
          </li>`,
        )}
      </ul>
      <div class="tab-content">
        ${shown.map(
          (outcome) => html`<div class="tab-pane" role="tabpanel" id="invoice-${outcome}">
            ${table(paymentsOf(outcome), outcome === 'error' ? matches : [], place)}
          </div>`,
        )}
      </div>
    </div>`,
    start(form, place) {
      // With new and unmatched payments the unmatched ones are opened; with new and old ones, the
      // old. `shown` can't be empty here, as that case has returned above.
      showTab(form.element.querySelector<HTMLElement>(`[data-id="invoice-${shown.at(-1)}"]`)!)
      // The lookups sit inside this part and not in the form's own list of fields, so their start
      // is passed on from here.
      return Promise.all(matches.map((match) => match.start?.(form, place)))
    },
  }
}

/** What an import has made of a statement's payments; those without an invoice can be given one here. */
export const showResult = (id: number, result: ImportResult, onSaved: () => unknown) =>
  openFor(
    {
      area: 'system/customers',
      id: 'FormImportBank1C',
      title: 'Импорт выписки банка',
      icon: 'fas fa-file-import',
      size: 'xl',
      add: importPath,
      isLongWork: true,
      submit: result.error?.length ? 'Отметить оплаченными' : false,
      cancel: 'Закрыть',
      cancelAsks: true,
      fields: [field.hidden('action', 'match'), field.hidden('id', id), paymentTabs(result)],
    },
    0,
    { onSaved },
  )
