/*
 * Runs the offer actions through the loaded modules to check that add_client turns an offer's
 * recipient into a customer, both without an inn and with one, and that the customer gets the
 * recipient's name.
 */
import { expect, test } from '@playwright/test'
import { tryout } from '#server/engine/tryout.ts'
import { loadModules } from '#server/modules.ts'

const modules = await loadModules()

test("a proposal's recipient becomes a counterparty once, whether or not anybody knows the firm", () => {
  const ask = tryout(...modules)
  const offer = (fields: Record<string, string>) => ask('registers/offers/add', fields) as { id: number }
  const recipients: Record<string, string>[] = [
    { cname: 'ООО «Без ИНН»', rep_fio: 'Иванов Пётр Сергеевич' },
    { cname: 'ООО «Не из реестра»', inn: '7700000000' },
  ]
  for (const fields of recipients) {
    const id = String(offer(fields).id)
    const { cid } = ask('registers/offers/add_client', { id }) as { cid: number }
    expect(ask('customers/info', { id: String(cid) })).toMatchObject({
      res: { cname: fields.cname, tp_zk: 1 },
    })
    // Asking again for the same offer must return the first cid; a duplicate customer would fail
    // here.
    expect(ask('registers/offers/add_client', { id })).toMatchObject({ cid })
  }
})
