/*
 * Describes the intercom complaint desk, which opens requests through the dispatcher's edit.
 */
import type { ComplaintDesk } from '#app/desks/complaints/complaint.ts'
import { dispatcher } from '../dispatcher/desk.ts'
import { intercomPlace } from '../place.ts'

export const desk: ComplaintDesk = {
  name: 'intercom',
  title: 'Домофоны',
  place: intercomPlace,
  openRequest: dispatcher.edit,
  isFull: false,
}
