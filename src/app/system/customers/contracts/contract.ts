import { codeTable } from '#lib/data/codes.ts'
import { contractKinds } from '#lib/data/contracts.ts'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import type { Exchanged } from '../exchange/menus.ts'
import { inKopecks } from '../kopecks.ts'

export const contractsPath = 'customers/contracts'

type Amount = number | string | null

/** Prices per lift, in roubles: periodic, partial and full assessment, and examination. */
export type Prices = Partial<Record<(typeof priceFields)[number], Amount>>

/** In the order of the kinds of assessment, 1 to 4. */
export const priceFields = ['price_per', 'price_cht', 'price_full', 'price_sur'] as const

export type Payment = {
  /** A `Pay`. */
  pay?: Amount
  /** The amount of a partial prepayment, and its `Unit`. */
  prepay?: Amount
  pay_tp?: Amount
}

export type Term = {
  /** Set for a one-off contract. */
  ctp?: Amount
  /** A `Counted`. */
  cntp?: Amount
  /** The term in days, whether it counts from payment, and its end. */
  cndd?: Amount
  cnpay?: Amount
  cndat?: string | null
}

type Terms = Prices & Payment & Term

export type Contract = Terms & {
  id: number
  cnum: string
  /** The counterparty, its names and its phone. */
  cid: number
  cname?: string
  fullcname?: string
  phone?: string
  /** A `Kind`. */
  tp: number | string
  /** Our own organisation. */
  mc?: number | string
  /** Signed on; in force from and until. */
  dsing?: string
  dstart?: string
  dend?: string
  sts?: number
  /** Number of lifts. */
  quan?: Amount
  /** Who signs for the counterparty, and on what ground. */
  signed?: Amount
  signed_txt?: string
  signed_info?: string
  comment?: string
  /** Null without a scan. */
  scan?: unknown
  ufiles?: StoredFile[]
  edo_status?: Amount
  /** Its id at the exchange operator, and the counterparty's. */
  edo?: string
  edo_id?: string
  requests?: { id: number; date: string; sum: number; tp?: number | string }[]
  invoice?: (Exchanged & { num: string; date: string; price: Amount; paid?: string | null })[]
  act?: (Exchanged & { num: string; date: string; signed?: unknown })[]
}

export const Kind = { assessment: '10', maintenance: '30', supply: '199' }
export const Pay = { inAdvance: '1', partlyInAdvance: '2', afterwards: '3' }
export const Unit = { none: '0', percent: '1', roubles: '2' }
export const Counted = { workingDays: '0', calendarDays: '1', fixedDate: '5' }

/** Codes come as numbers or as texts. */
export const is = (value: unknown, code: string) => String(value) === code

/** What the editor offers; the register names kinds by the core's list, which differs. */
export const offeredKinds = codeTable({
  10: { label: 'Освидетельствование лифтов' },
  30: { label: 'Обслуживание лифтов' },
  50: { label: 'Монтаж (замена) лифтов' },
  199: { label: 'Договор с поставщиком' },
  200: { label: 'Прочее (закупки)' },
  201: { label: 'Прочее (продажи)' },
})

export const statuses = codeTable({
  0: { label: 'Договор активен', filter: 'Действует', icon: 'fas fa-check', color: 'text-success' },
  1: { label: 'Срок действия договора истек', filter: 'Истек', icon: 'fas fa-xmark', color: 'text-danger' },
  2: {
    label: 'Договор еще не вступил в силу',
    filter: 'Не вступил в силу',
    icon: 'far fa-clock',
    color: 'text-warning',
  },
})

export const flags = Object.entries({
  ch_sg: 'Подписан',
  ch_ho: 'Получен оригинал',
  ch_gc: 'Гос.контракт',
  ch_fn: 'Завершенный',
  ch_arch: 'Архивный',
})

export const kindName = (kind: unknown) =>
  (offeredKinds.get(kind) ?? contractKinds.get(kind))?.label ?? String(kind ?? '')

export const priceSum = (prices: Prices) =>
  inKopecks(priceFields.reduce((sum, name) => sum + (Number(prices[name]) || 0), 0))

/** The kinds of assessment that have a price. */
export const pricedKinds = (prices: Prices): string[] =>
  priceFields.flatMap((name, index) => (Number(prices[name]) > 0 ? String(index + 1) : []))
