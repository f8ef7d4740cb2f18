import { html } from 'lit-html'
import { inventoryNumber } from '#app/laboratory/instruments/public.ts'
import { codeTable } from '#lib/data/codes.ts'
import { toast } from '#lib/dialog/notice.ts'
import { lazy } from '#lib/lazy.ts'
import { TransFromSQL } from '#lib/text/dates.ts'
import { type ListPanelOptions, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { dateBadge, validity } from './date-badge.ts'

export interface Instrument {
  id: number
  /** Inventory number without its prefix. */
  invn: string
  title: string
  /** The verification is valid until then; `st` says how near that is. */
  dend?: string
  st?: number
  /** JSON text of its files. */
  files?: string
  /** The stored name of the verification's certificate, and the verification's id. */
  vfile?: string
  vid?: number
}

const { showFiles } = lazy(() => import('./instrument-files.ts'), 'showFiles')

const states = codeTable({ 1: validity.expired, 2: validity.ending, 3: validity.valid })

/** The instruments that the server chooses for the signed-in user, with their verification dates and files. */
export const instrumentList = {
  id: 'DashMeasVerif',
  title: 'Приборы',
  icon: 'fas fa-ruler-combined',
  path: 'dashboard/data/measverif',
  rows: ({ count, res }): Instrument[] => (Number(count) > 0 && Array.isArray(res) ? res : []),
  columns: [
    { heading: 'Инв №', cell: ({ invn }) => inventoryNumber(invn) },
    { heading: 'Наименование', cell: ({ title }) => title, main: true },
    {
      heading: 'Срок поверки',
      cell: ({ dend, st }) => dateBadge(TransFromSQL.date(dend, 'Без поверки'), states.get(st)),
      align: 'end',
    },
  ],
  tip: ({ title }) => title,
  open: showFiles,
  empty: false,
} satisfies ListPanelOptions<Instrument>

/** An employee's instruments. With `isAsked` a message says if there are none. */
export const measverif = (employee: number, isAsked = false) =>
  listPanel<Instrument>({
    ...instrumentList,
    title: (count) => html`Средства измерения <span id="DashMeasVerCount">(${count})</span>`,
    data: () => (employee > 0 ? { id: employee } : {}),
    rows(reply) {
      const held = instrumentList.rows(reply)
      if (isAsked && !held.length) toast('info', 'За вами не числятся средства измерения')
      return held
    },
    columns: instrumentList.columns.map(({ heading: _heading, ...column }) => column),
  })
