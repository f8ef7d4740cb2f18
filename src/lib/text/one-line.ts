/** A text without line breaks, for inputs. The browser would remove the breaks and join the words. */
export const oneLine = (text: unknown): string =>
  String(text ?? '')
    .replace(/^[\r\n]+|[\r\n]+$/g, '')
    .replace(/ *[\r\n]\s*/g, ' ')
