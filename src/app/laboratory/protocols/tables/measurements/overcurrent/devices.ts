import { html, nothing } from 'lit-html'
import { suggestTips, type Tip } from '#lib/widgets/suggest/tips.ts'
import { protocols } from '../../../record.ts'

/** A protective device of the server's list. */
export interface Device {
  value: string
  /** The nominal currents and the trip characteristics that it comes with. */
  tr: number[]
  tp: string[]
}

const listIn = (sent: unknown): unknown[] => (Array.isArray(sent) ? sent : [])

const deviceOf = ({ value, tr, tp }: Tip): Device => ({
  value,
  tr: listIn(tr)
    .map(Number)
    .filter((current) => current > 0),
  tp: listIn(tp).map(String),
})

const look = ({ value, tr, tp }: Device) => html`<span class="device-entry">
  <span><b>${value}</b>${tr.length ? html`<small class="choice-hint">Ток: ${tr.join('; ')}</small>` : nothing}</span>
  <span class="text-danger">${tp.join('; ')}</span>
</span>`

/** Returns the function that makes an input offer the server's devices. */
export const deviceSuggestions =
  (pid: number, picked: (device: Device) => void) => (input: Element | undefined) => {
    if (!(input instanceof HTMLInputElement)) return
    suggestTips(input, {
      path: `${protocols}/ProtectionDevices`,
      fields: { pid },
      look: (tip) => look(deviceOf(tip)),
      picked: (tip) => picked(deviceOf(tip)),
    })
  }
