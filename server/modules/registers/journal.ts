import type { Entity } from '#server/authoring.ts'

/** A journal of entries with attached files: everybody reads it, administrators write to it. */
export const journal = {
  actions: { list: 'rows', info: 'res', add: true, edit: 'form', helper: true, download: true },
  attachments: true,
  engineerMay: ['read'],
} satisfies Partial<Entity>
