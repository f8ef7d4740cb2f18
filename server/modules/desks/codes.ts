/**
 * Holds the numeric codes and labels shared by the desks. The caller labels are keyed by the
 * caller codes and have no entry for `unknown`, so looking up 0 gives undefined although the type
 * says string.
 */
export type DeskName = 'maintenance' | 'intercom'

export const RequestType = {
  other: 0,
  stuck: 1,
  technical: 3,
  notTechnical: 4,
  link: 10,
  plannedStop: 70,
  emergencyStop: 71,
  replacement: 90,
  droppedObject: 97,
} as const

export const Caller = { unknown: 0, dispatchOffice: 1, customer: 2, staff: 3, resident: 9 } as const

export const callerNames: Record<number, string> = {
  [Caller.dispatchOffice]: 'ОДС',
  [Caller.customer]: 'Заказчик',
  [Caller.staff]: 'Сотрудник',
  [Caller.resident]: 'Житель',
}

export const rejectedAppeal = -1

export const ReplyStatus = { waiting: 0, used: 1, ignored: 2 } as const
