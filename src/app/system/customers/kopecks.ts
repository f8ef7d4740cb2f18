/**
 * A sum of money in whole kopecks. Rounding to 14 digits first removes the error of binary fractions: 2.5 × 1.13 comes
 * out just below 2.825, which has to become 2.83.
 */
export const inKopecks = (sum: number) => Math.round(Number((sum * 100).toPrecision(14))) / 100
