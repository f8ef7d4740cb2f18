import { outside } from '../config.ts'
import { connection } from '../server/request.ts'

/**
 * A deployment that names no server starts with frames open to every https address (`policy.js`). Once the sign-in
 * has named it, a second policy leaves only that server. Both hold until the page is reloaded, as at a sign-out.
 */
export function limitFrames(): void {
  const addresses = [connection.url, outside('documentViewer')].filter(Boolean)
  const origins = addresses.map((address) => new URL(address, location.href).origin)
  const policy = document.createElement('meta')
  policy.httpEquiv = 'Content-Security-Policy'
  policy.content = ["frame-src 'self' blob:", ...origins].join(' ')
  document.head.append(policy)
}
