import * as Leaflet from 'leaflet'
import 'leaflet/dist/leaflet.css'
import 'leaflet.markercluster/dist/MarkerCluster.Default.css'
import { MarkerClusterGroup } from 'leaflet.markercluster'
import '../../../assets/styles/pages/map.css'

/** The marker of a place, whose tip is on the place. */
export const pin = (look = 'primary') =>
  Leaflet.divIcon({
    className: `map-pin text-${look}`,
    html: '<i class="fas fa-location-dot"></i>',
    iconSize: [28, 36],
    iconAnchor: [14, 34],
    popupAnchor: [0, -30],
  })

/** Combines near markers into one with their number. The library's types are made for another version of the map. */
export function gathered(markers: Leaflet.Marker[]): Leaflet.FeatureGroup {
  const group: unknown = new MarkerClusterGroup({ maxClusterRadius: 50 })
  if (!(group instanceof Leaflet.FeatureGroup)) throw new TypeError('Markers can not be put together')
  for (const marker of markers) group.addLayer(marker)
  return group
}

export { Leaflet }
