/** The browser extension that works beside the client: it raises page events, and takes messages by its id. */
export interface ExtensionEvent {
  action: string
  [field: string]: unknown
}

interface Messaging {
  sendMessage?(extension: string, message: object, answer: (reply: unknown) => void): void
}

declare global {
  interface Window {
    chrome?: { runtime?: Messaging }
  }
}

export const followExtension = (act: (event: ExtensionEvent) => void) =>
  document.addEventListener('KorvimExtension', (event) => {
    const detail: ExtensionEvent | undefined = event instanceof CustomEvent ? event.detail : undefined
    if (typeof detail?.action === 'string') act(detail)
  })

/** False when the browser offers no way to reach extensions. */
export function sendToExtension(id: string, message: object, answer: (reply: unknown) => void): boolean {
  const messaging = window.chrome?.runtime
  if (!messaging?.sendMessage) return false
  messaging.sendMessage(id, message, answer)
  return true
}
