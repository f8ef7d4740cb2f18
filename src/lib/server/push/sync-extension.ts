import { outside } from '../../config.ts'
import { type ExtensionEvent, followExtension, sendToExtension } from '../../device/extension.ts'

// Written as a method, so that a handler may say which fields its own events have.
type ExtensionHandler = { act(event: ExtensionEvent): unknown }['act']

/** The sync extension's id, once it has announced itself, and what its events do; modules add their own. */
export const extension: { id: string; [action: string]: string | ExtensionHandler } = {
  id: '',

  /** Only the extension that the deployment names is trusted. */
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
