/*
 * Defines the lift requests and the rules for when one is planned, stuck or overdue. Those rules
 * feed the tabs, the counters, the `status` column and the pushes of `newlyOverdue`, so changing
 * one shifts all of these. `liftDesk` presents the table to the shared desk functions, while
 * `liftColumns` and `coordinates` supply joined columns that other lift desk modules use too. Most
 * rules depend on the current time, so a request can become overdue without being changed.
 */
import { date, entity, type Firm, flag, type PushMessage, reference, textOf } from '#server/authoring.ts'
import { addresses } from '../../addresses/addresses.ts'
import { RequestType } from '../codes.ts'
import { type Desk, type DeskRequest, isOpen, requestColumns, requestFields } from '../requests/desk.ts'
import { messagesAbout } from '../requests/messages.ts'
import { sampleLiftRequests } from '../requests/samples.ts'
import { staff } from '../served/houses.ts'
import { liftAddresses, servedLifts, stopCodes } from '../served/lifts.ts'
import { minutesSince } from '../time.ts'
import { appeals, replies } from './inbox-records.ts'

export type LiftRequest = DeskRequest & { lift: number; work: number; outtime: string }

const plannedTypes: number[] = [RequestType.plannedStop, RequestType.replacement]

/**
 * A closed request is not planned, whatever its type. Planned ones are also exempt from deadlines.
 */
export const isPlanned = (request: LiftRequest) =>
  isOpen(request) && plannedTypes.includes(request.typecomplaint)

/**
 * Recording a release ends this state and moves the request from the 30-minute limit to the one of
 * 720. Begun 45 minutes ago, it is overdue while the passenger is inside and no longer overdue
 * once `outtime` is set.
 */
const isStuck = (request: LiftRequest) =>
  isOpen(request) && request.typecomplaint === RequestType.stuck && !request.outtime

/** Minutes within which a passenger must be free, and other work done. */
const deadlines = { stuck: 30, other: 12 * 60 }

/** Whether the deadline had passed so many minutes ago. */
const isOverdue = (request: LiftRequest, minutesAgo = 0) =>
  isOpen(request) &&
  !isPlanned(request) &&
  minutesSince(request.begindat) - minutesAgo > (isStuck(request) ? deadlines.stuck : deadlines.other)

/** Pushes the requests whose deadline has just passed. Two minutes, because a heartbeat may come late. */
export const newlyOverdue = (firm: Firm): PushMessage[] =>
  [...firm.table(liftRequests)]
    .filter((request) => isOverdue(request) && !isOverdue(request, 2))
    .map(({ id }) => ({ cmd: 'dispatcher_edit', data: firm.table(liftRequests).shown(id) }))

/**
 * The tabs overlap: a planned request is open and so appears in the working list as well.
 */
const tabs: Record<string, (request: LiftRequest) => boolean> = {
  WorkingList: isOpen,
  PlaneList: isPlanned,
  FinishedList: (request) => !isOpen(request),
}

/**
 * The leading 0 covers an empty inbox, for which `Math.max` alone would give -Infinity.
 */
const longestWait = (waiting: { creatdat: string }[]) =>
  Math.max(0, ...waiting.map(({ creatdat }) => minutesSince(creatdat)))

export const liftDesk: Desk<LiftRequest> = {
  name: 'maintenance',
  command: 'dispatcher',
  // `liftRequests` is declared below and its joins use `liftDesk`, so each reaches the other only
  // inside functions.
  requests: (firm) => firm.table(liftRequests),
  address: (firm, id) => firm.table(liftAddresses).find(id),
  stopCodeName: (firm, code) => firm.captionOf(stopCodes.path, code),
  counters(firm) {
    const open = [...firm.table(liftRequests)].filter(isOpen)
    // An appeal with `num` 0 and a reply with `status` 0 are still waiting. These conditions must
    // match the `allRequests` scopes of the two inboxes, or the counters would disagree with the
    // lists.
    const fromApi = firm.table(appeals).pointingAt('num', 0)
    const fromStaff = firm.table(replies).pointingAt('status', 0)
    // The request figures and the `danger` list come from the same open requests. `danger` holds
    // those with a passenger still inside, with the minutes since each began.
    return {
      cmd: 'dispatcher_info',
      actual: open.length,
      notSend: open.filter(({ conveyed }) => !conveyed).length,
      planner: open.filter(isPlanned).length,
      fromApi: fromApi.length,
      fromApiTime: longestWait(fromApi),
      fromStaff: fromStaff.length,
      fromStaffTime: longestWait(fromStaff),
      danger: open.filter(isStuck).map(({ id, num, begindat, address_id }) => ({
        id,
        num,
        time: minutesSince(begindat),
        address: firm.captionOf(liftAddresses.path, address_id),
      })),
    }
  },
}

/**
 * An unknown lift does not fail: its type is looked up under 0 and its capacity is 0.
 */
export function liftColumns(firm: Firm, id: number) {
  const lift = firm.table(servedLifts).find(id)
  return {
    liftType: firm.captionOf('system/lists/param', lift?.lifttype ?? 0),
    capacity: lift?.capacity ?? 0,
  }
}

export function coordinates(firm: Firm, addressId: number) {
  // Coordinates belong to the house, so the served address is first resolved to the house it
  // points at.
  const house = firm.table(addresses).find(liftDesk.address(firm, addressId)?.address ?? 0)
  // Missing, unreadable and zero values all become null, so a place without coordinates is not put
  // at 0, 0.
  return { geo_lat: Number(house?.geo_lat) || null, geo_lon: Number(house?.geo_lon) || null }
}

export const liftRequests = entity({
  path: 'maintenance/requests',
  actions: { list: 'rows' },
  fields: {
    ...requestFields('maintenance'),
    stopcode: reference('maintenance/params/stopCodes'),
    lift: reference('maintenance/elevators'),
    work: flag(), // the lift runs
    outtime: date(), // when the passengers were released
  },
  alsoTakes: ['limit'],
  scopes: { tab: (request, tab) => tabs[textOf(tab)]?.(request) ?? true },
  order: 'num desc',
  search: ['num', 'citydist', 'address_id', 'complaint', 'rrname', 'rphone', 'mechanic', 'comments'],
  // `status` is 1 for an overdue request. `mechanic_l` and `foreman` are the people assigned to
  // the address, separate from the request's own `mechanic`.
  joins: (request, firm) => ({
    ...requestColumns(liftDesk, request, firm),
    ...liftColumns(firm, request.lift),
    ...coordinates(firm, request.address_id),
    status: Number(isOverdue(request)),
    foreman: liftDesk.address(firm, request.address_id)?.foreman ?? 0,
    mechanic_l: liftDesk.address(firm, request.address_id)?.mechanic ?? 0,
    SendToTelegram: Number(messagesAbout(liftDesk, firm, request.id).length > 0),
  }),
  joinedAs: { foreman: staff(), mechanic_l: staff() },
  samples: sampleLiftRequests,
})
