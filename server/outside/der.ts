/** Writes the binary form (DER) of certificates and signatures. */
function element(tag: number, ...contents: Buffer[]): Buffer {
  const content = Buffer.concat(contents)
  // Up to 127 bytes the length is a single byte. Beyond that comes the number of length bytes with
  // the high bit set, then the length: 300 gives `82 01 2c`.
  if (content.length < 0x80) return Buffer.concat([Buffer.from([tag, content.length]), content])
  const length = Buffer.from(evenHex(content.length.toString(16)), 'hex')
  return Buffer.concat([Buffer.from([tag, 0x80 | length.length]), length, content])
}

/**
 * `Buffer.from` drops an unpaired last hex digit, so `12c` has to become `012c`.
 */
const evenHex = (digits: string) => (digits.length % 2 ? `0${digits}` : digits)

export const sequence = (...parts: Buffer[]) => element(0x30, ...parts)
export const set = (...parts: Buffer[]) => element(0x31, ...parts)
export const octets = (bytes: Buffer) => element(0x04, bytes)
/**
 * The leading zero says that no bits of the last byte are unused.
 */
export const bits = (bytes: Buffer) => element(0x03, Buffer.from([0]), bytes)
export const yes = () => element(0x01, Buffer.from([0xff]))
export const nothing = () => element(0x05)
export const text = (value: string) => element(0x0c, Buffer.from(value, 'utf8'))

/** A context-specific tag. An implicit one replaces the tag of its content. */
export const tagged = (place: number, ...parts: Buffer[]) => element(0xa0 | place, ...parts)
/**
 * Only the first byte changes; the length and content stay as they were.
 */
export const implicit = (place: number, part: Buffer) =>
  Buffer.concat([Buffer.from([0xa0 | place]), part.subarray(1)])

export function integer(hex: string): Buffer {
  const bytes = Buffer.from(evenHex(hex), 'hex')
  // A set high bit would read as a negative number, so `ff` is written as `00 ff`.
  return element(0x02, bytes[0]! & 0x80 ? Buffer.concat([Buffer.from([0]), bytes]) : bytes)
}

export function identifier(dotted: string): Buffer {
  const [first = 0, second = 0, ...rest] = dotted.split('.').map(Number)
  // Base 128, with the high bit on all bytes but the last: 840 gives `86 48`. The first two
  // numbers share one value, so 1.2 gives 42.
  const inSevens = (value: number): number[] =>
    value < 0x80 ? [value] : [...inSevens(value >> 7).map((part) => part | 0x80), value & 0x7f]
  return element(0x06, Buffer.from([first * 40 + second, ...rest.flatMap(inSevens)]))
}

export function time(moment: Date): Buffer {
  // Two-digit year in UTC: 2025-01-02T03:04:05 gives `250102030405Z`.
  const digits = moment.toISOString().replace(/\D/g, '').slice(2, 14)
  return element(0x17, Buffer.from(`${digits}Z`, 'ascii'))
}
