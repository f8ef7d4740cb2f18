/*
 * Sets up two panels about measuring instruments: one takes the ready options of the instrument
 * list, the other shows the work due on each instrument with a badge for its date.
 */
import { inventoryNumber } from '#app/laboratory/instruments/public.ts'
import { dateBadge, instrumentList, validity } from '#app/system/users/public.ts'
import { TransFromSQL } from '#lib/text/dates.ts'
import { startPanel } from './common.ts'

export const instruments = startPanel(instrumentList)

interface DueWork {
  /** The instrument, its inventory number and its name. */
  pid: number
  invn: string
  title: string
  /** "mt" for maintenance, "fgis" for an entry in the federal registry. */
  tp: string
  t_plane_txt: string
  tDate?: string
  /** 1 while it is in time. */
  st?: number
}

/**
 * A copy with its own label, so the shared validity keeps its wording.
 */
const inTime = { ...validity.valid, label: 'Срок не истёк' }

export const MeasMaintenance = startPanel<DueWork>({
  id: 'DashMeasMaintenance',
  title: 'Тех.обслуживание СИ',
  icon: 'fas fa-screwdriver-wrench',
  path: 'laboratory/measuring/maintenance/dashboard',
  // The reply itself is the list; anything else gives no rows.
  rows: (reply) => (Array.isArray(reply) ? reply : []),
  columns: [
    { heading: 'Инв №', cell: ({ invn }) => inventoryNumber(invn) },
    { heading: 'Действие', cell: ({ t_plane_txt }) => t_plane_txt, main: true },
    {
      heading: 'Срок выполнения',
      // Only an st of 1 is in time; any other value, or none, shows as expired.
      cell: ({ tDate, st }) =>
        dateBadge(TransFromSQL.date(tDate, 'Без срока'), Number(st) === 1 ? inTime : validity.expired),
      align: 'end',
    },
  ],
  tip: ({ title }) => title,
  // Work of type "mt" on instrument 12 leads to "#/laboratory/measuring/12?page=maintenance";
  // other types lead to the plain page.
  link: ({ pid, tp }) =>
    pid > 0 ? `#/laboratory/measuring/${pid}${tp === 'mt' ? '?page=maintenance' : ''}` : undefined,
  empty: false,
})
