/*
 * Receives push messages. While a window is visible, the windows decide among themselves which one shows the message.
 */

const windows = () => clients.matchAll({ type: 'window', includeUncontrolled: true })

async function take(message) {
  const open = await windows()
  if (open.some((one) => one.visibilityState === 'visible')) {
    // The id is made once, so all windows get the same one. An `id` in the message itself would
    // replace it, as the message is spread later.
    const pushed = { id: crypto.randomUUID(), ...message }
    for (const one of open) one.postMessage({ pushed })
    return
  }
  // Fields of `data` win over those of `notification`. The merged set is also stored as the
  // notification's own data, where the click handler looks for `click_action`.
  const fields = { ...message.notification, ...message.data }
  await registration.showNotification(fields.title ?? '', { ...fields, data: fields })
}

async function open(address) {
  const shown = (await windows()).find((one) => one.url === address)
  await (shown ? shown.focus() : clients.openWindow(address))
}

addEventListener('push', (event) => {
  const message = event.data?.json()
  if (message) event.waitUntil(take(message))
})

addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(open(event.notification.data?.click_action || '/'))
})
