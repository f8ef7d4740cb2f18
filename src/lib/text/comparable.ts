/** Normalises a text for searching: lower case, ё as е. */
export const comparable = (text: string): string => text.toLowerCase().replaceAll('ё', 'е')
