import type { Marker } from 'leaflet'
import { html, render } from 'lit-html'
import { dayAndTime, textButton } from '#app/desks/look.ts'
import { phrase } from '#lib/text/phrase.ts'
import type { Visit } from '#lib/visit.ts'
import type { MapWidget } from '#lib/widgets/map/map.ts'
import { gathered, Leaflet, pin } from '#lib/widgets/map/map-library.ts'
import { dispatcher } from '../desk.ts'

/** A request in a pop-up. */
export interface Paragraph {
  id: number | string
  begindat?: string
  /** The first part of its link. */
  entrance: string
  /** The entrance with its letter. */
  front: string
  liftType?: string
  capacity?: number
  complaint?: string
}

interface House {
  /** The served address's id. */
  id: unknown
  lat: unknown
  lon: unknown
}

interface Spot {
  marker: Marker
  popup: HTMLElement
  paragraphs: Paragraph[]
}

const flight = { zoom: 17, seconds: 2, popupAfter: 2500, nextAfter: 5000 }
const overviewZoom = 10

const paragraph = ({ id, begindat, entrance, front, liftType, capacity, complaint }: Paragraph) =>
  html`<p data-complaint=${id}>
    ${textButton(phrase`${entrance} от ${dayAndTime(begindat)}`, () => dispatcher.edit(id))}<br />
    <b>${front}) ${liftType} (${capacity} кг)</b><br />
    ${complaint}
  </p>`

const isOther = (id: unknown) => (one: Paragraph) => String(one.id) !== String(id)

/** One marker for each address that has open requests. */
export class RequestMarkers {
  readonly #map: MapWidget['leaflet']
  readonly #visit: Visit
  readonly #clusters = gathered([])
  readonly #spots = new Map<string, Spot>()
  /** Addresses that wait to be flown to, in the order of their requests. */
  readonly #newList = new Set<string>()
  #running = false

  constructor({ leaflet }: MapWidget, visit: Visit) {
    this.#map = leaflet
    this.#visit = visit
    this.#clusters.addTo(leaflet)
  }

  clear(): void {
    this.#clusters.clearLayers()
    this.#spots.clear()
  }

  /** The ids of all requests on the map. */
  requests = (): string[] =>
    [...this.#spots.values()].flatMap(({ paragraphs }) => paragraphs.map(({ id }) => String(id)))

  /** Adds requests at the top of their address's pop-up. An address without coordinates gets no marker. */
  add(house: House, paragraphs: Paragraph[]): void {
    const spot = paragraphs.length > 0 && (this.#spots.get(String(house.id)) ?? this.#place(house))
    if (!spot) return
    const earlier = spot.paragraphs.filter(({ id }) => paragraphs.every(isOther(id)))
    this.#fill(spot, [...paragraphs, ...earlier])
  }

  remove(requestId: unknown): void {
    for (const [address, spot] of this.#spots) {
      const left = spot.paragraphs.filter(isOther(requestId))
      if (left.length === spot.paragraphs.length) continue
      this.#fill(spot, left)
      if (left.length) continue
      spot.marker.closePopup()
      this.#clusters.removeLayer(spot.marker)
      this.#spots.delete(address)
    }
  }

  showAll(): void {
    const points = [...this.#spots.values()].map(({ marker }) => marker.getLatLng())
    const mean = (side: 'lat' | 'lng') => points.reduce((sum, point) => sum + point[side], 0) / points.length
    if (points.length) this.#map.setView([mean('lat'), mean('lng')], overviewZoom, { animate: false })
  }

  /** Flies to an address once those before it have been shown. */
  visit(address: unknown): void {
    const popup = this.#spots.get(String(address))?.marker.getPopup()
    // Shows the top of the pop-up, where the new request is, even if it lies beyond the map's edge.
    if (popup) popup.options.autoPan = true
    this.#newList.add(String(address))
    this.#showNew()
  }

  #place({ id, lat, lon }: House): Spot | undefined {
    if (!Number(lat) || !Number(lon)) return undefined
    const popup = document.createElement('div')
    const marker = Leaflet.marker([Number(lat), Number(lon)], {
      icon: pin(),
      title: 'Заявки по адресу',
    })
    const spot = {
      marker: marker.bindPopup(popup, { maxHeight: 320, minWidth: 220, autoPan: false }),
      popup,
      paragraphs: [],
    }
    this.#clusters.addLayer(marker)
    this.#spots.set(String(id), spot)
    return spot
  }

  #fill(spot: Spot, paragraphs: Paragraph[]): void {
    spot.paragraphs = paragraphs
    render(paragraphs.map(paragraph), spot.popup)
    spot.marker.getPopup()?.update()
  }

  #showNew(): void {
    // A hidden map has no size, and can't move.
    if (!this.#map.getContainer().offsetWidth) this.#newList.clear()
    for (const address of this.#newList) {
      if (this.#running) return
      this.#newList.delete(address)
      const spot = this.#spots.get(address)
      if (spot) this.#flyTo(spot)
    }
  }

  #flyTo(spot: Spot): void {
    const point = spot.marker.getLatLng()
    this.#running = true
    this.#map.flyTo(point, flight.zoom, { duration: flight.seconds })
    // Opened on the map itself: the marker may still be inside a cluster.
    this.#visit.after(
      flight.popupAfter,
      () => spot.paragraphs.length && spot.marker.getPopup()?.setLatLng(point).openOn(this.#map),
    )
    this.#visit.after(flight.nextAfter, () => {
      this.#running = false
      this.#showNew()
    })
  }
}
