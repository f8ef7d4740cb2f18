/** The value that a JSON text holds; nothing for a text that is missing or broken. */
export function fromJson<T>(text: string | null | undefined): T | undefined {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return undefined
  }
}
