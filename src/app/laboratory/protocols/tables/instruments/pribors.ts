/*
 * Offers the measuring instruments for the day of the tests as tick boxes and checks the choice
 * against operating conditions. `load` fetches the list, presets the choice if it has none of the
 * offered instruments, and then looks up chosen ones held elsewhere. `main` derives from the ticks
 * which ambient values are allowed and draws the panel, and `test` stops with a problem when the
 * choice is insufficient. They share `state`, the two lists and the `loading` promise, so `load`
 * has to run before `test`.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { tell } from '#lib/dialog/question.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { inventoryNumber } from '../../../settings/flags.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type Problem, table } from '../table.ts'
import {
  brokenLimits,
  defaultChoice,
  hasPressureLimit,
  type Instrument,
  type Kit,
  type Quantity,
  testVerif,
} from './rules.ts'
import '../checks.css'
import './instruments.css'

/**
 * By instrument id. An offered instrument that isn't ticked is stored as false, which tells it
 * from one that was never offered.
 */
type Choice = Record<string, boolean>

const noInstruments = 'Нет информации о средствах измерения'

/** The measuring instruments that were used. */
export default (protocol: OpenProtocol, kit: () => Kit) => {
  /** Those that the tester held on the day of the tests; only their limits are checked. */
  let priborsList: Instrument[] = []
  /** Those of an earlier choice that are placed elsewhere now. */
  let others: Instrument[] = []
  let state: 'loading' | 'loaded' | 'failed' = 'loading'
  // Kept so that `test` can wait for a request already under way instead of starting another.
  let loading: Promise<void>
  let showsPressure = false

  async function fetchInstruments(place: string, request: Fields): Promise<Instrument[]> {
    const fields = { ...request, date: protocol.record.tdate }
    const reply = await protocol.visit.latest(
      place,
      post<{ count?: number; res?: Instrument[] }>('dashboard/data/siplace', fields),
    )
    // A count that is 0 or missing gives an empty list. `Object.values` accepts the rows as an
    // array or as an object with keys.
    return Number(reply?.count) > 0 ? Object.values(reply.res ?? []) : []
  }

  function load(): Promise<void> {
    state = 'loading'
    protocol.redraw()
    // `loadOffered` sets 'loaded' once the list has arrived, so a state still at 'loading' here
    // means that the request failed.
    loading = loadOffered().finally(() => {
      if (state === 'loading') state = 'failed'
      protocol.redraw()
    })
    return loading
  }

  async function loadOffered(): Promise<void> {
    priborsList = await fetchInstruments('instruments', { place: protocol.record.sip })
    others = []
    state = 'loaded'
    if (!priborsList.length && !protocol.isFinished) tell('error', 'Ошибка!', noInstruments)
    const choice = protocol.blockOf('pribors')
    // With 4 and 7 offered, a choice of `{ 2: true }` counts as new and gets the defaults, while
    // `{ 4: false }` counts as made and keeps its marks.
    const isNewChoice = !priborsList.some(({ id }) => id in choice)
    protocol.adapt(() => {
      if (isNewChoice) Object.assign(choice, defaultChoice(priborsList, kit(), protocol.record.tdate))
      // Fills in offered instruments that have no mark or a null one; true and false are left
      // alone.
      for (const { id } of priborsList) choice[id] ??= false
    })
    // Keys of an object are text, so a numeric id has to be converted before comparing.
    const isOffered = (id: string) => priborsList.some((one) => String(one.id) === id)
    // The gaps of an older choice that was stored as a list are null.
    loadOthers(Object.keys(choice).filter((id) => !isOffered(id) && choice[id] !== null))
  }

  // `loadOffered` doesn't wait for this, so the main list shows first and this one needs a redraw
  // of its own.
  async function loadOthers(mids: string[]): Promise<void> {
    if (!mids.length) return
    others = await fetchInstruments('other instruments', { mids })
    protocol.redraw()
  }

  const chosen = (choice: Choice) => priborsList.filter(({ id }) => choice[id])

  const environment = (choice: Choice) => chosen(choice).flatMap((one) => brokenLimits(one, protocol.record))

  function item(choice: Choice, instrument: Instrument, isOffered: boolean) {
    const { id, invn, title, model, lab, dver, dend } = instrument
    const warning = testVerif(protocol.record.tdate, instrument) ? '' : 'СРОК ПОВЕРКИ! '
    // One hint is shown even if several limits are broken. `brokenLimits` goes through pressure,
    // temperature and humidity in turn, so the last one wins: humidity over temperature,
    // temperature over pressure.
    const broken = isOffered && choice[id] ? brokenLimits(instrument, protocol.record).at(-1) : undefined
    const tooltip = `${warning}Поверено ${lab ?? ''} от ${fromDB(dver) ?? ''}. Действует по ${fromDB(dend) ?? ''}`
    // `live` compares with the actual box, which a click has already switched, and not with the
    // value drawn last.
    return html`<li class=${isOffered ? '' : 'is-elsewhere'} title=${tooltip}>
      <label class="tick-line">
        <input type="checkbox" class="form-check-input" name="pribors" value=${id} .checked=${live(Boolean(choice[id]))}
          @change=${() => protocol.change(() => Object.assign(choice, { [id]: !choice[id] }))} />
        <span>
          ${inventoryNumber(invn)}: ${title} ${model}
          ${warning ? html`<span class="badge text-bg-danger">${warning}</span>` : nothing}
          ${broken ? html`<small class="text-danger"><i class="fas fa-triangle-exclamation" aria-hidden="true"></i> ${broken.hint}</small>` : nothing}
        </span>
      </label>
    </li>`
  }

  function list(choice: Choice) {
    if (state === 'loading') return loadingState
    if (state === 'failed') return failedState('Не удалось загрузить средства измерения', load)
    if (!priborsList.length && !others.length) return emptyState(noInstruments)
    return html`<ul class="info-list instrument-list">
      ${priborsList.map((one) => item(choice, one, true))}
      ${others.length ? html`<li class="instrument-separator">--- Не закрепленные СИ: ---</li>` : nothing}
      ${others.map((one) => item(choice, one, false))}
    </ul>`
  }

  function main(choice: Choice) {
    const broken = environment(choice)
    const allows = (quantity: Quantity) => !broken.some((limit) => limit.quantity === quantity)
    // Once true it stays true while this table exists, so unticking the instrument doesn't take
    // the pressure field away again.
    showsPressure ||= chosen(choice).some(hasPressureLimit)
    return {
      showsPressure,
      ambient: priborsList.length
        ? { temp: allows('temp'), hum: allows('hum'), pressure: allows('pressure') }
        : {},
      panels: panel(
        { id: 'UseListSI', title: 'Средства измерения', icon: 'fas fa-ruler-combined' },
        list(choice),
      ),
    }
  }

  // A failed list is requested again here; otherwise the promise of the last load is awaited.
  async function test(choice: Choice): Promise<Problem | undefined> {
    // Without the list the limits can't be checked.
    await (state === 'failed' ? load() : loading)
    // Ticked instruments held elsewhere count towards the minimum, although their limits aren't
    // checked.
    const count = Object.values(choice).filter(Boolean).length
    // A required number of 0 or none in the record falls back to the kit: '3' gives 3, and ''
    // gives `kit().min`.
    const least = Number(protocol.record.rk_si) || kit().min
    const title = 'Проблема с приборами'
    if (!count) return { title, text: 'Выберите средства измерения ' }
    if (count < least) return { title, text: `Минимальное количество средств измерения: ${least}` }
    if (environment(choice).length)
      return {
        title: 'Условия эксплуатации СИ!',
        text: 'Некоторые приборы ЗАПРЕЩЕНО эксплуатировать при текущих условиях',
      }
  }

  return table(protocol, {
    key: 'pribors',
    fresh: () => ({}),
    start: load,
    main,
    test,
  })
}
