const number = /^-?(\d+\.?\d*|\.\d+)$/

const plainNumber = (text: string) => text.replaceAll(',', '.').replace(/\s/g, '')

/** A stored "12 500,5" as the input takes it. What is no number stays as it is. */
export const numberText = (text: string) => (number.test(plainNumber(text)) ? plainNumber(text) : text)

/** What is wrong with a number, within the bounds that its input has; empty when nothing is. A step of 1 takes whole ones. */
export function numberProblem({ value, min, max, step }: HTMLInputElement): string {
  if (!value) return ''
  if (!number.test(value)) return 'Введите число'
  if (step === '1' && !Number.isInteger(Number(value))) return 'Введите целое число'
  if (min && Number(value) < Number(min)) return `Не меньше ${min}`
  return max && Number(value) > Number(max) ? `Не больше ${max}` : ''
}

/**
 * An input for numbers. The browser's own one depends on the browser's language: there "101,3" may become 1013, and
 * the wheel changes what was typed. Here a comma counts as the point, and nothing else is changed.
 */
export function numberInput(input: HTMLInputElement): void {
  input.type = 'text'
  input.inputMode = 'decimal'
  input.addEventListener('beforeinput', (event) => {
    const { data } = event
    const plain = plainNumber(data ?? '')
    if (data === null || plain === data) return
    event.preventDefault()
    // What is put in so still counts as typed: it can be undone, and the field tells of its change.
    document.execCommand('insertText', false, plain)
  })
}
