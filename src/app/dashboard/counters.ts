/*
 * Draws the dashboard's counters and the system message, and redraws them as news arrives during
 * the visit. Indicators and desk counts are merged into state of their own, settings are read
 * afresh from `data`, and each arrival ends in `draw`. The listeners are set before the first
 * load, so that what arrives during it isn't missed.
 */
import { html, nothing, render } from 'lit-html'
import { badgeChange } from '#lib/data/badges.ts'
import { indicatorsArrived, loadIndicators } from '#lib/data/informer.ts'
import { data, settingsTaken } from '#lib/data/settings.ts'
import { RequestFailure } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { deskCounted } from './panels/desk.ts'
import { type DeskCounts, deskTilesOf, type StartIndicators, type Tile, tilesOf } from './tiles.ts'

/**
 * `nothing` leaves an attribute out, so a tile without `opens` is an anchor that leads nowhere.
 */
const tile = ({ ids, caption, value, icon, hint, opens }: Tile) => html`<a
  class="counter-tile"
  id=${ids.tile ?? nothing}
  href=${opens ?? nothing}
>
  <i class="${icon} fa-fw" id=${ids.icon ?? nothing} title=${hint || nothing} aria-hidden="true"></i>
  <span class="counter-value" id=${ids.value ?? nothing}>${value}</span>
  <span class="counter-caption">${caption}</span>
  ${hint ? html`<span class="visually-hidden">${hint}</span>` : nothing}
</a>`

const systemMessage = (text?: string) =>
  text ? html`<div class="alert alert-danger text-center"><h2 class="m-0">${text}</h2></div>` : nothing

/** Shows the counters and the account's message, and follows later polls. A 403 leaves only the desk's tiles. */
export async function showCounters(visit: Visit, page: HTMLElement): Promise<void> {
  const tiles = page.querySelector<HTMLElement>('.counter-tiles')!
  const message = page.querySelector<HTMLElement>('#DashSysMess')!
  const counted: StartIndicators = {}
  const desk: DeskCounts = {}
  let isRefused = false

  function draw() {
    render(html`${deskTilesOf(desk).map(tile)}${isRefused ? nothing : tilesOf(counted).map(tile)}`, tiles)
    render(systemMessage(data.sets.system?.DASHBOARD_MESSAGE), message)
  }

  function take(indicators: StartIndicators) {
    const { dashboard_message, nullplan, for_sign } = indicators
    // Merged, not replaced: after { nullplan: 3 } and then { for_sign: 1 } both counts are kept.
    Object.assign(counted, indicators)
    // Testing for undefined lets an empty message through, which takes the alert away; likewise a
    // count of 0 still reaches the badges below.
    if (dashboard_message !== undefined)
      data.sets.system = { ...data.sets.system, DASHBOARD_MESSAGE: dashboard_message }
    if (nullplan !== undefined) badgeChange('req_task', nullplan)
    if (for_sign !== undefined) badgeChange('req_protocols', for_sign)
    draw()
  }

  draw()
  settingsTaken.on(draw, visit)
  indicatorsArrived.on(take, visit)
  deskCounted.on((counts) => {
    Object.assign(desk, counts)
    draw()
  }, visit)
  try {
    await loadIndicators(visit)
  } catch (failure) {
    // Other failures go on to the caller. After a 403 the indicator tiles stay hidden for the
    // whole visit, as nothing resets `isRefused`.
    if (!(failure instanceof RequestFailure) || failure.status !== 403) throw failure
    isRefused = true
    draw()
  }
}
