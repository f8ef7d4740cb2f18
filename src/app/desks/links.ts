/*
 * Builds hash routes; only the address route varies with the desk.
 */
import type { DeskName } from './desk.ts'

export const addressLink = (desk: DeskName, id: unknown) => `#/${desk}/address/${id}`

export const liftLink = (id: unknown) => `#/maintenance/elevator/${id}`

export const staffLink = (id: unknown) => `#/system/users/id/${id}`
