import { type Settings, settingsTab } from '#lib/form/settings.ts'
import type { Embeddable } from '#lib/page/embed.ts'

/** Some of the deployment's settings, each saved as it changes. */
export function systemSettings(options: Omit<Settings, 'path'> & { id: string }): Embeddable {
  const { view, show } = settingsTab({ path: 'system', ...options })
  return { id: options.id, view, enter: show }
}
