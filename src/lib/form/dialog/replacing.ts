import { confirmed } from '../../dialog/question.ts'
import { quietly } from '../../server/request.ts'
import { takesBack } from '../taking-back.ts'
import type { Values } from '../values.ts'
import type { AnyDialog } from './dialog.ts'

/** Asks before a save takes back what somebody else has stored since the dialog was opened. */
export async function mayReplace(dialog: AnyDialog, reading: Promise<object | undefined>): Promise<boolean> {
  const stored = Object.entries((await quietly(reading)) ?? {})
  const filled: Values = { ...dialog.record }
  const replaced = stored.filter(
    ([name, value]) => !dialog.field(name)?.disabled && takesBack(dialog, name, value, filled[name]),
  )
  if (!replaced.length) return true
  const isAgreed = await confirmed({
    icon: 'warning',
    title: 'Запись изменил кто-то ещё',
    text: 'Пока форма была открыта, на сервере записали другое. Сохранение заменит это.',
    yes: 'Заменить',
    no: 'Вернуться',
    danger: true,
  })
  // Should the server refuse the save, the next one needn't ask about the same change.
  if (isAgreed) Object.assign(dialog.record ?? {}, Object.fromEntries(replaced))
  return isAgreed
}
