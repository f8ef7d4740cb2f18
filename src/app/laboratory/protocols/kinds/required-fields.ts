import { type ProtocolHeader, structInfo } from '../record.ts'

/** The laboratory's settings may waive each of them. */
export const requiredFields = [
  'tdate',
  'sip',
  'hum',
  'temp',
  'ltp',
  'scid',
  'prorab',
  'owner',
  'uowner',
  'gp',
  'speed',
  'stops',
  'ystart',
  'factory',
] as const

/** The captions of the required fields that are empty; 0 counts as empty. */
export function missingFields(record: ProtocolHeader, mayStayEmpty: (name: string) => boolean): string[] {
  const missing = requiredFields.filter((name) => Number(record[name] ?? 0) === 0 && !mayStayEmpty(name))
  return [...(record.idnum ? [] : [structInfo.idnum]), ...missing.map((name) => structInfo[name])]
}
