import { assetAddress, GConf } from '#lib/config.ts'
import { type Player, settings } from './settings.ts'

export const log = (...line: unknown[]) => GConf.debug && console.log(...line)

const players = new Map<HTMLAudioElement, Player>()

/** Sets the volume and the device of every player; a device that can't be used falls back to the default. */
export const applySettings = () =>
  Promise.all(
    [...players].map(async ([audio, kind]) => {
      audio.volume = Math.min(Math.max(Number(settings.volume[kind]) / 100 || 0, 0), 1)
      const device = settings.device[kind] === 'default' ? '' : settings.device[kind]
      if (!audio.setSinkId || audio.sinkId === device) return
      await audio.setSinkId(device).catch((failure) => {
        if (kind === 'speak') log('Play Speak Error', failure)
        return audio.setSinkId('').catch(log)
      })
    }),
  )

/** Starts a player; returns the function that stops it. */
function play(audio: HTMLAudioElement, kind: Player): () => void {
  const stop = () => {
    players.delete(audio)
    audio.pause()
    audio.remove()
  }
  players.set(audio, kind)
  audio.dataset.player = kind
  audio.addEventListener('ended', stop)
  document.body.append(audio)
  applySettings()
    .then(() => (players.has(audio) ? audio.play() : undefined))
    .catch(log)
  return stop
}

export const playSong = (file: string, loop = false) =>
  play(Object.assign(new Audio(assetAddress(`sounds/${file}`)), { loop }), 'notification')

export const playVoice = (srcObject: MediaStream) => play(Object.assign(new Audio(), { srcObject }), 'speak')
