/*
 * Draws the phase-zero table, either for one breaker with all three phases in row 1 or for three
 * fuses with one phase each; the key `2` in the rows tells which. Inputs, the characteristic's
 * select and the device list all write through `set`, which recomputes the whole row. Drawing then
 * turns the trip current and the ratios into verdicts, and `changeType` replaces all rows when the
 * kind of device changes.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { confirmed } from '#lib/dialog/question.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { table } from '../../table.ts'
import { Inputs } from '../inputs.ts'
import { type Column, measurementTable } from '../measurement-table.ts'
import { withComma } from '../readings.ts'
import { type Device, deviceSuggestions } from './devices.ts'
import {
  calcRas,
  characteristicOf,
  checkRZclass,
  computed,
  copiedDevices,
  defset,
  layoutOf,
  ofDevice,
  type Phase,
  type Protection,
  phases,
  ratioVerdict,
  rowOf,
  tripFactors,
  type Verdict,
  voltageVerdict,
  withReading,
} from './phase-zero.ts'

type Rows = Record<string, Protection>

declare module '../../../document/document.ts' {
  interface TestDocument {
    /** The phase-zero loop: row 1 for a breaker, rows 1 to 3 for the fuses of the three phases. */
    overcurrent?: Rows
  }
}

const columns: Column[] = [
  { heading: 'п/п', kind: 'number' },
  { heading: 'Проверяемый участок цепи, место установки аппарата защиты', kind: 'name' },
  {
    heading: html`Аппарат защиты от сверхтока<br />Номин. ток In<br />(A)`,
    label: 'Номин. ток In (A)',
    kind: 'wide',
  },
  { heading: 'Измеренное значение сопротивления цепи "фаза-нуль" (ОМ)', kind: 'wide' },
  { heading: 'Измеренное (расчетное) значение тока однофазного замыкания, (А)', kind: 'wide' },
]

/**
 * A row fresh from `defset` has only zeros and empty texts, so it counts as empty; a single name,
 * reading or `ch` makes the table filled.
 */
const isFilledIn = (rows: Rows = {}) => Object.values(rows).some((row) => Object.values(row).some(Boolean))

const phaseLabels = { a: 'A-L1: ', b: 'B-L2: ', c: 'C-L3: ' }
const readingNames = { z: 'сопротивление цепи', v: 'напряжение', r: 'ток замыкания' }

const signs = {
  passed: ['fa-check', 'В норме'],
  warning: ['fa-triangle-exclamation', 'Малый запас'],
  failed: ['fa-xmark', 'Не соответствует'],
}

/**
 * Without a verdict both `icon` and `hint` are undefined, so the text stands alone and the icon's
 * element gets neither role nor label.
 */
function judged(dt: string, text: string, verdict: Verdict | undefined) {
  const [icon, hint] = verdict ? signs[verdict] : []
  return html`<span class="judged" dt=${dt} data-verdict=${verdict ?? nothing} title=${hint ?? nothing}>${text}<i
    class="fas fa-fw ${icon ?? ''}" role=${hint ? 'img' : nothing} aria-label=${hint ?? nothing}></i></span>`
}

/**
 * The dashes depend on the verdict and not on the number: a ratio that rounds to 0 is still
 * printed and fails, while one that can't be computed shows as `--`.
 */
function ratio(row: Protection, dt: 'tr' | 'emr', label: string) {
  const verdict = ratioVerdict(row, dt)
  return html`<div>${label}${judged(dt, verdict ? withComma(row[dt]) : '--', verdict)}</div>`
}

/** The phase-zero loop against the protective device. */
export default (protocol: OpenProtocol) => {
  const inputs = new Inputs(protocol, 'overcurrent')
  /** The device that was picked from the server's list; its nominal currents are offered. */
  let picked: Device | undefined

  // Call it inside `protocol.change`, with the table already in the document. A missing row is
  // completed by `calcRas`, which also overwrites `min`, `tr` and `emr`: setting `nt` to 16 on a C
  // device gives a `min` of 160.
  function set(did: number, fields: Partial<Protection>): void {
    const rows = protocol.document.overcurrent!
    rows[did] = calcRas({ ...rows[did], ...fields })
  }

  // Made once for each open protocol, because `ref` calls its function again whenever it gets a
  // different one. `picked` is set before the change, so that drawing the changed row can already
  // offer the device's currents.
  const suggestDevices = deviceSuggestions(protocol.id, (device) => {
    picked = device
    protocol.change(() => set(1, ofDevice(rowOf(protocol.document.overcurrent?.[1]), device)))
  })

  async function changeType(hasFuses: boolean): Promise<void> {
    const question = {
      title: hasFuses ? 'Здесь автомат?' : 'Здесь предохранители?',
      text: 'Аппарат защиты и все измерения этой таблицы будут удалены.',
      yes: 'Сменить',
      no: 'Отмена',
      danger: true,
    }
    // An empty table switches without a question; a filled one stays as it is unless the answer is
    // yes.
    if (isFilledIn(protocol.document.overcurrent) && !(await protocol.visit.keep(confirmed(question)))) return
    protocol.change((document) => {
      // `hasFuses` tells what the table was before the switch. The rows are replaced and not just
      // emptied, because a remaining key `2` would still mean fuses.
      document.overcurrent = hasFuses ? { 1: defset() } : { 1: defset(), 2: defset(), 3: defset() }
    })
  }

  /** `own` is a fuse's one phase. */
  function line(stored: Protection | undefined, did: number, own?: Phase) {
    // A finished protocol shows its values as they were stored. Otherwise they are recomputed for
    // display, in a new object that leaves the document alone.
    const row = protocol.isFinished ? rowOf(stored) : calcRas(stored)
    const measured = own ? [own] : phases
    const reading = (phase: Phase, kind: keyof typeof readingNames) => {
      const [field, current] = [`${phase}${kind}`, `${phase}r`] as const
      return inputs.number({
        did,
        dt: field,
        label: phaseLabels[phase] + readingNames[kind],
        value: row[field] || undefined,
        // `Inputs` keeps the cell from before the first keystroke, so `row` here stays the old one
        // while a number is typed. Take a typed current of 550 with no loop and no voltage: at
        // `0.4` the loop is new and 550 stays. If the next digit of `0.44` started from 0.4,
        // `withReading` would see an edited loop and empty the current.
        store(value = 0) {
          // These two as before the first digit. The others may have been changed on another page since.
          const before = { [field]: row[field], [current]: row[current] }
          const now = rowOf(protocol.document.overcurrent?.[did])
          set(did, withReading({ ...now, ...before }, phase, kind, value))
        },
      })
    }
    const name = {
      did,
      dt: 'to',
      label: 'Аппарат защиты',
      value: row.to,
      store: (to: string) => set(did, { to }),
    }
    const device = own
      ? html`Предохранитель ${inputs.text(name)}`
      : html`Автомат силовой ${inputs.text({ ...name, ready: suggestDevices })}`
    // A nominal current of 0 is drawn as an empty input. It also makes `min` 0, which takes away
    // the verdicts on the currents and both ratios.
    const nominal = html`<div class="reading-line">
        ${own ? nothing : characteristic(row)}
        ${inputs.number({ did, dt: 'nt', label: 'Номинальный ток', value: row.nt || undefined, store: (nt = 0) => set(did, { nt }) })}
      </div>
      ${own ? nothing : offers(row)}`
    const loops = measured.map(
      (phase) => html`<div class="reading-line">
        <span>${phaseLabels[phase]}</span>${reading(phase, 'z')}
        ${judged(`${phase}v`, ' Напр.', voltageVerdict(row[`${phase}v`]))}${reading(phase, 'v')}
      </div>`,
    )
    // Each phase is judged by its own current, while the ratios below use the smallest. With a
    // `min` of 160, a current of 550 passes and one of 170 fails, because its margin is only 6.25
    // percent.
    const currents = measured.map(
      (phase) => html`<div class="reading-line">
        ${judged(`${phase}r`, phaseLabels[phase], checkRZclass(row[`${phase}r`], row.min))}${reading(phase, 'r')}
      </div>`,
    )
    // A fuse gets only the ratio to its nominal current; the trip current and the ratio to it are
    // shown for a breaker.
    const results = html`${currents}
      ${own ? nothing : html`<div title="Мин. доп. ток срабатывания расцепителя (A)">Мин.ток.расц: <span dt="min">${row.min || '--'}</span></div>`}
      ${ratio(row, 'tr', 'Тепл.расц.: ')} ${own ? nothing : ratio(row, 'emr', 'Эл.Магн.Расц.: ')}`
    return { did, cells: [did, device, nominal, loops, results] }
  }

  function characteristic({ tp }: Protection) {
    const choose = ({ target }: { target: HTMLSelectElement }) =>
      protocol.change(() => set(1, { tp: target.value }))
    // A stored text that is no known letter selects the empty option, shown as МД. `live` compares
    // with the option's real state, which the user's choice changes without a redraw.
    return html`<select class="form-select select-picker" did="1" dt="tp" aria-label="Тип расцепителя" @change=${choose}>
      ${['', ...Object.keys(tripFactors)].map(
        (value) =>
          html`<option value=${value} .selected=${live(value === characteristicOf(tp))}> ${value || 'МД'} </option>`,
      )}
    </select>`
  }

  /** A device that comes in several sizes leaves the choice to the user. */
  function offers({ to, nt }: Protection) {
    // The offers belong to the picked name, so they vanish as soon as the stored name differs.
    // `picked` isn't part of the document, so a newly opened protocol has no offers until a device
    // is picked.
    if (picked?.value !== to || picked.tr.length < 2) return nothing
    const choose = (current: number) => protocol.change(() => set(1, { nt: current }))
    return html`<div class="device-offers" role="group" aria-label="Номинальные токи аппарата">
      ${picked.tr.map(
        (
          current,
        ) => html`<button type="button" class="btn btn-sm ${current === nt ? 'btn-primary' : 'btn-secondary'}"
          aria-pressed=${current === nt} @click=${() => choose(current)}>${withComma(current)}</button>`,
      )}
    </div>`
  }

  return table(protocol, {
    key: 'overcurrent',
    // A new table starts as a breaker, since it has no key `2`.
    fresh: () => ({ 1: defset() }),
    layout: layoutOf,
    computed,
    copied: copiedDevices,
    view(rows) {
      const hasFuses = '2' in rows
      // A fuse's row number fixes its phase: row 2 is drawn with phase b and stores its readings
      // in `bz`, `bv` and `br`. The other phases of that row stay 0 in a new table, and `calcRas`
      // leaves zeros out of the smallest current.
      const lines = hasFuses
        ? phases.map((phase, place) => line(rows[place + 1], place + 1, phase))
        : [line(rows[1], 1)]
      return html`${measurementTable({ name: 'overcurrent', columns, rows: lines })}
        <button type="button" id="ChangeOverCurrTP" class="btn btn-secondary mt-3" title="Значения таблицы будут очищены" @click=${() => changeType(hasFuses)}>
          <i class="fas fa-right-left" aria-hidden="true"></i>
          <span>${hasFuses ? 'Здесь Автомат' : 'Здесь Предохранители'}</span>
        </button>`
    },
  })
}
