/*
 * Holds what the task modules share: the shape of a task, its status and priority codes with their
 * labels, the address of the list and the buttons of the text editors.
 */
import { codeTable } from '#lib/data/codes.ts'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import type { PersonalName } from '#lib/text/names.ts'

export interface Task {
  id: number
  title: string
  /** Markup. */
  description?: string
  status: number
  priority: number
  deadline?: string
  /** The author. */
  whoadd: number
  whoadd_txt?: string
  executor: number
  /** Co-executors and observers, by their ids. */
  executors?: Record<string, PersonalName>
  /**
   * Comes with a ready title, unlike executors, whose names still have to go through formatName.
   */
  observed?: Record<string, { title?: string }>
  ufiles?: StoredFile[]
}

/**
 * The codes are identifiers with gaps, not a scale of progress, so compare them for equality and
 * not by size.
 */
export const Status = { paused: 0, returned: 1, inWork: 2, onReview: 7, done: 9 } as const

export const statuses = codeTable({
  [Status.paused]: { label: 'Приостановлена', icon: 'fas fa-pause', color: 'text-warning' },
  [Status.returned]: { label: 'Вернули на доработку', icon: 'fas fa-rotate-left', color: 'text-danger' },
  [Status.inWork]: { label: 'В работе', icon: 'fas fa-play', color: 'text-success' },
  [Status.onReview]: { label: 'На проверке', icon: 'fas fa-flag-checkered', color: 'text-secondary' },
  [Status.done]: { label: 'Выполнено', icon: 'fas fa-check', color: 'text-success' },
})

/**
 * A larger code is more urgent, so the list's descending sort puts 9 before 6. The task form
 * starts with 3.
 */
export const priorities = codeTable({
  0: { label: 'Низкий', icon: 'fas fa-circle', color: 'text-secondary' },
  3: { label: 'Средний', icon: 'fas fa-circle', color: 'text-success' },
  6: { label: 'Высокий', icon: 'fas fa-circle', color: 'text-warning' },
  9: { label: 'Критический', icon: 'fas fa-circle', color: 'text-danger' },
})

export const tasksPage = '#/system/tasks'

export const editorButtons = [
  ...['bold', 'italic', 'underline', 'strikethrough', 'eraser'],
  ...['font', 'fontsize', 'paragraph', 'lineHeight', 'table', 'link'],
]
