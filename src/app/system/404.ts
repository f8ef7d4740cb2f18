/*
 * Builds the page for an unknown address, with the number itself drawn where an icon could stand.
 */
import { html } from 'lit-html'
import { refusedPage } from './refused.ts'

export default refusedPage(
  html`<div class="floor-display" aria-hidden="true"><i class="fas fa-caret-down"></i>404</div>`,
  'Ошибка 404',
  'Страница не найдена. Возможно она была удалена ранее.',
  'Вернитесь назад или сообщите о данной проблеме, если уверены что страница должна быть.',
)
