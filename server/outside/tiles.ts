import { numberOf } from '../http/fields.ts'
import { Random } from '../samples/random.ts'
import type { OutsidePiece } from './pieces.ts'

const side = 256

/** A piece of a map that nobody lives on: blocks, streets and now and then a park. */
function tile(x: number, y: number): string {
  const random = new Random(x * 7919 + y)
  const blocks = [0, 1, 2, 3].map((place) => {
    const color = random.chance(20) ? '#cfe3c4' : '#e9e5dc'
    const [left, top] = [(place % 2) * 128 + 6, Math.floor(place / 2) * 128 + 6]
    return `<rect x="${left}" y="${top}" width="116" height="116" rx="6" fill="${color}"/>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}"><rect width="${side}" height="${side}" fill="#fff"/>${blocks.join('')}</svg>`
}

export const tiles: OutsidePiece = {
  names: () => ({ tiles2gis: '/outside/' }),
  answers: { tiles: ({ x, y }) => tile(numberOf(x), numberOf(y)) },
}
