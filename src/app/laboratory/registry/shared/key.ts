import { windowSecret } from '../../../../lib/session/store.ts'

/** The last connection key that was typed or received in this window. */
export const lastKey = windowSecret('fgisKey')

/** A key is Base64 of a JSON object that names a laboratory's account. */
export function isConnectionKey(text: string): boolean {
  try {
    const id = JSON.parse(atob(text)).lk.id
    return ['number', 'string'].includes(typeof id) && id !== '' && Number(id) > -1
  } catch {
    return false
  }
}
