import { codeTable } from '#lib/data/codes.ts'

/** The statuses of a contract, an act or an invoice in the electronic document exchange. */
export const exchangeStatuses = codeTable({
  0: { label: 'Не отправляли', icon: 'fas fa-minus', color: 'text-secondary' },
  1: { label: 'Черновик', icon: 'fas fa-pen', color: 'text-secondary' },
  2: { label: 'Отправлен', icon: 'fas fa-paper-plane', color: 'text-primary' },
  5: { label: 'Подписан', icon: 'fas fa-file-signature', color: 'text-success' },
  7: { label: 'Ошибка', icon: 'fas fa-xmark', color: 'text-danger' },
  8: { label: 'Аннулирован', icon: 'fas fa-xmark', color: 'text-danger' },
  9: { label: 'Удален', icon: 'fas fa-trash', color: 'text-warning' },
})
