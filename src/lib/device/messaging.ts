import { outside } from '../config.ts'

/** A message of the push service. The data part's keys hold over those of the notification part. */
export interface CloudMessage {
  id: string
  notification?: Record<string, string>
  data?: Record<string, string>
}

let registration: ServiceWorkerRegistration | undefined

/** Sets up push messages, where the browser and the deployment offer them. */
export async function startMessaging(act: (message: CloudMessage) => void): Promise<boolean> {
  if (!outside('pushKey') || !('serviceWorker' in navigator) || !('Notification' in window)) return false
  registration = await navigator.serviceWorker.register('/push-worker.js')
  navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<{ pushed?: CloudMessage }>) => {
    if (data?.pushed) act(data.pushed)
  })
  return true
}

export const mayNotify = async () => (await Notification.requestPermission()) === 'granted'

/** What the server needs to reach this browser: its subscription, as Base64 of the JSON text. */
export async function pushToken(): Promise<string | undefined> {
  if (!registration) return undefined
  await navigator.serviceWorker.ready
  const subscription = await registration.pushManager.subscribe({
    userVisibleOnly: true,
    applicationServerKey: outside('pushKey'),
  })
  return btoa(JSON.stringify(subscription))
}

/** Shows a notification of the system, which stays until its user closes it. */
export function showNotification(title: string, fields: Record<string, string>): void {
  const { body, icon, image } = fields
  const options = { body, icon, image, data: fields, requireInteraction: true }
  try {
    new Notification(title, options)
  } catch {
    registration?.showNotification(title, options)
  }
}
