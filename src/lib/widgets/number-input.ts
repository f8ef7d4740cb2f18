const number = /^-?(\d+\.?\d*|\.\d+)$/

const plainNumber = (text: string) => text.replaceAll(',', '.').replace(/\s/g, '')

/** A stored "12 500,5" in the format of the input. Other texts stay as they are. */
export const numberText = (text: string) => (number.test(plainNumber(text)) ? plainNumber(text) : text)

/**
 * What is wrong with a number, by the limits of its input; empty if it is valid. A step of 1 allows whole numbers
 * only.
 */
export function numberProblem({ value, min, max, step }: HTMLInputElement): string {
  if (!value) return ''
  if (!number.test(value)) return 'Введите число'
  if (step === '1' && !Number.isInteger(Number(value))) return 'Введите целое число'
  if (min && Number(value) < Number(min)) return `Не меньше ${min}`
  return max && Number(value) > Number(max) ? `Не больше ${max}` : ''
}

/**
 * An input for numbers. The browser's own one depends on the browser's language: "101,3" may become 1013, and the
 * mouse wheel changes the value. This one only replaces a comma by a point.
 */
export function numberInput(input: HTMLInputElement): void {
  input.type = 'text'
  input.inputMode = 'decimal'
  input.addEventListener('beforeinput', (event) => {
    const { data } = event
    const plain = plainNumber(data ?? '')
    if (data === null || plain === data) return
    event.preventDefault()
    // This way the change can be undone, and raises the usual events.
    document.execCommand('insertText', false, plain)
  })
}
