import type { FilterModel } from '#lib/grid/interface.ts'
import { anyOf } from '#lib/grid/list/face.ts'
import type { PageParameters } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import type { Lift } from '../lifts/lift.ts'

/** A lift with what the planner needs of its request and its address. */
export type Task = Lift & {
  /** The request, its counterparty and its contract. */
  rid: number
  rcid: number
  raid: number
  geo_lat?: number | string | null
  geo_lon?: number | string | null
}

/** 0 is a status: that of a new protocol. */
export const hasNoProtocol = ({ pstat }: Pick<Task, 'pstat'>) =>
  (pstat ?? '') === '' || Number(pstat) === Status.notCreated

export const inWork: FilterModel = {
  pstat: anyOf(Status.notCreated, Status.new, Status.draft, Status.inWork),
}

export const isInWork = ({ pstat }: FilterModel) =>
  String(pstat?.values?.toSorted()) === String(inWork.pstat?.values?.toSorted())

const contains = (text: unknown) => ({ filterType: 'text', type: 'contains', filter: String(text) })

/** The filter that a link asks for. The server reads "-" as nobody and "--" as no date. */
export function linkFilter({ action, mtn, plandat, sip }: PageParameters): FilterModel | undefined {
  if (action !== 'filter') return undefined
  const filter: FilterModel = {}
  if (mtn) filter.mtn = contains(mtn)
  if (plandat === 'null') filter.plandat = contains('--')
  if (sip) filter.sip = contains(sip === 'null' ? '-' : sip)
  return filter
}
