import { data, isOn, settingsTaken } from '#lib/data/settings.ts'
import { signal } from '#lib/signal.ts'
import type { Visit } from '#lib/visit.ts'
import type { CustomersSettings } from './settings-tree.ts'

const changed = signal()

export const isExchangeOn = () => isOn(data.sets.customers?.sbis)

/** Notes what the client has learnt of the exchange operator or of the automatic import. */
export function setConnections(state: Pick<CustomersSettings, 'sbis' | 'autoImportBankReport'>): void {
  data.sets.customers = { ...data.sets.customers, ...state }
  changed.tell()
}

export function whenConnectionsChange(act: () => unknown, visit: Visit): void {
  changed.on(act, visit)
  settingsTaken.on(act, visit)
}
