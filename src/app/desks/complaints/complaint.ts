import { codeTable } from '#lib/data/codes.ts'
import type { DeskName } from '../desk.ts'
import type { Place } from '../place/place.ts'

/** What differs between the complaints of the two desks. */
export interface ComplaintDesk {
  name: DeskName
  /** The desk's name in the crumbs. */
  title: string
  place: Place
  openRequest(id: number): unknown
  /** The lift desk also issues certificates, reopens complaints and opens a missing answer by itself. */
  isFull: boolean
}

export const complaintsPath = ({ name }: ComplaintDesk, action: string) => `${name}/complaints/${action}`

export const formsArea = ({ name }: ComplaintDesk) => `${name}/complaints`

export const ComplaintType = { other: 1, certificate: 99 } as const

export const complaintTypes = codeTable({
  [ComplaintType.other]: { label: 'Другое (техническая)' },
  2: { label: 'Неисправно освещение' },
  3: { label: 'Лифт трясется' },
  4: { label: 'Лифт шумит' },
  30: { label: 'Зеркало, кнопки, линолеум и т.д.' },
  [ComplaintType.certificate]: { label: 'Нужна справка' },
})

export const Source = { portal: '1', customer: '2', online: '3', phone: '4' } as const

export const sources = [
  { value: Source.customer, label: 'От заказчика' },
  { value: Source.online, label: 'Онлайн' },
  { value: Source.phone, label: 'По телефону' },
  { value: Source.portal, label: 'Портал Мой Лифт' },
]

/** The id 0 stands for nobody. */
export interface Person {
  id: number
  name?: string
  phone?: string
}

export interface Complaint {
  id: number
  info: {
    num: number | string
    complaint?: string
    /** Markup, and its short text. */
    answer?: string
    answercut?: string
    /** Received, to be answered, closed. */
    begindat?: string
    resptime?: string
    enddat?: string
    /** The end of the lift's special control. */
    controldat?: string
    typecomplaint?: number | string
  }
  from?: { name?: string; phone?: string; email?: string }
  /** `lift` is there when the complaint names one. */
  address?: { id: number; name?: string; front?: number; lift?: number }
  whoresponsible?: Person
  foreman?: Person
  mechanic?: Person
  /** The local dispatch office. */
  ids?: Person & { address?: string; phone2?: string }
  /** Stock paragraphs of the answer, as markup. */
  btn?: Partial<Record<'start' | 'end' | 'endMore' | 'reference' | 'reference_end', string>>
  elevators?: { count?: number }
}
