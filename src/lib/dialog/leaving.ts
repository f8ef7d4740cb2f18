import { editsNow, hasEdits, letGo } from '../unsaved.ts'
import type { Visit } from '../visit.ts'
import { ask } from './question.ts'

async function letsGo(text: string, label: string, visit?: Visit): Promise<boolean> {
  const answer = await ask({
    icon: 'warning',
    title: 'Есть не сохраненные изменения',
    text,
    visit,
    buttons: [
      { id: 'stay', label: 'Остаться' },
      { id: 'leave', label, look: 'secondary' },
    ],
  })
  return answer?.button === 'leave'
}

/**
 * Whether the page may be left: asks while there are unsaved edits. Edits that were made while the question was open
 * are asked about in turn.
 */
export async function mayLeave(visit?: Visit): Promise<boolean> {
  if (!hasEdits()) return true
  const edits = editsNow()
  const text = 'Если Вы покинете страницу, то изменения не запишутся'
  if (!(await letsGo(text, 'Покинуть станицу', visit))) return false
  letGo(edits)
  return mayLeave(visit)
}

/** Asks whether a dialog with unsaved edits may be closed. */
export const mayDiscard = () =>
  letsGo('Если Вы закроете окно, то изменения не запишутся', 'Закрыть без сохранения')
