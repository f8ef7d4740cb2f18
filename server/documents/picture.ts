/*
 * Draws the letters in white on an SVG square, whose hue is the seed of the letters modulo 360.
 */
import { seedOf } from '../samples/random.ts'
import { escaped } from './xml.ts'

/** A coloured square with a few letters. */
export function picture(letters: string): Buffer {
  const hue = seedOf(letters) % 360
  // From four characters on, the size drops from 40 to 10, as the square is only 100 wide.
  const size = letters.length > 3 ? 10 : 40
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect width="100" height="100" fill="hsl(${hue} 35% 45%)"/><text x="50" y="50" dy=".35em" text-anchor="middle" font-family="sans-serif" font-size="${size}" fill="#fff">${escaped(letters)}</text></svg>`,
  )
}
