import { type Code, type CodeTable, codeTable } from '#lib/data/codes.ts'

export const RequestType = {
  stuck: 1,
  emergencyStop: 71,
  /** Shown as a stuck passenger whatever else the request says; nobody chooses it. */
  stuckForced: 1000,
} as const

/** The request types that both desks have. */
export const commonTypes: Record<number, Code> = {
  0: { label: 'Другое' },
  3: { label: 'Техническая' },
  4: { label: 'Не техническая' },
  10: { label: 'Связь' },
  90: { label: 'Замена' },
  99: { label: 'Ложная' },
  100: { label: 'Отменена' },
}

export const typeName = (types: CodeTable, code: unknown) => types.get(code)?.label ?? 'Другое'

export const Caller = { unknown: 0, dispatchOffice: 1, resident: 9 } as const

/** The labels follow the words "Заявка от". */
export const callerTypes = codeTable({
  [Caller.unknown]: { label: 'Не известно' },
  [Caller.dispatchOffice]: { label: 'ОДС' },
  2: { label: 'Заказчика' },
  3: { label: 'Сотрудника' },
  [Caller.resident]: { label: 'Жителя' },
})

/** Nothing for a caller who is not stated, and for an unknown code. */
export const statedCaller = (code: unknown) => (Number(code) ? callerTypes.get(code) : undefined)
