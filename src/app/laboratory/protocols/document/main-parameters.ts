import type { TestDocument } from './document.ts'
import { Mark } from './marks.ts'

/** The lift's data that a full inspection or an examination keeps in the document. */
export interface MainParameters {
  /** The type of the shaft. */
  shaft?: number | null
  control?: number | null
  /** The machine room. */
  mr?: number | null
  /** 2 when the lift carries disabled persons, 1 when not. */
  sedentary?: number | null
  /** The same for firefighters. */
  fire?: number | null
  /** The date of putting into service. */
  startDate?: string | null
  /** The height of travel in metres, as typed. */
  heightf?: string | null
  model?: string | null
}

const [no, yes] = [1, 2]

const noOrYes = { [no]: 'Нет', [yes]: 'Да' }

/** The values of the parameters that are chosen from a list. */
export const mainvals: Partial<Record<keyof MainParameters, Record<number, string>>> = {
  shaft: {
    0: '-',
    1: 'Глухая',
    2: 'Приставная',
    3: 'Металло-сетчатая',
    4: 'Комбинированная',
    5: 'Каркасно-приставная',
    6: 'Глухая с трех сторон',
    7: 'Глухая металлическая',
    20: 'Отсутствует',
  },
  control: { 1: 'Смешанное', 2: 'Внутреннее', 3: 'Наружное' },
  mr: { 0: 'Не указано', 1: 'Без МП', 2: 'Верхнее', 3: 'Нижнее', 4: 'Нижнее боковое' },
  fire: noOrYes,
  sedentary: noOrYes,
}

/** The parameters that switch a whole table, which has the same key. */
export const switches = { fire: 'Перевозка пожарных', sedentary: 'Перевозка инвалидов' }

const isSwitch = (key: string): key is keyof typeof switches => Object.hasOwn(switches, key)

/** Stores a choice. `fire` and `sedentary` also reset all marks of the table with that key, even without a change. */
export function chooseParameter(
  document: TestDocument,
  key: keyof MainParameters,
  value: number,
  isAutoFilled: boolean,
): void {
  document.main = Object.assign(document.main ?? {}, { [key]: value })
  if (!isSwitch(key)) return
  const applicable = isAutoFilled ? Mark.conforms : Mark.none
  const marks = document[key] ?? {}
  for (const id of Object.keys(marks)) marks[id] = value === yes ? applicable : Mark.notApplicable
}
