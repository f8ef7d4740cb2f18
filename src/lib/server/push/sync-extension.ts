import { outside } from '../../config.ts'
import { type ExtensionEvent, followExtension, sendToExtension } from '../../device/extension.ts'

// A method type, so that a handler may declare the fields of its own events.
type ExtensionHandler = { act(event: ExtensionEvent): unknown }['act']

/** The sync extension's id once it has announced itself, and the handlers of its events; modules add theirs. */
export const extension: { id: string; [action: string]: string | ExtensionHandler } = {
  id: '',

  /** Only the extension named in `config.js` is trusted. */
  init({ id }: ExtensionEvent & { id?: string }) {
    if (id && id === outside('syncExtension')) extension.id = id
  },
}

followExtension((event) => {
  const act = Object.hasOwn(extension, event.action) ? extension[event.action] : undefined
  if (typeof act === 'function') act(event)
})

export function toExten(message: object, answer: (reply: unknown) => void = () => {}): void {
  if (!extension.id) console.error('Не найдено расширение Korvim Sync!')
  else if (!sendToExtension(extension.id, message, answer)) console.error('Не найдено расширение Korvim Sync')
}
