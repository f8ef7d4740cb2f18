const abbreviations: Record<string, string> = {
  г: 'г.',
  Г: 'Г.',
  ул: 'ул.',
  'пр-кт': 'пр-кт.',
  д: 'д.',
  к: 'корп.',
  стр: 'стр.',
  помещ: 'пом.',
}

/** An address of the suggestion service with the abbreviations that the system uses. Other values stay as they are. */
export function DaDataAdd<T>(address: T): T | string {
  if (typeof address !== 'string') return address
  return address
    .split(' ')
    .map((word) => (Object.hasOwn(abbreviations, word) ? abbreviations[word] : word))
    .join(' ')
    .replace(' стр. ', ', стр. ')
    .replace(' корп. ', ', корп. ')
}
