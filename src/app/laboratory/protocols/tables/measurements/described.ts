import { isFilled } from '../../document/document.ts'

/**
 * The rows with the fields that are copied from another lift's protocol: those that describe the installation, never the
 * readings.
 */
export function describedBy<Row extends object>(
  own: Record<string, Row>,
  source: Record<string, Row>,
  fields: (keyof Row)[],
  empty: () => Row,
): Record<string, Row> {
  const rows = Object.entries(source).filter(([, row]) => isFilled(row))
  const described = rows.map(([did, row]) => {
    const taken = fields.filter((field) => field in row).map((field) => [field, row[field]])
    return [did, { ...empty(), ...own[did], ...Object.fromEntries(taken) }]
  })
  return { ...own, ...Object.fromEntries(described) }
}
