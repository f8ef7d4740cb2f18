import { format } from '#lib/text/dates.ts'

const examples: Record<string, (today: Date) => string> = {
  '{ГГГГ}': (today) => format('Y', today),
  '{ГГ}': (today) => format('y', today),
  '{ММ}': (today) => format('m', today),
  '{ИНД}': () => 'EN9922',
  '{ПП}': () => '99',
  '{КС1}': () => 'КС1',
  '{КС2}': () => 'КС2',
}

export const placeholders = Object.keys(examples)

/** What a number of this template looks like; real numbers are issued by the server. */
export const exampleNumber = (template: string, today = new Date()): string =>
  template.replace(/\{[^{}]+\}/g, (placeholder) => examples[placeholder]?.(today) ?? placeholder)
