/*
 * Shows one row per safety device, where its certificate number, maker and model are typed and two
 * matches are ticked. The rows are keyed by the device's number, which is its place in
 * `deviceNames` plus 1. Every edit goes through `set`, which merges a few values into the stored
 * device. A certificate picked from the suggestions fills in several fields at once, and a change
 * of the lift's drive, door, `ystart` or `has_lp` passes through `followLift`.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { ref } from 'lit-html/directives/ref.js'
import { fromDB } from '#lib/text/dates.ts'
import { suggestTips, type Tip } from '#lib/widgets/suggest/tips.ts'
import { demo } from '../../auto-fill.ts'
import {
  completeDevices,
  deviceNames,
  followLift,
  makerOf,
  type SafetyDevice,
} from '../../document/assessment/devices.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { hasChanged, protocols } from '../../record.ts'
import { table } from '../table.ts'
import { tickLine } from './controls.ts'

const textOf = (sent: unknown) => String(sent ?? '')

/**
 * Either end may be missing and is then left out; with neither, just the first word remains.
 */
const validity = (from: unknown, to: unknown) =>
  `Действует ${from ? `с ${fromDB(String(from))}` : ''} ${to ? `по ${fromDB(String(to))}` : ''}`

/**
 * A `checkDate` that is set turns the line red with a cross; without one it is green with a tick.
 */
const certificateLook = ({ number, productFullName, manufacterName, date, endDate, checkDate }: Tip) =>
  html`<b>${number}</b>
    <small class="choice-hint">${productFullName}</small>
    <small class="choice-hint">${manufacterName}</small>
    <small class="d-block ${checkDate ? 'text-danger' : 'text-success'}">
      <i class="fas ${checkDate ? 'fa-xmark' : 'fa-check'}" aria-hidden="true"></i> ${validity(date, endDate)}
    </small>`

/**
 * The keys are also the fields of the device that can be typed; `text` takes its allowed keys from
 * here.
 */
const placeholders = { s: 'Номер сертификата соответствия', f: 'Изготовитель', m: 'Модель' }

/**
 * Spread over a device when its number is typed by hand, so that the name and dates of an earlier
 * certificate don't stay beside a different number.
 */
const noCertificate = { sc: '', ss: '', se: '' }

/** The identification of the safety devices. */
export default (protocol: OpenProtocol) => {
  // Replaces the device by a copy with the new values, so its other fields survive. Values for
  // device 3 leave devices 1 and 2 alone.
  const set = (number: number, values: Partial<SafetyDevice>) =>
    protocol.change(({ devcheck = {} }) =>
      Object.assign(devcheck, { [number]: { ...devcheck[number], ...values } }),
    )

  // The number is stored in any case. Without a manufacturer the function stops there, and the
  // maker and certificate details stay as they were.
  function takeCertificate(number: number, certificate: Tip): void {
    const { value, manufacterName, productOrig, productFullName, date, endDate } = certificate
    set(number, { s: value })
    if (!manufacterName) return
    const f = makerOf(textOf(manufacterName), textOf(productOrig))
    set(number, { f, sc: textOf(productFullName), ss: textOf(date), se: textOf(endDate) })
  }

  // One function for each input, the same at every redraw.
  const suggestions = deviceNames.map((_, place) => (input: Element | undefined) => {
    // lit calls a ref with undefined when the input goes away, for example when the device is
    // ticked as not applicable. There is nothing to attach to then.
    if (!(input instanceof HTMLInputElement)) return
    suggestTips(input, {
      path: `${protocols}/mods/fsaCertificates`,
      fields: { pid: protocol.id },
      valueField: 'number',
      none: 'Не найдено',
      look: certificateLook,
      // Places count from 0 and devices from 1, so the input at place 0 belongs to device 1.
      picked: (certificate) => takeCertificate(place + 1, certificate),
    })
  })

  function cells(device: Partial<SafetyDevice>, name: string, number: number) {
    const text = (key: keyof typeof placeholders) => {
      const type = ({ target }: { target: HTMLInputElement }) =>
        set(number, { [key]: target.value, ...(key === 's' && noCertificate) })
      // Only the certificate number gets suggestions; the other two inputs pass undefined to
      // `ref`. `live` compares with the input's current content, which typing has changed since
      // the last render.
      return html`<input class="form-control" name="tab-4-${key}-${number}" autocomplete="off"
        placeholder=${placeholders[key]} aria-label="${name}: ${placeholders[key]}"
        ${ref(key === 's' ? suggestions[number - 1] : undefined)} .value=${live(device[key] ?? '')} @input=${type} />`
    }
    // Stored as 1 or 0, not as a boolean. Reading through `Number` accepts the string '1' as well.
    const tick = (key: 'p' | 'l', label: string) =>
      html`<td class="device-tick" data-label=${label}>
        ${tickLine(`tab-4-${key}-${number}`, 'Соотв.', Number(device[key]) === 1, (isTicked) => set(number, { [key]: Number(isTicked) }))}
      </td>`
    const { sc, ss, se } = device
    return html`<td>
        <div class="device-designation">
          <div>${text('s')}${sc ? html`<small class="text-secondary">${sc}. ${validity(ss, se)}</small>` : nothing}</div>
          ${text('f')} ${text('m')}
        </div>
      </td>
      ${tick('p', 'в паспорте')} ${tick('l', 'в сертификате соответствия на лифт')}`
  }

  function row(device: Partial<SafetyDevice>, name: string, number: number) {
    const isExcluded = Number(device.n) === 1
    // Sets only the mark. The typed values stay in the device, so removing the tick brings them
    // back.
    const exclude = (isTicked: boolean) => set(number, { n: Number(isTicked) })
    return html`<tr>
      <td class="check-number">${number}.</td>
      <td class="device-name">${name}${tickLine(`tab-4-n-${number}`, 'Не применимо', isExcluded, exclude)}</td>
      ${isExcluded ? html`<td colspan="3" class="not-applicable">Не применимо</td>` : cells(device, name, number)}
    </tr>`
  }

  return table(protocol, {
    key: 'devcheck',
    fresh: () => ({}),
    rowName: (row) => deviceNames[Number(row) - 1],
    complete: (devices) => completeDevices(devices, protocol.record, demo('auto_controltab')),
    // Fits the copied devices to this lift by `has_lp` alone. No third argument is passed, so no
    // change of drive or door is reported here.
    copied(_own, source) {
      // The drive may be copied, too.
      followLift(source, { has_lp: protocol.record.has_lp })
      return source
    },
    follows: ['maindrive', 'door', 'ystart', 'has_lp'],
    // The third argument tells whether the drive, the door or `ystart` differs. A change of
    // `has_lp` alone also leads here, but is not counted in it.
    follow: ({ devcheck = {} }, now, before) =>
      followLift(devcheck, now, hasChanged(now, before, 'maindrive', 'door', 'ystart')),
    // A device with nothing stored yet is drawn from an empty object, so every name in
    // `deviceNames` has its row from the start.
    view: (devices) => html`<table class="table check-table device-table" data-table="devcheck">
      <thead>
        <tr>
          <th rowspan="2" class="check-number">№</th>
          <th rowspan="2">Наименование устройства</th>
          <th rowspan="2">Обозначение (модель, изготовитель), указанное на устройстве безопасности</th>
          <th colspan="2">Соответствие обозначения, указанного на устройстве данным, указанным</th>
        </tr>
        <tr><th>в паспорте</th><th>в сертификате соответствия на лифт</th></tr>
      </thead>
      <tbody>${deviceNames.map((name, place) => row(devices[place + 1] ?? {}, name, place + 1))}</tbody>
    </table>`,
  })
}
