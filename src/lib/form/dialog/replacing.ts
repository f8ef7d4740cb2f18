import { confirmed } from '../../dialog/question.ts'
import { quietly } from '../../server/request.ts'
import type { AnyDialog } from './dialog.ts'

const text = (value: unknown) => String(value ?? '')

/** Asks before a save takes back what somebody else has stored since the dialog was opened. */
export async function mayReplace(dialog: AnyDialog, reading: Promise<object | undefined>): Promise<boolean> {
  const shown = new Map<string, unknown>(Object.entries(dialog.record ?? {}))
  const isChanged = Object.entries((await quietly(reading)) ?? {}).some(
    ([name, value]) => text(value) !== text(shown.get(name)) && dialog.field(name)?.disabled === false,
  )
  return (
    !isChanged ||
    confirmed({
      icon: 'warning',
      title: 'Запись изменил кто-то ещё',
      text: 'Пока форма была открыта, на сервере записали другое. Сохранение заменит это.',
      yes: 'Заменить',
      no: 'Вернуться',
      danger: true,
    })
  )
}
