export { priorities, statuses, tasksPage } from './task.ts'
