import { outside } from '../config.ts'
import { connection } from '../server/request.ts'

/**
 * Without a server in `config.js`, frames may show any https address at first (`policy.js`). After the sign-in a
 * second policy allows only the server. Policies can only be added, and last until the window is reloaded.
 */
export function limitFrames(): void {
  const addresses = [connection.url, outside('documentViewer')].filter(Boolean)
  const origins = addresses.map((address) => new URL(address, location.href).origin)
  const policy = document.createElement('meta')
  policy.httpEquiv = 'Content-Security-Policy'
  policy.content = ["frame-src 'self' blob:", ...origins].join(' ')
  document.head.append(policy)
}
