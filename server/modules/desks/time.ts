const minute = 60_000
const start = Date.now()

/** So many minutes before the server started, as the server writes a moment. */
export const sampleMoment = (minutes: number) => new Date(start - minutes * minute).toLocaleString('sv-SE')

export const minutesSince = (moment: string) =>
  Math.max(0, Math.floor((Date.now() - Date.parse(moment.replace(' ', 'T'))) / minute))
