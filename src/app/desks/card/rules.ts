import type { Values } from '#lib/form/values.ts'
import { RequestType } from '../codes.ts'

/** Which groups of fields the card shows, by the values of others. */
export function dependentParts({ typecomplaint, isOut, mechanic, isClose }: Values) {
  const isStuck = Number(typecomplaint) === RequestType.stuck
  const isOnStaff = Number(mechanic) > 0
  return {
    isStuck,
    isFree: isStuck && isOut === true,
    isOtherMechanic: !isOnStaff,
    isNotOtherMechanic: isOnStaff,
    isClosedRequest: isClose === true,
  }
}

interface TextParts {
  id: number | string
  num?: number
  address?: string
  flat?: string
  cod?: string
  /** The address of the local dispatch office. */
  office?: string
  lift?: string
  caller?: string
  complaint: string
}

/** The request as a mechanic reads it. */
export function requestText({
  id,
  num,
  address = '',
  flat,
  cod,
  office,
  lift,
  caller,
  complaint,
}: TextParts): string {
  return [
    `№${num ?? ''} (ID: ${id})`,
    `Адрес: ${address}${flat ? `, кв. ${flat}` : ''}${cod ? `\nКод: ${cod}` : ''} `,
    office && `ОДС: ${office}`,
    lift !== undefined && `Лифт: ${lift}`,
    caller !== undefined && `Заявитель: ${caller}`,
    `Заявка: ${complaint}`,
  ]
    .filter(Boolean)
    .join('\n')
}
