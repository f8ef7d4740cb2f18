/*
 * Exports the complaint card, built for the intercom desk.
 */
import { complaintCard } from '#app/desks/complaints/card.ts'
import { desk } from './desk.ts'

export default complaintCard(desk)
