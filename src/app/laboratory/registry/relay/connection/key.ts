export interface Organisation {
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

export interface ConnectionKey {
  lk?: Cabinet
  /** The registry's bearer token. */
  key?: string
}

/** Reads the pasted text: Base64 of a JSON object in UTF-8. */
export function readKey(text: string): ConnectionKey | undefined {
  try {
    const bytes = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
    const key = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
    return key && typeof key === 'object' ? key : undefined
  } catch {
    return undefined
  }
}
