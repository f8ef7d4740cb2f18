import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type ListEntry, type ListFace, type ListItem } from '#lib/grid/screen.ts'
import { lg } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import { assessments, Status } from '../../codes.ts'
import { installationAddress } from '../../columns.ts'
import { protocolPage } from '../../protocols/journal/row.ts'
import { LabProtScanDownloadSetts } from '../../protocols/scans/public.ts'
import { requestPage } from '../../requests/request.ts'
import { registryLink } from './links.ts'

type Code = string | number

/** A protocol that waits for the registry or is published there; the columns name its other fields. */
export type ProtocolRow = {
  id: number | string
  status: Code
  prnum: string
  pdate?: string
  address: Code
  address_txt: string
  /** An `AddressState`. */
  fgisadr: Code
  /** A `ScanState`. */
  has_prot: Code
  hasScanProt?: string
  scan_prot?: string
  /** The request, its contract and its counterparty. */
  rid: Code
  aid: Code
  client: Code
  mtn?: Code
  fgisid?: Code
  can_pub?: Code
}

/** How well the registry's codes of an address are known. */
export const AddressState = { missing: 0, inexact: 1, outdated: 2, current: 5 } as const

const addressStates = codeTable({
  [AddressState.missing]: { label: 'Отсутствует', icon: 'fas fa-minus', color: 'text-danger' },
  [AddressState.inexact]: {
    label: 'Требует проверки',
    icon: 'fas fa-triangle-exclamation',
    color: 'text-danger',
  },
  [AddressState.outdated]: { label: 'Устарел', icon: 'far fa-clock', color: 'text-warning' },
  [AddressState.current]: { label: 'Актуален', icon: 'fas fa-check', color: 'text-success' },
})

export const ScanState = { missing: 0, uploaded: 1, generated: 3, partlySigned: 6, signed: 7 } as const

const scanStates = codeTable({
  [ScanState.missing]: { label: 'Отсутствует', icon: 'fas fa-minus', color: 'text-danger' },
  [ScanState.uploaded]: { label: 'Подгружен', icon: 'fas fa-check', color: 'text-success' },
  [ScanState.generated]: { label: 'Сформированный', icon: 'fas fa-print', color: 'text-warning' },
  [ScanState.partlySigned]: { label: 'Частично подписан ЭЦП', icon: 'fas fa-key', color: 'text-danger' },
  [ScanState.signed]: { label: 'Подписан ЭЦП', icon: 'fas fa-signature', color: 'text-primary' },
})

/** A click ticks its row and opens nothing; without `open` the list would start in table mode. */
export const onlyTicking = { select: 'add', open() {} } as const

const path = 'laboratory/fgis/list/protocols'
const whenOpen = true

const place = column.group<ProtocolRow>('Адрес установки', [
  ...installationAddress<ProtocolRow>(),
  column.text('front', 'Подъезд', { width: 65 }),
])

const assessmentAndCustomer: column.Columns<ProtocolRow> = [
  column.group('Оценка', [
    column.coded('tp', 'Тип оценки', assessments, { whenOpen, width: 110 }),
    column.text('prnum', '№ Протокола', { width: 110 }),
    column.date('pdate', 'От'),
    column.reference('sip', 'Испытывал', { whenOpen }),
    column.date('tdate', 'Испытания', { whenOpen }),
    column.reference('psucc', 'Утвердил', { whenOpen }),
  ]),
  column.text('mtn', 'Месяц готовности', {
    hidden: true,
    text: ({ mtn }) => String(lg.ShortMonth(mtn ?? '')),
  }),
  column.group('Заказчик', [
    column.reference('client', 'Компания', { width: 180 }),
    column.date('dsing', 'Заявка от'),
  ]),
]

const comment = column.text<ProtocolRow>('comment', 'Комментарий', { width: 150 })

type Item = ListItem<ProtocolRow>

const protocolsMenu = (
  row: ProtocolRow,
  list: ListFace<ProtocolRow>,
  open: string,
  own?: OwnEntries,
): Item => ({
  name: 'Протоколы',
  icon: 'fas fa-file-contract',
  subMenu: [
    { name: open, href: protocolPage(row) },
    Boolean(row.scan_prot) && {
      name: 'Скачать',
      action: () => LabProtScanDownloadSetts('p', Number(row.id)),
    },
    own?.ofRow,
    ...(list.selected().length
      ? [{ name: 'Скачать выделенные', action: () => LabProtScanDownloadSetts('p', list) }, own?.ofSelected]
      : []),
  ],
})

/** What a client adds to the submenu of protocols. */
interface OwnEntries {
  ofRow: Item
  ofSelected: Item
}

export const toPublishMenu = (
  row: ProtocolRow | undefined,
  list: ListFace<ProtocolRow>,
  own?: OwnEntries,
): ListEntry<ProtocolRow>[] => [
  'selectAll',
  'separator',
  row && {
    name: 'Заявка',
    icon: 'far fa-file-lines',
    subMenu: [
      { name: 'Открыть заявку', href: requestPage(Number(row.rid)) },
      { name: 'Открыть договор', href: contractPage(row.aid) },
      { name: 'Открыть заказчика', href: counterpartyPage(row.client) },
    ],
  },
  row && protocolsMenu(row, list, 'Открыть', own),
  row && 'separator',
]

/** Each client adds its buttons. */
export const toPublishList = gridScreen<ProtocolRow>({
  id: 'FGISProList',
  path,
  ...onlyTicking,
  selectable: ({ status }) => Number(status) === Status.approved,
  sort: { pdate: 'asc' },
  columns: [
    column.position(),
    column.tickBox(),
    column.id({ hidden: false }),
    place,
    column.coded('fgisadr', 'КЛАДР ФГИС', addressStates, { show: 'icon', width: 105 }),
    column.coded('has_prot', 'Скан Протокола', scanStates, { show: 'icon', width: 125 }),
    ...assessmentAndCustomer,
    comment,
  ],
  menu: (row, _visit, list) => toPublishMenu(row, list),
})

const publishedList = gridScreen<ProtocolRow>({
  id: 'FGISSendersList',
  path,
  data: () => ({ tp: 'sender' }),
  ...onlyTicking,
  selectable: ({ can_pub }) => can_pub === '0',
  sort: { fgisid: 'desc' },
  columns: [
    column.position(),
    column.tickBox(),
    column.id(),
    place,
    ...assessmentAndCustomer,
    registryLink('view', 'fgisid'),
    comment,
  ],
  menu: (row, _visit, list) => [
    'selectAll',
    'separator',
    row && protocolsMenu(row, list, 'Открыть протокол'),
    row && 'separator',
  ],
})

/** Loads again each time it is shown. */
export const publishedTab = {
  ...publishedList.tab('Опубликованные', { id: 'list-fgispublished' }),
  show: (visit: Visit) => (publishedList.isShown() ? publishedList.reload() : publishedList.enter(visit)),
}
