import { windowSecret } from '#lib/session/store.ts'
import { fromBase64 } from '#lib/text/base64.ts'

interface Organisation {
  id?: number | string
  name: string
  /** The accreditation number. */
  documentNumber: string
}

/** The user's account in the registry. */
export interface Cabinet {
  id?: number | string
  orgs?: Organisation[]
}

interface ConnectionKey {
  lk?: Cabinet
  /** The registry's bearer token. */
  key?: string
}

/** Reads the pasted text: Base64 of a JSON object in UTF-8. */
export function readKey(text: string): ConnectionKey | undefined {
  try {
    const key = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(fromBase64(text)))
    return key && typeof key === 'object' ? key : undefined
  } catch {
    return undefined
  }
}

/** Whether a text is a key that names a laboratory's account. */
export function isConnectionKey(text: string): boolean {
  const id = readKey(text)?.lk?.id
  return ['number', 'string'].includes(typeof id) && id !== '' && Number(id) > -1
}

/** The last connection key that was typed or received in this window. */
export const lastKey = windowSecret('fgisKey')
