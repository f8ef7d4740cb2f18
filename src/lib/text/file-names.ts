/** With its dot, in small letters; empty for a name without one. */
export const extensionOf = (name: string) => /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? ''

/** The name a file is saved under: the wanted one with the extension that the server's file has. */
export function savedName(wanted: string, fromServer: string): string {
  if (!wanted) return fromServer
  const extension = extensionOf(fromServer)
  return extension && extension !== extensionOf(wanted) ? wanted + extension : wanted
}

/** A name without path separators. */
export const withoutPath = (name: string): string => name.split(/[/\\]/).at(-1)?.replace(/^\.+/, '') || 'file'

function decoded(text: string, decode: (text: string) => string): string {
  try {
    return decode(text)
  } catch {
    return ''
  }
}

/** The name that a reply gives its file. */
export const fileNameOf = (header: string | null) =>
  header ? decoded(header, decodeURIComponent) || header : ''

/** A text that is sent in a header with plus signs for blanks; empty when there is none. */
export const headerText = (header: string | null) =>
  !header || header === 'null' ? '' : decoded(header.replaceAll('+', ' '), decodeURI)

export function fileSize({ size }: File): string {
  const kilobytes = Math.floor(size / 1024)
  return kilobytes < 1024 ? `${kilobytes} KB` : `${Math.floor(kilobytes / 1024)} MB`
}
