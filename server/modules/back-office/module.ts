/*
 * Joins site users, invitations and feedback into one module, and opens the sending of feedback to
 * everybody.
 */
import { defineModule } from '#server/authoring.ts'
import { feedback, sendFeedback } from './feedback.ts'
import { checkRegister, invitations, sendInvitation } from './invitations.ts'
import { badges, siteUsers } from './site-users.ts'

export default defineModule({
  entities: [siteUsers, invitations, feedback],
  handlers: {
    'LicenseView/checkRAL': checkRegister,
    'LicenseView/invitation/fn/sendInfo': sendInvitation,
    'system/feedback': sendFeedback,
  },
  everybodyMay: ['system/feedback'],
  rights: { 'LicenseView/invitation': {}, 'LicenseView/site_users': {}, 'LicenseView/feedback': {} },
  // Gives a new session its first counts; later changes reach it through `pushBadges`.
  session: ({ firm }) => ({ sets: { badges: badges(firm) } }),
})
