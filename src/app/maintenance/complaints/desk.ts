/*
 * Describes maintenance to the shared complaint screens, with requests opened through the
 * dispatcher's `edit`.
 */
import type { ComplaintDesk } from '#app/desks/complaints/complaint.ts'
import { dispatcher } from '../dispatcher/desk.ts'
import { liftPlace } from '../place.ts'

export const desk: ComplaintDesk = {
  name: 'maintenance',
  title: 'Обслуживание',
  place: liftPlace,
  openRequest: dispatcher.edit,
  isFull: true,
}
