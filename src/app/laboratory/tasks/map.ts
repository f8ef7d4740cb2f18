/*
 * Opens a map in an element and puts a marker on it for each place, or tells the user when there
 * is no map.
 */
import { tell } from '#lib/dialog/question.ts'
import type { Visit } from '#lib/visit.ts'
import { type MapPoint, openMap } from '#lib/widgets/map/map.ts'

interface Place {
  x: number
  y: number
  text: string
}

/**
 * Used on opening, and kept when all the places share one point.
 */
const zoomOnOnePlace = 13

/** Draws a map that shows all the places. */
export async function showPlaces(element: HTMLElement, places: Place[], visit: Visit): Promise<void> {
  // With no places `first` is undefined; spreading it adds nothing.
  const [first] = places
  const map = await visit.keep(
    openMap(element, { ...first, zoom: zoomOnOnePlace }, { service: '2gis', visit }),
  )
  if (!map) return void tell('error', 'Ошибка загрузки карты', 'Попробуйте позднее')
  const isOnePlace = places.every(({ x, y }) => x === first?.x && y === first.y)
  const points = places.map(({ x, y, text }): MapPoint => ({ x, y, title: text, popup: text }))
  map.show(points, isOnePlace ? zoomOnOnePlace : undefined)
}
