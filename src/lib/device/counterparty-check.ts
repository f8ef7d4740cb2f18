import { outside } from '../config.ts'

/** Opens the outside service with information about a firm, by its tax number, its state number or both. */
export function scannerOpen(inn = '', ogrn = ''): void {
  const query = new URLSearchParams({ ...(inn && { inn }), ...(ogrn && { ogrn }) })
  const address = outside('counterpartyCheck')
  if (address && query.size) window.open(`${address}#/b/detailed/ns?${query}`, '_blank', 'noopener')
}
