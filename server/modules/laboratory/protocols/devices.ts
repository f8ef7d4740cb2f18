/*
 * Answers a search for protective devices from a fixed list held in memory.
 */
import { takes, textOf } from '#server/authoring.ts'

/** Protective devices with their nominal currents and trip characteristics. */
const devices = [
  { value: 'ВА47-29', tr: [10, 16, 20, 25, 32, 40], tp: ['B', 'C', 'D'] },
  { value: 'ВА47-63', tr: [16, 20, 25, 32, 40, 50, 63], tp: ['C', 'D'] },
  { value: 'ВА47-100', tr: [25, 32, 40, 50], tp: ['C'] },
  { value: 'ВА47-29 3P C16', tr: [16], tp: ['C'] },
  { value: 'ВА57-35', tr: [16, 25, 40, 63], tp: [] },
  { value: 'АЕ2046М', tr: [10, 12.5, 16, 20, 25, 31.5, 40], tp: [] },
  { value: 'АП50Б', tr: [10, 16, 25, 40, 50], tp: [] },
]

/**
 * The match ignores case and may sit anywhere in the name, so "29" finds both ВА47-29 and ВА47-29
 * 3P C16. An empty query keeps the whole list.
 */
export const protectionDevices = takes(['q', 'pid'], ({ fields }) =>
  devices.filter(({ value }) => value.toLowerCase().includes(textOf(fields.q).toLowerCase())),
)
