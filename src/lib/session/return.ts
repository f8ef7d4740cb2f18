/** A typed address may not be decodable; it is then kept as it is. */
export const decoded = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * The page to open after the sign-in, from the address of the sign-in or lock screen. It is the last part of that
 * address, with or without "#". It may have a query, or be an account screen's address itself.
 */
export function returnPath(hash: string): string {
  const path = hash.replace(/^#/, '')
  if (!path.startsWith('/auth/')) return path || '/'
  const [, wanted = ''] = /[?&]from=(.*)$/.exec(path) ?? []
  return wanted ? returnPath(/^#?\//.test(wanted) ? wanted : decoded(wanted)) : '/'
}
