/*
 * Makes the shared complaint card for the maintenance desk.
 */
import { complaintCard } from '../../desks/complaints/card.ts'
import { desk } from './desk.ts'

export default complaintCard(desk)
