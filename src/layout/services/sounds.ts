import { assetAddress } from '../../lib/config.ts'

const sound = (file: string) => {
  const audio = new Audio(assetAddress(`sounds/${file}`))
  audio.preload = 'none'
  return audio
}

/** The sounds of the client by what they tell; each file is loaded when it is first heard. */
export const sounds = {
  notification: sound('newRequest.ogg'),
  warning: sound('siren.ogg'),
  message: sound('incomingMessage.ogg'),
}
sounds.message.id = 'audio_incoming_message'

export const play = (name: keyof typeof sounds) =>
  sounds[name].play().catch(() => console.warn('Невозможно проиграть звук уведомления'))
