/* Scripts come from this origin and from the outside addresses that config.js names; none stands in markup. */
{
  const scripts = ["'self'", ...(window.GConf?.scripts ?? [])].join(' ')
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
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self'",
  ].join('; ')
  document.head.append(policy)
}
