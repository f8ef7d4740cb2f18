import { editManufacturer } from '../../../../system/settings/manufacturers/public.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { Saved } from './editors.ts'
import type { FieldName } from './fields.ts'

/** The field dialog from which a missing entry is created. */
interface Choosing {
  protocol: OpenProtocol
  saved: Saved
  close(): void
  reopen(): unknown
}

/** What "Нет в списке" does, by field. */
export const addfunc: Partial<Record<FieldName, (choosing: Choosing) => unknown>> = {
  factory({ protocol, saved, close, reopen }) {
    close()
    return editManufacturer(0, { onSaved: (reply) => (reply.upd ? saved(reply) : protocol.visit.alive && reopen()) })
  },
}
