import { readDate, readMonth } from '../../text/dates.ts'
import { readNumber } from '../../text/numbers.ts'
import type { Editor } from './column.ts'

type Value = string | number

/** Input types that accept only some texts. */
const readers: Record<string, (text: string) => Value | undefined> = {
  number: readNumber,
  date: readDate,
  month: readMonth,
}

/** The value of a typed text; undefined if an input of this type doesn't accept it. */
export const typedValue = (type: string, text: string): Value | undefined =>
  readers[type] ? readers[type](text) : text

/** The value of a text that is pasted into a column, by the same check. Only free text can be emptied. */
export function pastedValue(editor: Editor, text: string): Value | undefined {
  if ('type' in editor) return text || editor.type === 'plain' ? typedValue(editor.type, text) : undefined
  return 'choices' in editor ? editor.choices.find((choice) => choice.text === text)?.value : undefined
}
