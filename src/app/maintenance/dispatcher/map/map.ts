/*
 * Shows open lift requests on a map, with checkboxes that choose which kinds are loaded. Requests
 * come by two paths, the server's full reply and single pushed messages, and both are turned into
 * the same `Paragraph` before they reach the markers. A full load may overlap with pushes, so
 * `followRequests` keeps track of what was closed meanwhile. A restored push channel starts a
 * renewal that corrects the markers without clearing them.
 */
import { html } from 'lit-html'
import type { DeskRequest } from '#app/desks/requests/record.ts'
import { tell } from '#lib/dialog/question.ts'
import { valuesOf } from '#lib/form/values.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { channelRestored, whenPushed } from '#lib/server/push/push.ts'
import { post, unasked } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { openMap } from '#lib/widgets/map/map.ts'
import { type Paragraph, RequestMarkers } from './markers.ts'

interface MappedRequest extends Pick<Paragraph, 'id' | 'begindat' | 'capacity' | 'complaint'> {
  front?: number | string
  front_l?: string
  /** The lift's type. */
  elevator?: string
}

/** By the id of the served address. */
type MapReply = Record<string, { info?: { lat?: number; lon?: number }; data?: MappedRequest[] }>

/**
 * The keys become the checkbox names, which are sent to the server as the fields of the load.
 */
const filters = { isWork: 'Лифт работает', notWork: 'Лифт не работает', plane: 'Плановые' }

const minHeight = 300
const marginBelow = 50
const retryDelay = 15_000

/**
 * Entrance 2 with letter А gives the link text `п.2` and the front `2А`; a missing entrance leaves
 * the link text empty.
 */
const loaded = ({ front, front_l, elevator, ...request }: MappedRequest): Paragraph => ({
  ...request,
  entrance: front ? `п.${front}` : '',
  front: `${front ?? ''}${front_l ?? ''}`,
  liftType: elevator,
})

const pushed = ({ id, begindat, front_txt, liftType, capacity, complaint }: DeskRequest): Paragraph => ({
  ...{ id, begindat, liftType, capacity, complaint },
  entrance: front_txt ? `п. ${front_txt}` : '',
  front: front_txt ?? '',
})

export default {
  id: 'requestMap',
  view: () => html`<div class="mapParams">
      ${Object.entries(filters).map(
        ([name, label]) => html`<label class="form-check">
          <input class="form-check-input" type="checkbox" id="map_${name}" name=${name} checked /> ${label}
        </label>`,
      )}
    </div>
    <div id="requestMap"></div>`,

  async enter(visit, element) {
    const place = element.querySelector<HTMLElement>('#requestMap')!
    // Comes before the map is opened, because Leaflet measures its container.
    changeHeight(place)
    const map = await visit.keep(openMap(place, {}, { visit }))
    if (!map) return tell('error', 'Ошибка загрузки карты', 'Попробуйте позднее')

    // Leaflet remembers its container's size, so it must be told after each change of height. A
    // hidden map is left alone.
    const fit = () => changeHeight(place) && map.leaflet.invalidateSize()
    // Waiting for the next frame keeps the height from changing inside the observer's own
    // callback; the visit may have ended by then.
    const watch = new ResizeObserver(() => requestAnimationFrame(() => visit.alive && fit()))
    watch.observe(element.closest('.page')!)
    visit.onEnd(() => watch.disconnect())
    visit.on(window, 'resize', fit)
    return followRequests(new RequestMarkers(map, visit), element.querySelector('.mapParams')!, visit)
  },
} satisfies Embeddable

/** Makes the map as high as the window allows; false while its tab is hidden. */
function changeHeight(place: HTMLElement): boolean {
  if (!place.offsetParent) return false
  // Adding the scroll offset makes the height independent of scrolling. With the place at 200 in a
  // window of 900 the map gets 650; in a window of 500 the result of 250 is raised to 300.
  const top = place.getBoundingClientRect().top + scrollY
  place.style.height = `${Math.max(minHeight, innerHeight - top - marginBelow)}px`
  return true
}

function followRequests(markers: RequestMarkers, boxes: HTMLElement, visit: Visit): Promise<void> {
  /** The requests that were closed during the present one, whose reply may still contain them. */
  let closed: Set<string> | undefined

  /** `isRenewal` keeps the view and an open pop-up. */
  async function loadData({ isRenewal = false } = {}): Promise<void> {
    // A reference of its own, because `closed` is reset as soon as the reply comes, while the set
    // is still needed to filter that reply.
    const closedMeanwhile = new Set<string>()
    closed = closedMeanwhile
    if (!isRenewal) markers.clear()
    // Taken before the wait, so a request pushed meanwhile isn't removed for being absent from the
    // reply. With 1 and 2 here, 4 pushed during the wait and a reply of 2 and 3, only 1 leaves.
    const before = markers.requests()
    const asked = post<MapReply>('maintenance/requests/onMaps', valuesOf(boxes))
    const reply = await visit.latest('markers', asked).finally(() => {
      closed = undefined
    })
    const houses = Object.entries(reply)
    const current = new Set(
      houses.flatMap(([, { data }]) => Object.values(data ?? []).map(({ id }) => String(id))),
    )
    for (const id of before) if (!current.has(id)) markers.remove(id)
    for (const [id, { info, data }] of houses) {
      const open = Object.values(data ?? []).filter((request) => !closedMeanwhile.has(String(request.id)))
      markers.add({ id, lat: info?.lat, lon: info?.lon }, open.map(loaded))
    }
    // A renewal moves the view only if the map was empty when it began.
    if (!isRenewal || !before.length) markers.showAll()
  }

  async function renew(): Promise<void> {
    if (!(await unasked(loadData({ isRenewal: true })))) visit.after(retryDelay, renew)
  }

  function addRequest({ data }: { data: DeskRequest }): void {
    // The marker must exist before the visit, which looks up its pop-up to let it pan into view.
    markers.add({ id: data.address_id, lat: data.geo_lat, lon: data.geo_lon }, [pushed(data)])
    markers.visit(data.address_id)
  }

  function removeRequest({ data }: { data: DeskRequest }): void {
    // Other edits leave the map as it is; only a request with an end date is taken off.
    if (!data.enddat) return
    closed?.add(String(data.id))
    markers.remove(data.id)
  }

  whenPushed('dispatcher_add', addRequest, visit)
  whenPushed('dispatcher_edit', removeRequest, visit)
  channelRestored.on(renew, visit)
  // The arrow function keeps the event from being taken for the options of `loadData`.
  visit.on(boxes, 'change', () => loadData())
  return loadData()
}
