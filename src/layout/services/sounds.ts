import { assetAddress } from '#lib/config.ts'

const sound = (file: string) => {
  const audio = new Audio(assetAddress(`sounds/${file}`))
  audio.preload = 'none'
  return audio
}

/** Each file is loaded when it is first played. */
export const sounds = {
  notification: sound('newRequest.ogg'),
  warning: sound('siren.ogg'),
  message: sound('incomingMessage.ogg'),
}
sounds.message.id = 'audio_incoming_message'

/** Plays a sound from its start, also one that is still sounding; false when the browser refuses. */
export async function play(name: keyof typeof sounds): Promise<boolean> {
  try {
    sounds[name].currentTime = 0
    await sounds[name].play()
    return true
  } catch {
    console.warn('Невозможно проиграть звук уведомления')
    return false
  }
}
