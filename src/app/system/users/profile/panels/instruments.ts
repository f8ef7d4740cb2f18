import { html, nothing } from 'lit-html'
import { codeTable } from '../../../../../lib/data/codes.ts'
import { toast } from '../../../../../lib/dialog/notice.ts'
import { openFor } from '../../../../../lib/form/dialog/dialog-form.ts'
import { download, withQuery } from '../../../../../lib/server/files/download.ts'
import { parsed } from '../../../../../lib/server/request.ts'
import { isAdministrator } from '../../../../../lib/session/session.ts'
import { TransFromSQL } from '../../../../../lib/text/dates.ts'
import { type ListPanelOptions, listPanel } from '../../../../../lib/widgets/list-panel/list-panel.ts'
import { inventoryNumber } from '../../../../laboratory/instruments/public.ts'
import { dateBadge, validity } from './date-badge.ts'

interface Instrument {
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

interface InstrumentFile {
  name: string
  file: string
  share?: number | boolean
}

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

/** An employee's instruments. `isAsked`: the user hears if there are none. */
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

function downloadsOf({ id, files, vfile, vid }: Instrument) {
  const listed = parsed(files ?? '')
  const entries: InstrumentFile[] = Array.isArray(listed) ? listed.filter((entry) => entry?.file) : []
  const shared = entries
    .filter(({ share }) => Number(share) >= 1)
    .map(({ name, file }) => ({ name, file, path: withQuery('laboratory/measuring/download', { id, file }) }))
  if (!vfile || !vid) return shared
  return [
    ...shared,
    { name: 'Поверка', file: vfile, path: withQuery('laboratory/measuring/verif/download', { id: vid }) },
  ]
}

function showFiles(instrument: Instrument) {
  const buttons = downloadsOf(instrument).map(({ name, file, path }) => {
    const save = ({ currentTarget }: Event) =>
      download(path, { name: `${name}.${file.split('.').at(-1)}`, button: currentTarget as Element })
    return html`<button type="button" class="btn btn-secondary" @click=${save}>
      <i class="d-status fas fa-download" aria-hidden="true"></i> ${name}
    </button>`
  })
  return openFor(
    {
      area: 'dashboard',
      id: 'FormMeasFileList',
      title: 'Файлы к прибору',
      submit: false,
      view: () => html`<p>${inventoryNumber(instrument.invn)} ${instrument.title}</p>
        <div class="d-grid gap-2">${buttons.length ? buttons : html`<h4 class="content-state">Файлы пока отсутствуют</h4>`}</div>`,
      buttons: () =>
        html`${isAdministrator() ? html`<a class="me-auto" href="#/laboratory/measuring/${instrument.id}">Карточка СИ</a>` : nothing}`,
    },
    0,
  )
}
