/*
 * Offers the microphone, the output devices and the volumes; a choice is written into the shared
 * settings, stored, and applied to the running players at once. listDevices renders the fields
 * into deviceFields, an element that the top bar places in its menu. chosenMicrophone reads the
 * same settings when a call is answered.
 */
import { html, render } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { pageInit } from '#lib/marked.ts'
import { applySettings } from './audio.ts'
import { type Device, type Player, saveSettings, settings } from './settings.ts'

const whenChanged =
  (keep: (value: string) => void) =>
  ({ target }: Event) => {
    keep((target as HTMLInputElement | HTMLSelectElement).value)
    saveSettings()
    applySettings()
  }

const defaultDevice = html`<option value="default">По умолчанию</option>`

/** A browser reveals the names of the devices only once it may use the microphone. */
function deviceSelect(name: Device, label: string, devices: MediaDeviceInfo[]) {
  // Before permission is given deviceId is empty, so the value falls back to default and the label
  // to a number counted from 1.
  const options = devices.map(
    ({ deviceId, label }, index) =>
      html`<option value=${deviceId || 'default'} ?selected=${deviceId === settings.device[name]}>${label || `Устройство ${index + 1}`}</option>`,
  )
  const choose = (value: string) => Object.assign(settings.device, { [name]: value })
  return html`<div>
    <label class="form-label" for="ipParam-${name}">${label}</label>
    <select class="form-select ipParam" id="ipParam-${name}" name=${name} @change=${whenChanged(choose)}>${options.length ? options : defaultDevice}</select>
  </div>`
}

/**
 * The input event fires while the slider moves, so a playing sound follows it. The value arrives
 * as text and is kept as a number.
 */
function volumeSlider(name: Player, label: string) {
  const set = (value: string) => Object.assign(settings.volume, { [name]: Number(value) })
  return html`<input
    type="range"
    class="form-range volumeEdit"
    min="0"
    max="100"
    data-volume=${name}
    title=${label}
    aria-label=${label}
    .value=${String(settings.volume[name])}
    @input=${whenChanged(set)}
  />`
}

/**
 * mediaDevices is absent on an insecure page; that and a failed request both give an empty list.
 */
const allDevices = async () => (await navigator.mediaDevices?.enumerateDevices().catch(() => [])) ?? []

/** Only an exact choice has an effect, and with an unplugged device it would fail the call. */
export async function chosenMicrophone(): Promise<MediaTrackConstraints | true> {
  const { mic } = settings.device
  const isPresent = (await allDevices()).some(
    ({ kind, deviceId }) => kind === 'audioinput' && deviceId === mic,
  )
  return isPresent ? { deviceId: { exact: mic } } : true
}

export const deviceFields = document.createElement('div')
let listed = ''

/** Renders the choice of devices again when the browser's list of them has changed. */
export async function listDevices(): Promise<void> {
  const devices = await allDevices()
  // The whole list is compared as text, so names revealed later count as a change.
  if (listed === JSON.stringify(devices)) return
  listed = JSON.stringify(devices)
  const outputs = devices.filter(({ kind }) => kind === 'audiooutput')
  const inputs = devices.filter(({ kind }) => kind === 'audioinput')
  const fields = html`<div class="phone-devices">
    ${deviceSelect('mic', 'Микрофон', inputs)}
    ${deviceSelect('speak', 'Голос собеседника', outputs)} ${volumeSlider('speak', 'Громкость голоса')}
    ${deviceSelect('notification', 'Звонок', outputs)} ${volumeSlider('notification', 'Громкость звонка')}
  </div>`
  // A new key makes lit build new elements instead of reusing the old ones, so pageInit meets
  // fresh fields.
  render(keyed(listed, fields), deviceFields)
  pageInit(deviceFields)
}
