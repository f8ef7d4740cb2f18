/** The editor of an answer and of a signature. */
export const letterEditor = {
  long: true,
  paragraphs: true,
  buttons:
    'bold italic underline | ul ol | font fontsize brush lineHeight | image table link | undo redo source'.split(
      ' ',
    ),
}
