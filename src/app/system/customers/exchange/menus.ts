import { outside } from '#lib/config.ts'
import { type Flag, isOn } from '#lib/data/settings.ts'
import type { Row } from '#lib/server/request.ts'
import type { PopupItem } from '#lib/widgets/popup-menu.ts'
import { isExchangeOn } from '../connections.ts'
import { exchangeStatuses } from '../exchange-statuses.ts'
import { checkStatus, downloadCopies, type ExchangedType, isWaiting, type Names, send } from './operations.ts'

/** An act, an invoice or a contract, as far as the exchange knows it. */
export type Exchanged = {
  id: Row['id']
  /** Its number: on the card of its contract, in the acts and in the invoices. */
  num?: string
  a_num?: string
  i_num?: string
  edo_status?: number | string | null
  /** Its id at the operator, once it was sent. */
  edo?: string
  /** In rows of lists: its counterparty takes documents through the exchange. */
  edo_connect?: Flag
}

export const hasStatus = ({ edo_status }: Exchanged) => Boolean(Number(edo_status))

const namesOf = (documents: Exchanged[]): Names =>
  new Map(
    documents.map(({ id, num, a_num, i_num }) => {
      const number = num || a_num || i_num
      return [id, number ? `№ ${number}` : `Без номера, ID ${id}`]
    }),
  )

const sendItem = (name: string, documents: Exchanged | Exchanged[], type: ExchangedType): PopupItem => ({
  name,
  icon: 'fas fa-paper-plane',
  access: 'customers/sbis',
  action: () => send(namesOf([documents].flat()), type, Array.isArray(documents)),
})

const sentItems = (documents: Exchanged[], type: ExchangedType): PopupItem[] => [
  {
    name: 'Обновить статус',
    icon: 'fas fa-rotate',
    access: 'customers/sbis',
    action: () => checkStatus(namesOf(documents), type),
  },
  {
    name: 'Скачать',
    icon: 'fas fa-download',
    access: 'customers/sbis',
    action: () =>
      downloadCopies(
        documents.map(({ id }) => id),
        type,
      ),
  },
]

function openItem({ edo = '' }: Exchanged): PopupItem {
  const operator = outside('exchangeOperator')
  return {
    name: 'Открыть в ЭДО',
    icon: 'fas fa-arrow-up-right-from-square',
    disabled: !operator || !edo,
    action: () => window.open(`${operator}doc/${encodeURIComponent(edo)}`, '_blank', 'noopener'),
  }
}

export function subMenu(type: ExchangedType, row: Exchanged): PopupItem[] {
  if (!isExchangeOn() || !isOn(row.edo_connect)) return []
  return [
    ...(isWaiting(type, row.id) ? [] : [sendItem('Отправить', [row], type)]),
    ...(row.edo ? [openItem(row), ...sentItems([row], type)] : []),
  ]
}

export function subMenuSelect(type: ExchangedType, selected: Exchanged[]): PopupItem[] {
  const rows = isExchangeOn() ? selected.filter(({ edo_connect }) => isOn(edo_connect)) : []
  const unsent = rows.filter((row) => !hasStatus(row) && !isWaiting(type, row.id))
  const sent = rows.filter(hasStatus)
  return [
    ...(unsent.length ? [sendItem('Отправить', unsent, type)] : []),
    ...(sent.length ? sentItems(sent, type) : []),
  ]
}

/** The counterparty has the document for good: it is not sent again. */
const finalStatuses = [3, 5]

/** The entries of a document on the card of its contract, or of the contract itself. */
export function contractListBtn(
  { edo_id }: { edo_id?: string },
  document: Exchanged,
  type: ExchangedType,
): (PopupItem | 'separator')[] {
  if (!isExchangeOn() || !edo_id) return []
  const { id, edo_status } = document
  const maySend = !isWaiting(type, id) && !finalStatuses.includes(Number(edo_status))
  const sending = maySend ? [sendItem('Отправить по ЭДО', document, type)] : []
  if (!hasStatus(document)) return sending
  const { label = String(edo_status), icon = '', color = '' } = exchangeStatuses.get(edo_status) ?? {}
  return [
    { name: `Статус в ЭДО: ${label}`, icon: `${icon} ${color}`, disabled: true },
    'separator',
    ...sentItems([document], type),
    openItem(document),
    ...sending,
  ]
}
