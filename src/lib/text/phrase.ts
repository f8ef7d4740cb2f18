/**
 * A text about a record, such as "Договор № 7 от 05.03.2024". If a value is missing, the word before it is left out
 * too.
 */
export function phrase([first = '', ...rest]: TemplateStringsArray, ...values: unknown[]): string {
  const text = values.reduce<string>((text, value, place) => {
    const isMissing = value === undefined || value === null || value === ''
    return (isMissing ? text.replace(/\s*(№|от)?\s*$/, '') : text + String(value)) + rest[place]
  }, first)
  return text.trim()
}
