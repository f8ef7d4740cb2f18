/** The extension with its dot, in lower case; empty if there is none. */
export const extensionOf = (name: string) => /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? ''

/** The wanted name with the extension of the server's file. */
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

/** The file name in a reply's headers. */
export const fileNameOf = (header: string | null) =>
  header ? decoded(header, decodeURIComponent) || header : ''

/** Decodes a header value, in which plus signs stand for spaces. */
export const headerText = (header: string | null) =>
  !header || header === 'null' ? '' : decoded(header.replaceAll('+', ' '), decodeURI)

export function fileSize({ size }: File): string {
  const kilobytes = Math.floor(size / 1024)
  return kilobytes < 1024 ? `${kilobytes} KB` : `${Math.floor(kilobytes / 1024)} MB`
}
