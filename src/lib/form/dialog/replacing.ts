import { confirmed } from '../../dialog/question.ts'
import { quietly } from '../../server/request.ts'
import { takesBack } from '../taking-back.ts'
import type { Values } from '../values.ts'
import type { AnyDialog } from './dialog.ts'

/**
 * What is no colleague's change: what the user was shown or agreed to replace, and what he has sent himself. After a
 * lost answer the server may hold that.
 */
const known = new WeakMap<AnyDialog, Values[]>()

/** Asks before a save takes back what somebody else has stored since the dialog was opened. */
export async function mayReplace(dialog: AnyDialog, reading: Promise<object | undefined>): Promise<boolean> {
  const read: Values = { ...(await quietly(reading)) }
  // What a reply no longer names has been emptied.
  const names = Object.keys(read).length ? Object.keys({ ...dialog.record, ...read }) : []
  const stored = names
    .filter((name) => !dialog.field(name)?.disabled)
    .map((name) => [name, read[name]] as const)
  const seen = known.get(dialog) ?? [{ ...dialog.record }]
  const isReplaced = stored.some(([name, value]) =>
    seen.every((one) => takesBack(dialog, name, value, one[name])),
  )
  if (isReplaced && !(await agreesToReplace())) return false
  known.set(dialog, [...seen, { ...dialog.record, ...Object.fromEntries(stored) }, dialog.values])
  return true
}

/**
 * The server may keep what it was sent in a form of its own. What it holds right after a save is the user's, and what
 * it held before is not: a colleague may put that back.
 */
export async function noteSaved(dialog: AnyDialog, reading: Promise<object | undefined>): Promise<void> {
  const stored: Values = { ...(await quietly(reading)) }
  if (Object.keys(stored).length) known.set(dialog, [stored])
}

/** Whether the user would rather have his own than what somebody else has stored meanwhile. */
export const agreesToReplace = () =>
  confirmed({
    icon: 'warning',
    title: 'Запись изменил кто-то ещё',
    text: 'Пока форма была открыта, на сервере записали другое. Сохранение заменит это.',
    yes: 'Заменить',
    no: 'Вернуться',
    danger: true,
  })
