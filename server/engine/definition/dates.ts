/** This moment as the server writes it: `2024-03-05 10:15:00`. */
export const now = () => new Date().toLocaleString('sv-SE')

export const today = () => now().slice(0, 10)

/**
 * Turns `05.03.2024 10:15` into `2024-03-05 10:15:00`: a `T` after the date becomes a space, and
 * missing seconds become `:00`.
 */
export function isoDate(written: string): string {
  const russian = /^(\d{2})\.(\d{2})\.(\d{4})(.*)$/.exec(written.trim())
  const iso = russian ? `${russian[3]}-${russian[2]}-${russian[1]}${russian[4]}` : written.trim()
  return iso.replace(/^(\S{10})T/, '$1 ').replace(/^(\S{10} \d\d:\d\d)$/, '$1:00')
}

/**
 * From ` 10:15:00` the slice keeps ` 10:15`. Text in another form comes back unchanged.
 */
export function russianDate(iso: string): string {
  const [, year, month, day, time = ''] = /^(\d{4})-(\d{2})-(\d{2})(.*)$/.exec(iso) ?? []
  return year ? `${day}.${month}.${year}${time.slice(0, 6)}` : iso
}
