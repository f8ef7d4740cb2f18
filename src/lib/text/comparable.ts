/** A text as searches compare it: in any case, and with ё like е. */
export const comparable = (text: string): string => text.toLowerCase().replaceAll('ё', 'е')
