import { html } from 'lit-html'
import { addRequest } from '#app/laboratory/requests/public.ts'
import type { PopupEntry } from '#lib/widgets/popup-menu.ts'
import { type Contract, is, Kind } from '../contract.ts'
import { requestPresets } from '../rules.ts'
import { shownDate } from './wording.ts'

/** The requests under a contract, or under its agreement `agrid`, after the entry that adds one. */
export const requestEntries = (
  contract: Contract,
  agrid: number,
  requests: { id: number; date: string; cnt: number }[],
): PopupEntry[] => [
  {
    name: 'Добавить заявку',
    icon: 'fas fa-plus',
    access: 'laboratory/requests/add',
    action: () =>
      addRequest(
        { cid: contract.cid, aid: contract.id, agrid },
        {
          presets: requestPresets(contract),
          submit: html`<i class="fas fa-plus" aria-hidden="true"></i> Добавить`,
        },
      ),
  },
  ...requests.map(({ id, date, cnt }) => ({
    name: `${cnt} шт. от ${shownDate(date)}`,
    href: `#/laboratory/list/id/${id}`,
  })),
]

/** Served lifts are bound on a page of the lift desk. */
export const bindsLifts = ({ tp }: Contract) => is(tp, Kind.maintenance)

/** The lifts that a contract or its agreement `agrid` takes in or leaves out. */
export const bindingEntries = ({ id }: Contract, agrid: number, direction: 'in' | 'out'): PopupEntry[] => [
  { name: 'Добавить', icon: 'fas fa-plus', href: `#/maintenance/contract/${id}/add/${agrid}/${direction}` },
  { name: 'Убрать', icon: 'fas fa-minus', href: `#/maintenance/contract/${id}/remove/${agrid}/${direction}` },
]
