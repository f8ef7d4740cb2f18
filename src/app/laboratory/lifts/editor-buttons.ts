import { CMCustomer } from '#app/system/customers/public.ts'
import type { Row } from '#lib/server/request.ts'

/** The new entry is not chosen by itself: the cell keeps its value. */
export const addsCounterparty = (title: string, role: 'tp_sc' | 'tp_ow') => ({
  button: { title, act: () => CMCustomer.add({ presets: { [role]: 1 }, onSaved: () => {} }) },
})

export const addsEmployee = (title: string, of: 'scid' | 'owner', missing: string) => ({
  button: { title, act: (lift: Row) => CMCustomer.adduser(Number(lift[of]), { onSaved: () => {} }) },
  refuses: (lift: Row) => (Number(lift[of]) > 0 ? undefined : missing),
})
