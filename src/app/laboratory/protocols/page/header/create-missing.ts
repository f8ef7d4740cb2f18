/*
 * Creates an entry that the field dialog's list lacks. Each function closes that dialog, opens the
 * one for the new entry and passes the outcome to `saved`, so the header updates as after an
 * ordinary choice.
 */
import { CMCustomer } from '#app/system/customers/public.ts'
import { editManufacturer } from '#app/system/settings/manufacturers/public.ts'
import { tell } from '#lib/dialog/question.ts'
import { post, type Reply } from '#lib/server/request.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'
import type { Saved } from './editors.ts'
import type { FieldName } from './fields.ts'

/** The field dialog from which a missing entry is created. */
interface Choosing {
  protocol: OpenProtocol
  saved: Saved
  close(): void
  reopen(): unknown
}

/** Sets the record that a dialog has just created on the protocol. */
const setting =
  (name: FieldName, { protocol, saved }: Choosing) =>
  async ({ id }: Reply) => {
    // `saved` needs the reply of this edit, because its `upd` holds the protocol's changed fields;
    // the creation's reply gives just the id.
    if (id) saved(await post(`${protocols}/edit`, { id: protocol.id, [name]: id }))
  }

const firm = (name: 'scid' | 'owner', role: string) => (choosing: Choosing) => {
  choosing.close()
  return CMCustomer.add({ presets: { [role]: 1 }, onSaved: setting(name, choosing) })
}

const representative =
  (name: 'prorab' | 'uowner', of: 'scid' | 'owner', needs: string) => (choosing: Choosing) => {
    // A missing organisation becomes 0 or NaN, and the message appears with the choosing dialog
    // still open.
    const cid = Number(choosing.protocol.record[of])
    if (!cid) return tell('error', 'Ошибка!', needs)
    choosing.close()
    return CMCustomer.adduser(cid, { onSaved: setting(name, choosing) })
  }

/** What "Нет в списке" does, by field. */
export const addfunc: Partial<Record<FieldName, (choosing: Choosing) => unknown>> = {
  scid: firm('scid', 'tp_sc'),
  owner: firm('owner', 'tp_ow'),
  prorab: representative('prorab', 'scid', 'Сначала нужно указать спец. организацию'),
  uowner: representative('uowner', 'owner', 'Сначала нужно указать владельца'),
  factory({ protocol, saved, close, reopen }) {
    close()
    return editManufacturer(0, {
      // Without `upd` the protocol has not changed, so the choice is offered again, unless the
      // visit has ended.
      onSaved: (reply) => (reply.upd ? saved(reply) : protocol.visit.alive && reopen()),
    })
  },
}
