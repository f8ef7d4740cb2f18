/** A text as an input with one line can hold it: the input itself would join the words around a line break. */
export const oneLine = (text: unknown): string =>
  String(text ?? '')
    .replace(/^[\r\n]+|[\r\n]+$/g, '')
    .replace(/ *[\r\n]\s*/g, ' ')
