export function readCookie(name: string): string | undefined {
  const entry = document.cookie.split('; ').find((one) => one.startsWith(`${name}=`))
  return entry && decodeURIComponent(entry.slice(name.length + 1))
}

const write = (text: string) => {
  // biome-ignore lint/suspicious/noDocumentCookie: the cookies are read at once after they are written
  document.cookie = text
}

/** Cookies hold for the whole site and last for the browser session. */
export const writeCookie = (name: string, value: string) =>
  write(`${name}=${encodeURIComponent(value)};path=/`)

export function deleteCookie(name: string): void {
  const past = 'expires=Thu, 01 Jan 1970 00:00:00 GMT'
  write(`${name}=;${past};path=/`)
  write(`${name}=;${past}`)
}

export const cookieNames = () => document.cookie.split('; ').map((entry) => entry.split('=')[0] ?? '')
