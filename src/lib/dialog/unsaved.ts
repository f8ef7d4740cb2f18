import { GConf } from '../config.ts'
import type { Visit } from '../visit.ts'
import { closerOfChanged, hasChangedDialog } from './container.ts'
import { ask } from './question.ts'

/** Fields that save themselves and hold a value that could not be saved. */
export const failedFields = new Set<Element>()

/** Such fields, or pages of them, with a value that waits until the answer to an earlier one has come. */
export const waitingFields = new Set<Element>()

export const hasUnsentField = (within: Node = document) =>
  [...failedFields, ...waitingFields].some((field) => within.contains(field))

/** Whether the page, or a dialog over it, holds edits that are not saved. */
export const hasUnsaved = () => Boolean(GConf.ConfBack) || hasUnsentField() || hasChangedDialog()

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

/** Whether the page may be left: unsaved edits hold it until the user lets them go. */
export async function mayLeave(visit?: Visit): Promise<boolean> {
  if (!hasUnsaved()) return true
  const letGo = unsavedNow()
  if (!(await letsGo('Если Вы покинете страницу, то изменения не запишутся', 'Покинуть станицу', visit)))
    return false
  letGo()
  return mayLeave(visit)
}

/** Gives the function that drops it. A call that was taken during the question stays, and is asked about in its turn. */
function unsavedNow(): () => void {
  const closeChanged = closerOfChanged()
  return () => {
    GConf.ConfBack = false
    failedFields.clear()
    waitingFields.clear()
    closeChanged()
  }
}

/** Running work, a call and texts that aren't sent yet don't hold the page, but the window. */
export const isWindowHeld = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

/** Asks whether a dialog with unsaved edits may be closed. */
export const mayDiscard = () =>
  letsGo('Если Вы закроете окно, то изменения не запишутся', 'Закрыть без сохранения')
