import * as Leaflet from 'leaflet'
import 'leaflet/dist/leaflet.css'
import 'leaflet.markercluster/dist/MarkerCluster.Default.css'
import { MarkerClusterGroup } from 'leaflet.markercluster'
import '../../../assets/styles/pages/map.css'

/** The sign of a place: its point stands on the place itself. */
export const pin = (look = 'primary') =>
  Leaflet.divIcon({
    className: `map-pin text-${look}`,
    html: '<i class="fas fa-location-dot"></i>',
    iconSize: [28, 36],
    iconAnchor: [14, 34],
    popupAnchor: [0, -30],
  })

/** Puts near markers together under their count. The library's types speak of another version of the map. */
export function gathered(markers: Leaflet.Marker[]): Leaflet.FeatureGroup {
  const group: unknown = new MarkerClusterGroup({ maxClusterRadius: 50 })
  if (!(group instanceof Leaflet.FeatureGroup)) throw new TypeError('Markers can not be put together')
  for (const marker of markers) group.addLayer(marker)
  return group
}

export { Leaflet }
