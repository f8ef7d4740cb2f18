/** The value of a JSON text; undefined if it is missing or broken. */
export function fromJson<T>(text: string | null | undefined): T | undefined {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return undefined
  }
}
