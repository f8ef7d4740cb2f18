/* Scripts come from this origin and from the outside addresses in config.js. Markup contains none. */
{
  const scripts = ["'self'", ...(window.GConf?.scripts ?? [])].join(' ')
  const { server, outside } = window.GConf ?? {}
  /*
   * Documents are previewed from the server or through a viewer. After the sign-in, "https:" is narrowed to the
   * server.
   */
  const origin = (address) => (address ? new URL(address, location.href).origin : '')
  const frames = ["'self'", 'blob:', origin(server) || 'https:', origin(outside?.documentViewer)].join(' ')
  const policy = document.createElement('meta')
  policy.httpEquiv = 'Content-Security-Policy'
  policy.content = [
    "default-src 'self'",
    `script-src ${scripts}`,
    "style-src 'self' 'unsafe-inline'",
    'img-src http: https: data: blob:',
    "media-src 'self' blob:",
    "font-src 'self' data:",
    "worker-src 'self' blob:",
    'connect-src https: wss: http://localhost:* http://127.0.0.1:* ws://localhost:* ws://127.0.0.1:*',
    `frame-src ${frames}`,
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self'",
  ].join('; ')
  document.head.append(policy)
}
