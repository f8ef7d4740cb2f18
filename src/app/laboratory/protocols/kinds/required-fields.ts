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

/** The captions of the fields without which a periodic inspection can't go to work. 0 °C is a temperature. */
export function missingFields(record: ProtocolHeader, mayStayEmpty: (name: string) => boolean): string[] {
  const isMissing = (name: (typeof requiredFields)[number]) => {
    const value = record[name] ?? ''
    return value === '' || (name !== 'temp' && Number(value) === 0)
  }
  const missing = requiredFields.filter((name) => isMissing(name) && !mayStayEmpty(name))
  return [...(record.idnum ? [] : [structInfo.idnum]), ...missing.map((name) => structInfo[name])]
}
