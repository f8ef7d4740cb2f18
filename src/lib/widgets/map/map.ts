import type { Map as Leaflet, Marker } from 'leaflet'
import { render, type TemplateResult } from 'lit-html'
import { type OutsideName, outside } from '../../config.ts'
import { loadScript } from '../../device/script.ts'
import type { Visit } from '../../visit.ts'
import { loadingIn } from '../loading.ts'

export interface MapView {
  /** Latitude. */
  x?: number
  /** Longitude. */
  y?: number
  zoom?: number
}

export interface MapPoint {
  x: number
  y: number
  title?: string
  popup?: string | TemplateResult
  /** A colour of the page's styles, such as `danger`. */
  look?: string
  /** How exactly the place is known, in metres; drawn as a circle. */
  accuracy?: number
}

/** A map in the page. */
export interface MapWidget {
  leaflet: Leaflet
  /** Shows places on the map, near ones combined, and moves it so that all are visible, with `zoom` at most. */
  show: (points: MapPoint[], zoom?: number) => void
  /** Removes all places. */
  clear: () => void
}

const usual = { x: 55.750898402144735, y: 37.615964412689216, zoom: 11 }
const mostZoom = 18

interface Tiles {
  address: string
  subdomains?: string[]
}

/** The sources of the map's pictures. Without addresses in `config.js` there are none. */
function tilesOf(service: string): Tiles {
  const from = (name: OutsideName, path: string) => outside(name) && outside(name) + path
  if (service === '2gis') return { address: from('tiles2gis', 'tiles?x={x}&y={y}&z={z}') }
  if (service === 'google')
    return { address: from('tilesGoogle', 'vt?lyrs=m&x={x}&y={y}&z={z}'), subdomains: ['0', '1', '2', '3'] }
  return { address: from('tilesOpenStreetMap', '{z}/{x}/{y}.png') }
}

const loadLibrary = () => import('./map-library.ts')

const mostWaiting = 10_800

/** Waits until the element has a size; false if it stays hidden. */
function appears(element: HTMLElement): Promise<boolean> {
  return new Promise((resolve) => {
    const settle = (seen: boolean) => {
      watch.disconnect()
      clearTimeout(timer)
      resolve(seen)
    }
    const watch = new ResizeObserver(() => element.offsetWidth && element.offsetHeight && settle(true))
    const timer = setTimeout(settle, mostWaiting, false)
    watch.observe(element)
  })
}

const shownIn = new WeakMap<HTMLElement, Leaflet>()

function removeMap(element: HTMLElement): void {
  const leaflet = shownIn.get(element)
  if (!leaflet) return
  shownIn.delete(element)
  // The library never cancels the timer of a zoom, which would fail on a removed map.
  Object.assign(leaflet, { _animatingZoom: false })
  leaflet.remove()
}

/** Shows a map in an element; undefined if that isn't possible. */
export async function openMap(
  place: HTMLElement,
  { x = usual.x, y = usual.y, zoom = usual.zoom }: MapView = {},
  { service = '2gis', visit }: { service?: string; visit?: Visit } = {},
): Promise<MapWidget | undefined> {
  const endLoading = loadingIn(place)
  const library = await loadLibrary().catch(() => undefined)
  const isSeen = await appears(place)
  endLoading()
  if (!library || !isSeen || visit?.alive === false) return undefined

  const { Leaflet, gathered, pin } = library
  removeMap(place)
  const { address, subdomains = ['a', 'b', 'c'] } = tilesOf(service)
  const leaflet = Leaflet.map(place, { center: [x, y], zoom, maxZoom: mostZoom })
  if (address) Leaflet.tileLayer(address, { maxZoom: mostZoom, subdomains }).addTo(leaflet)
  leaflet.attributionControl.setPrefix(false)
  shownIn.set(place, leaflet)
  visit?.onEnd(() => {
    if (shownIn.get(place) === leaflet) removeMap(place)
  })

  function markerOf({ x, y, title, popup, look }: MapPoint): Marker {
    const marker = Leaflet.marker([x, y], { title, alt: title, icon: pin(look) })
    if (!popup) return marker
    const content = document.createElement('div')
    render(popup, content)
    return marker.bindPopup(content)
  }

  return {
    leaflet,
    show(points, zoom = 15) {
      if (!points.length) return
      const group = gathered(points.map(markerOf)).addTo(leaflet)
      const circles = points.flatMap(({ x, y, accuracy }) =>
        accuracy ? Leaflet.circle([x, y], { radius: accuracy, weight: 1, interactive: false }) : [],
      )
      Leaflet.featureGroup(circles).addTo(leaflet)
      leaflet.fitBounds(group.getBounds(), { padding: [30, 30], maxZoom: zoom })
    },
    clear() {
      leaflet.eachLayer((layer) => {
        if (layer instanceof Leaflet.Marker || layer instanceof Leaflet.FeatureGroup)
          leaflet.removeLayer(layer)
      })
    },
  }
}

/** The map for deployments' scripts: one at a time, by the id of its element. */
export const maps = {
  ready: false,
  map: {} as Leaflet | Record<string, never>,
  module: '2gis',
  clear: () => {},

  async init(id: string, view: MapView = {}): Promise<boolean> {
    const place = document.getElementById(id)
    if (!place) return false
    maps.loadJS()
    const widget = await openMap(place, view, { service: maps.module })
    if (!widget) return false
    Object.assign(maps, { ready: true, map: widget.leaflet, clear: widget.clear })
    return true
  },

  /** The tile service may have a script of its own. The tiles also work without it. */
  async loadJS(): Promise<boolean> {
    const address = maps.module === '2gis' && outside('loader2gis')
    return !address || loadScript(address, { type: 'module' })
  },
}
