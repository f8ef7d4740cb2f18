/** What a new dispatcher request or complaint starts with. A call may add details of its own. */
export interface CallerDetails {
  /** The caller's phone, name and type. */
  rphone?: string
  rrname?: string
  rtype?: number | string
  complaint?: string
  /** Ids of the lift and of the served address, and the entrance. */
  elevator?: number | string
  address?: number | string
  front?: number | string
  /** The caller has said where he is, even if that place has no id here. */
  isPlaceNamed?: boolean
  /** The call's id, by which its form is found again. */
  call?: number | string
  [detail: string]: unknown
}

/** Actions of modules that the frame can start. Each goes to its page and opens its dialog there. */
export interface ModuleActions {
  addDispRequest: (details: CallerDetails) => unknown
  addComplaint: (details: CallerDetails) => unknown
}

/** Filled from the `actions` of the modules' `routes.ts`. A control whose action is missing isn't offered. */
export const moduleActions: Partial<ModuleActions> = {}
