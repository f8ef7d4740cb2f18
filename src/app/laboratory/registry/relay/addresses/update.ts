/*
 * Brings the addresses of the selected protocols into line with the registry. For each address it
 * gets the codes from our server, looks them up level by level through the relay and saves the
 * levels that were found. A failed search doesn't break off the matching: it is put aside in an
 * array shared by `update` and `register`, and is thrown after the save. The list is reloaded at
 * the end, whatever the outcome of single addresses.
 */
import { progressNotice } from '#lib/dialog/notice.ts'
import { confirmed } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import { format } from '#lib/text/dates.ts'
import type { ProtocolRow } from '../../shared/protocols.ts'
import { FSASync } from '../connection/client.ts'
import {
  ItemFailure,
  relayRuns,
  runThrough,
  serverPath,
  showCount,
  tellNoneSelected,
  tellOutcome,
} from '../run.ts'
import {
  type AddressParts,
  type AddressRegister,
  type FiasRecord,
  matchAddress,
  savedFields,
} from './match.ts'

const alone = relayRuns()

/** Looks up the addresses of the selected protocols in the registry and saves what it finds. */
export const updateAddress = (list: ListFace<ProtocolRow>) =>
  alone(async (signedIn) => {
    // The map keeps one entry per address: protocols with the addresses 5, 5 and 8 give two items.
    // Rows without an address become 0 or NaN, which `update` refuses.
    const addresses = [...new Map(list.selected().map((row) => [Number(row.address), row.address_txt]))]
    if (!addresses.length) return tellNoneSelected()
    const title = `Запускаем процесс получения КЛАДРа из ФГИС? (${addresses.length} шт.)`
    if (!(await confirmed({ title, visit: signedIn }))) return
    const notice = progressNotice('Обработка данных')
    const outcome = await runThrough(signedIn, {
      items: addresses,
      name: ([id, text]) => text || `Адрес ${id}`,
      each: ([id]) => update(id),
      progress: (handled) => showCount(notice, handled, addresses.length),
    })
    list.reload()
    notice.close()
    tellOutcome(outcome, {
      success: ['Обновлено!', 'Информация была актуализирована'],
      counted: 'Обновлено адресов: ',
    })
  })

async function update(id: number): Promise<void> {
  // Catches both 0 and NaN before anything is requested.
  if (!id) throw new ItemFailure('у протокола не указан адрес')
  const { city, ...parts } = await post<Partial<AddressParts>>(`${serverPath}/addressget`, { id })
  if (!city) throw new ItemFailure('у адреса нет кодов ФИАС')
  const failures: unknown[] = []
  const found = await matchAddress({ city, ...parts }, register(failures))
  // Saved before the failures are looked at: if the search for streets fails, the levels down to
  // the town are still recorded, with `actual` 0.
  if (found) await post(`${serverPath}/addresssave`, { id, ...savedFields(found) }, { isChange: true })
  // Comes before the check of `found`, or a failed search for the region would be reported as a
  // region that doesn't exist. There is at most one failure, since the matching ends at the first
  // level that yields nothing.
  if (failures.length) throw failures[0]
  // An address outside Russia ends here too.
  if (!found) throw new ItemFailure('страна или регион не найдены во ФГИС')
}

/**
 * Asks for the whole list in one reply: the match is picked out here by id, so a record left out
 * would pass for an unknown one.
 */
const all = 999_999_999

/** A search that fails finds nothing, so that the levels above it are still saved; its failure is kept. */
function register(failures: unknown[]): AddressRegister {
  async function search(url: string, data: object): Promise<FiasRecord[]> {
    try {
      const items = (await FSASync.send<{ items?: FiasRecord[] }>({ url, data }))?.items
      // A reply without a list is a failure, while an empty list is a valid answer.
      if (!Array.isArray(items)) throw new ItemFailure('ФГИС не выдала список адресов')
      return items
    } catch (failure) {
      failures.push(failure)
      return []
    }
  }
  const today = format('d.m.Y')
  return {
    // Not wrapped in `search`: without the country's record there is nothing to save, so its
    // failure ends the update of this address at once.
    russia: async () => (await FSASync.send<Fields>({ url: 'nsi/api/oksm/643/get' })) ?? {},
    // The subjects are asked for without a parent, which is sent as an empty list.
    objects: (level, parent) =>
      search('nsi/api/fiasAddrobj/get', {
        attrs: [
          { name: 'aolevel', operation: '=', value: level },
          { name: 'parentId', operation: 'in', value: parent === undefined ? [] : [parent] },
          { name: 'actStatus', operation: 'in', value: [1] },
        ],
        fields: 'id offname actStatus aolevel parentId shortname regionCode masterId postcode'.split(' '),
        sort: 'offname',
        limit: all,
      }),
    // Takes the houses whose period includes today: begun by today and not ended before it.
    houses: (street) =>
      search('nsi/api/fiasHouse/get', {
        attrs: [
          { name: 'parentId', operation: 'in', value: [street] },
          { name: 'startDate', operation: 'between', value: ['01.01.0001', today] },
          { name: 'endDate', operation: 'between', value: [today, '01.01.2999'] },
        ],
        limit: all,
      }),
  }
}
