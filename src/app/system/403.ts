/*
 * Builds the page for a refused address from an icon, a heading, the reason and advice.
 */
import { html } from 'lit-html'
import { refusedPage } from './refused.ts'

export default refusedPage(
  html`<i class="fas fa-user-lock text-danger refused-icon" aria-hidden="true"></i>`,
  'Ошибка 403',
  'Доступ к данной странице запрещен!',
  'Вернитесь назад или попросите руководителя открыть доступ к данной странице',
)
