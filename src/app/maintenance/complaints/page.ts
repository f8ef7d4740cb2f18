/*
 * Makes the maintenance complaint screens once, with their page as the default.
 */
import { complaintScreens } from '#app/desks/complaints/screens.ts'
import { desk } from './desk.ts'

export const complaints = complaintScreens(desk)

export default complaints.page
