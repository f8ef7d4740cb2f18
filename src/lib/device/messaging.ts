import { outside } from '../config.ts'
import { loadScript } from './script.ts'

/** A message of the push service. Its data part overrides the notification part. */
export interface CloudMessage {
  id: string
  notification?: Record<string, string>
  data?: Record<string, string>
}

/**
 * What brings messages to this browser while the client is closed. A deployment may have its own: the script that it
 * names as `pushLibrary` sets it as `window.pushService`.
 */
export interface PushService {
  /** Starts the service, which passes on messages while a window is open. */
  start(act: (message: CloudMessage) => void): Promise<unknown>
  /** The text by which the server reaches this browser. */
  token(): Promise<string | undefined>
}

declare global {
  interface Window {
    pushService?: PushService
  }
}

/** The browser's own push messages; the token is its subscription, as Base64 of the JSON text. */
const browserPush: PushService = {
  async start(act) {
    await navigator.serviceWorker.register('/push-worker.js')
    navigator.serviceWorker.addEventListener(
      'message',
      ({ data }: MessageEvent<{ pushed?: CloudMessage }>) => {
        if (data?.pushed) act(data.pushed)
      },
    )
  },

  async token() {
    const { pushManager } = await navigator.serviceWorker.ready
    const subscription = await pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: outside('pushKey'),
    })
    return btoa(JSON.stringify(subscription))
  },
}

let service: PushService | undefined

async function configuredService(): Promise<PushService | undefined> {
  const library = outside('pushLibrary')
  if (!library) return outside('pushKey') ? browserPush : undefined
  await loadScript(library)
  return window.pushService
}

/** Sets up push messages, where the browser and the deployment offer them. */
export async function startMessaging(act: (message: CloudMessage) => void): Promise<boolean> {
  if (!('serviceWorker' in navigator) || !('Notification' in window)) return false
  service = await configuredService()
  await service?.start(act)
  return service !== undefined
}

export const mayNotify = async () => (await Notification.requestPermission()) === 'granted'

export const pushToken = async () => service?.token()

/** Shows a notification of the system, which stays until its user closes it. */
export function showNotification(title: string, fields: Record<string, string>): void {
  const { body, icon, image } = fields
  const options = { body, icon, image, data: fields, requireInteraction: true }
  try {
    new Notification(title, options)
  } catch {
    navigator.serviceWorker.ready.then((worker) => worker.showNotification(title, options))
  }
}
