/*
 * Turns a check into the decision whether the import may go on: with no problems it passes with a
 * toast, acceptable ones are put to the user, and critical ones block it.
 */
import { html, nothing } from 'lit-html'
import { toast } from '#lib/dialog/notice.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { type Check, verdictOf } from './rules/check.ts'

/** Tells the user what the check has found; true when the import may go on. */
export async function mayGoOn(check: Check): Promise<boolean> {
  const { title, crit = [], errors } = check
  switch (verdictOf(check)) {
    case 'passed':
      toast('success', title || 'Выполнено')
      return true
    case 'ask':
      // The user's answer is the result, so the caller waits for it here.
      return confirmed({
        title: 'Во время предварительной проверки были обнаружены следующие ошибки и проблемы: ',
        text: html`<div class="import-problems">
          ${errors?.map((text, place) => html`${place ? html`<hr />` : nothing}${text}`)}
        </div>`,
        yes: 'Продолжить с ошибками',
        no: 'Отменить и исправить',
      })
    case 'blocked':
      // Not awaited: false is returned while the message is still open. Acceptable problems are
      // added below as advice.
      tell(
        'error',
        'Обнаружены КРИТИЧЕСКИЕ ошибки: ',
        html`<div class="import-problems">
          ${crit.map((text) => html`<b class="text-danger">- ${text}</b><hr />`)}
          ${errors?.length ? advice(errors) : nothing}
        </div>`,
      )
      return false
  }
}

const advice = (errors: string[]) => html`<b>Также рекомендуем исправить замечания:</b>
  <ul>${errors.map((text) => html`<li>${text}</li>`)}</ul>`
