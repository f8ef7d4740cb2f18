/**
 * A sum of money in whole kopecks, without the noise that adding and multiplying leave behind. That goes first: 2.5 × 1.13
 * comes out just below 2.825, which is 2.83.
 */
export const inKopecks = (sum: number) => Math.round(Number((sum * 100).toPrecision(14))) / 100
