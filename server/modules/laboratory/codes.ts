/** The status of a lift's protocol. */
export const Status = {
  cancelled: -10,
  notCreated: -5,
  new: 0,
  draft: 3,
  inWork: 6,
  onApproval: 9,
  approved: 15,
  sent: 20,
  published: 21,
  revoked: 90,
} as const

export const Assessment = { periodic: 1, partial: 2, full: 3, examination: 4 } as const

/**
 * Keyed by the codes of Assessment, so a changed code carries its label along; a code added there
 * needs its own entry here.
 */
export const assessments = {
  [Assessment.periodic]: 'Периодика',
  [Assessment.partial]: 'Частичка',
  [Assessment.full]: 'Полное',
  [Assessment.examination]: 'Обследование',
}
