/** A random whole number below the limit, evenly distributed. */
export function randomBelow(limit: number): number {
  const range = 2 ** 32
  const fair = range - (range % limit)
  const [drawn = 0] = crypto.getRandomValues(new Uint32Array(1))
  return drawn < fair ? drawn % limit : randomBelow(limit)
}

/** A random number from start to end, both included. Without a range it is a large one, for temporary keys. */
export function rand(start = 0, end = 0): number {
  if (start !== end && end !== 0) return start + randomBelow(end - start + 1)
  return randomBelow(2 ** 21) * 2 ** 32 + randomBelow(2 ** 32)
}

const letters = 'ABCDEFGHIJKLMNPQRSTUVXYZabcdefghijkmnpqrstuvxyz'
const passwordAlphabet = letters + '0123'.repeat(6) + '456789'.repeat(4)

export function randomText(length = 9, alphabet = passwordAlphabet): string {
  const entries = [...(alphabet || passwordAlphabet)]
  return Array.from({ length }, () => entries[randomBelow(entries.length)]).join('')
}

/** The browser's own function for this doesn't exist on plain http. */
export function uuid(): string {
  const address = URL.createObjectURL(new Blob())
  URL.revokeObjectURL(address)
  return address.slice(-36)
}
