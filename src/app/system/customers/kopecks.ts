/** A sum of money without the noise that adding and multiplying leave behind its second decimal. */
export const inKopecks = (sum: number) => Number(sum.toFixed(2))
