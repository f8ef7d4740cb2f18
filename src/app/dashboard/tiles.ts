/*
 * Turns indicators and desk counts into plain tile objects without touching the page. tilesOf
 * gives the same five tiles in the same order, with placeholders for what is unknown, whereas
 * deskTilesOf leaves out the tiles that have nothing to show.
 */
import type { Code } from '#lib/data/codes.ts'
import type { Indicators } from '#lib/data/informer.ts'
import { skies } from '#lib/data/weather.ts'

interface Weather {
  /** Degrees Celsius, and relative humidity in percent. */
  temp?: number | null
  hum?: number
  /** The place's name. */
  dd?: string
  wmain?: string
}

export interface StartIndicators extends Indicators {
  today?: number | string
  month?: number | string | null
  work?: number | string
  /** Protocols without an act. */
  debt?: number | string
  dashboard_message?: string
  weather?: Weather | null
  nullplan?: number
  for_sign?: number
}

export interface Tile {
  /** Element ids of the tile and its parts. */
  ids: { tile?: string; value?: string; icon?: string }
  caption: string
  value: string
  icon: string
  hint?: string
  opens?: string
}

/**
 * Stands in for a sky that the table does not know, so the temperature is still shown, with a sun
 * and no hint.
 */
const unknownSky: Code = { label: '', icon: 'fas fa-sun' }

function weatherTile({ temp, hum, dd, wmain }: Weather): Tile {
  const tile = {
    ids: { tile: 'indicators_weather', icon: 'indicators_wi' },
    caption: 'Погода',
    value: '-',
    icon: 'fas fa-umbrella',
  }
  // Compared with undefined and null, because 0 degrees is a real reading. Without a temperature
  // the humidity is not shown either.
  if (temp === undefined || temp === null) return tile
  const { label, icon = '' } = skies.get(wmain) ?? unknownSky
  // A temperature of 21 and humidity of 40 give "21°C, 40%"; without humidity it is "21°C, -%".
  return { ...tile, caption: `Погода в ${dd ?? ''}`, value: `${temp}°C, ${hum ?? '-'}%`, icon, hint: label }
}

/**
 * Only a missing value gives way to the placeholder; a 0 is kept.
 */
const shown = (value: number | string | undefined, otherwise: string) => String(value ?? otherwise)

/** What the lift desk has open. A count that is not known has no tile. */
export interface DeskCounts {
  requests?: number
  complaints?: number
  planned?: number
}

/** Of the desk's tiles only that of the complaints shows a 0. */
export function deskTilesOf({ requests, complaints, planned }: DeskCounts): Tile[] {
  // Returns a list of one tile or none, so that the callers can spread it without a check.
  const tile = (id: string, count: number | undefined, caption: string, icon: string, page: string) =>
    count === undefined
      ? []
      : [
          {
            ids: { tile: id },
            caption,
            value: String(count),
            icon: `fas ${icon}`,
            opens: `#/maintenance/${page}`,
          },
        ]
  // Requests and planned turn a 0 into undefined and so lose their tile, while complaints are
  // passed as they are. Counts of 0, 0 and 4 give two tiles: complaints with 0 and planned with 4.
  return [
    ...tile('maintenance_request', requests || undefined, 'Заявок', 'fa-headset', 'dispatcher?tab=work'),
    ...tile('maintenance_complaints', complaints, 'Жалобы', 'fa-comment-dots', 'complaints'),
    ...tile(
      'maintenance_plane_request',
      planned || undefined,
      'в плановом',
      'fa-clipboard-list',
      'dispatcher?tab=plane',
    ),
  ]
}

/** The counter tiles of the start page, as the last indicators have them. */
export function tilesOf({ today, month, work, debt, for_sign = 0, weather }: StartIndicators): Tile[] {
  // A negative for_sign is raised to 0. In the tile of today a missing month becomes an empty list
  // that flat removes: 5 alone gives "5", 5 and 112 give "5 / 112", and 112 without today gives "-
  // / - / 112". Missing weather becomes an empty object, which yields the tile with "-".
  return [
    {
      ids: { value: 'indicators_forSign' },
      caption: 'На подпись',
      value: shown(Math.max(for_sign, 0), '0'),
      icon: 'fas fa-file-signature',
      opens: '#/laboratory/protocols?action=sign',
    },
    {
      ids: { value: 'indicators_today' },
      caption: 'Сегодня',
      value: [shown(today, '- / -'), month ?? []].flat().join(' / '),
      icon: 'fas fa-calendar-day',
    },
    {
      ids: { value: 'indicators_work' },
      caption: 'В работе',
      value: shown(work, '0'),
      icon: 'fas fa-screwdriver-wrench',
    },
    {
      ids: { value: 'indicators_debt' },
      caption: 'Нет актов',
      value: shown(debt, '0'),
      icon: 'fas fa-file-circle-exclamation',
      opens: '#/laboratory/protocols?action=noAct',
    },
    weatherTile(weather ?? {}),
  ]
}
