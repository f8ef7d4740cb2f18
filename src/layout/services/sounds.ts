import { assetAddress } from '../../lib/config.ts'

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

export const play = (name: keyof typeof sounds) =>
  sounds[name].play().catch(() => console.warn('Невозможно проиграть звук уведомления'))
