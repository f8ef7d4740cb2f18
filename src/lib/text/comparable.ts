/** A text for comparisons in searches: lower case, ё as е. */
export const comparable = (text: string): string => text.toLowerCase().replaceAll('ё', 'е')
