import { GConf } from '../config.ts'
import { ask } from './question.ts'

/** Whether the page may be left: unsaved edits hold it until the user lets them go. */
export async function mayLeave(): Promise<boolean> {
  if (!GConf.ConfBack) return true
  const answer = await ask({
    icon: 'warning',
    title: 'Есть не сохраненные изменения',
    text: 'Если Вы покинете страницу, то изменения не запишутся',
    buttons: [
      { id: 'stay', label: 'Остаться' },
      { id: 'leave', label: 'Покинуть станицу', look: 'secondary' },
    ],
  })
  const isLeaving = answer?.button === 'leave'
  if (isLeaving) GConf.ConfBack = false
  return isLeaving
}
