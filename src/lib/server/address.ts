const loopback = /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i

const trimmed = (text: string) => text.trim().replace(/\/+$/, '')

/**
 * The server's base address from what the user typed: a host name, or the short name of an account. It is reached by
 * https, unless the typed address begins with http:// and names this machine.
 */
export function serverAddress(typed: string, baseDomain = ''): string {
  const text = trimmed(typed)
  if (!text) return ''
  if (loopback.test(text)) return `${text}/`
  const host = trimmed(text.replace(/^[a-z]+:\/\//i, ''))
  return host.includes('.') ? `https://${host}/` : `https://${host}.${baseDomain}/`
}

/** A base address as the sign-in screen shows it. */
export function shownServer(address: string, baseDomain = ''): string {
  const host = trimmed(address.replace(/^https:\/\//, ''))
  return baseDomain && host.endsWith(`.${baseDomain}`) ? host.slice(0, -baseDomain.length - 1) : host
}

/** The push channel's address: the server's host without its port, on the port named by the remote id. */
export function pushAddress(server: string, remoteId: string): string {
  const { protocol, hostname } = new URL(server)
  return `${protocol === 'http:' ? 'ws' : 'wss'}://${hostname}:2${remoteId}`
}

/** Only sockets on this machine are unencrypted. */
const socketOrigin = (host: string) => `${loopback.test(`http://${host}`) ? 'ws' : 'wss'}://${host}`

/** The telephone exchange's socket. */
export const exchangeAddress = (host: string, port: string | number): string =>
  `${socketOrigin(host)}:${port}/ws`

/** The chat server's socket; the host may name a port. */
export const chatAddress = (host: string): string => `${socketOrigin(host)}/cable`
