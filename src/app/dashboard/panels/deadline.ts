import type { Code } from '#lib/data/codes.ts'

const day = 86_400_000

/** How near a task's deadline is; nothing for one that is neither near nor far. */
export function urgencyOf(deadline: Date, now = new Date()): Code | undefined {
  const daysLeft = (deadline.getTime() - now.getTime()) / day
  if (daysLeft <= 1)
    return { label: daysLeft < 0 ? 'Срок истёк' : 'Осталось не больше суток', color: 'fw-bold text-danger' }
  if (daysLeft < 3) return { label: 'Осталось меньше трёх дней', color: 'fw-bold text-warning' }
  return daysLeft > 30 ? { label: 'Осталось больше 30 дней', color: 'text-success' } : undefined
}
