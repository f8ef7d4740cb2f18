import { refusedPage } from './refused.ts'

export default refusedPage(
  'Ошибка 403',
  'Доступ к данной странице запрещен!',
  'Вернитесь назад или попросите руководителя открыть доступ к данной странице',
  'fas fa-user-lock text-danger',
)
