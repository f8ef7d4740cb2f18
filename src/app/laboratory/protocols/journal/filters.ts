/*
 * Holds the filters of the protocol journal: the named presets of its menu, the special ones that
 * a link or a button asks for, and the one it starts with. The signature codes defined here are
 * also what the signing column shows and what tells a signing filter from an ordinary one.
 */
import type { FilterModel } from '#lib/grid/interface.ts'
import { anyOf } from '#lib/grid/list/face.ts'
import { preference } from '#lib/preference.ts'
import { isAdministrator } from '#lib/session/session.ts'
import { Status } from '../../codes.ts'

/** How a protocol's electronic signatures stand: `etp` of a row. */
export const Signing = {
  none: 0,
  needed: 1,
  awaited: 5,
  beingChecked: 10,
  failed: 60,
  complete: 70,
  /** Only in a filter: the user's own signature is missing. */
  ownAwaited: 99,
} as const

const unfinished = { status: anyOf(Status.new, Status.draft, Status.inWork) }

export const presets: [name: string, filter: FilterModel][] = [
  ['Показать все', {}],
  ['Еще не сданы', unfinished],
  ['В работе', { status: anyOf(Status.inWork) }],
  ['Черновики', { status: anyOf(Status.draft) }],
  ['На утверждении', { status: anyOf(Status.onApproval) }],
  ['К публикации', { status: anyOf(Status.approved) }],
  ['Опубликованные', { status: anyOf(Status.published) }],
  ['Нужно подписать ЭЦП', { etp: anyOf(Signing.needed) }],
  ['Подписано всеми ЭЦП', { etp: anyOf(Signing.complete) }],
]

export const withoutAct: FilterModel = {
  has_act: anyOf(0),
  status: anyOf(Status.approved, Status.sent, Status.published),
}

/**
 * Among the filters here only this one contains `ownAwaited`, and `isToSign` relies on that to
 * recognise it.
 */
export const toSign: FilterModel = {
  etp: anyOf(Signing.none, Signing.needed, Signing.failed, Signing.ownAwaited),
  status: anyOf(Status.approved),
}

/**
 * Filter values are compared as text, hence String. The preset "Нужно подписать ЭЦП" holds only
 * `needed`, so it gives false, as does a filter without `etp`.
 */
export const isToSign = ({ etp }: FilterModel) => Boolean(etp?.values?.includes(String(Signing.ownAwaited)))

const savedFilter = preference<FilterModel | undefined>('saveFilter_ProtocolsList', 'browser', undefined)
const wasOpened = preference('ProtocolsListCLX', 'window', false)

/** The first journal of a window shows what is up to its user. */
export function firstFilter(): FilterModel | undefined {
  // A saved filter takes precedence, and a journal already opened in this window gets no first
  // filter again.
  if (savedFilter.get() || wasOpened.get()) return undefined
  wasOpened.set(true)
  // Administrators start with what awaits approval or is approved, other users with what is not
  // finished yet.
  return isAdministrator() ? { status: anyOf(Status.onApproval, Status.approved) } : unfinished
}
