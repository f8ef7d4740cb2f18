/** An address may have been typed by hand: what cannot be decoded stays as it is. */
export const decoded = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * The page that a sign-in leads back to, from the address of the sign-in or lock screen. The wanted path stands
 * last in the address, with or without its "#", and may hold a query of its own or a screen's address again.
 */
export function returnPath(hash: string): string {
  const path = hash.replace(/^#/, '')
  if (!path.startsWith('/auth/')) return path || '/'
  const [, wanted = ''] = /[?&]from=(.*)$/.exec(path) ?? []
  return wanted ? returnPath(/^#?\//.test(wanted) ? wanted : decoded(wanted)) : '/'
}
