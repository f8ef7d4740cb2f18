import { readDate, readMonth } from '../../text/dates.ts'
import { readNumber } from '../../text/numbers.ts'
import type { Editor } from './column.ts'

type Value = string | number

/** Types of an input that don't take every text. */
const readers: Record<string, (text: string) => Value | undefined> = {
  number: readNumber,
  date: readDate,
  month: readMonth,
}

/** What an input of a type makes of a text; undefined where it takes no such text. */
export const typedValue = (type: string, text: string): Value | undefined =>
  readers[type] ? readers[type](text) : text

/** What a column makes of a pasted text, by the same check. Only free text can be emptied. */
export function pastedValue(editor: Editor, text: string): Value | undefined {
  if ('type' in editor) return text || editor.type === 'plain' ? typedValue(editor.type, text) : undefined
  return 'choices' in editor ? editor.choices.find((choice) => choice.text === text)?.value : undefined
}
