import { preference } from '#lib/preference.ts'

/** The caller's voice, and the ring and end signals. */
export type Player = 'speak' | 'notification'
export type Device = Player | 'mic'

interface PhoneSettings {
  /** From 0 to 100. */
  volume: Record<Device, number>
  device: Record<Device, string>
}

const stored = preference<Partial<PhoneSettings>>('ipPhoneSettings', 'browser', {})
const { volume, device } = stored.get()

export const settings: PhoneSettings = {
  volume: { mic: 100, speak: 100, notification: 100, ...volume },
  device: { mic: 'default', speak: 'default', notification: 'default', ...device },
}

export const saveSettings = () => stored.set(settings)

/** Set while the user wants no calls. */
export const disconnected = preference('ATS_Disconnected', 'browser', 0)
