/*
 * Turns what the forms of both desks send into stored records and fills the card of a served
 * address. The address forms go through a wrapper that puts an id of the address directory in
 * place of the text before the ordinary add or edit endpoint runs. Lifts and intercoms are added
 * in bulk and take their people and contract from their house.
 */
import {
  addEndpoint,
  type Call,
  type Endpoint,
  type Entity,
  editEndpoint,
  numberOf,
  Refusal,
  type Row,
  recordOf,
  takes,
  textOf,
} from '#server/authoring.ts'
import { addressIdOf } from '../../addresses/resolve.ts'

/** The add and edit paths of an entity whose form names a house by its text, or by a picked suggestion. */
export function savedWithAddress(entity: Entity, field: string): Record<string, Endpoint> {
  // An edit that doesn't mention the address passes straight on. If the text equals the one shown
  // for the stored record and no suggestion was picked, the stored id is kept without resolving
  // the text again. The id is then sent as text under the entity's own field.
  const resolving = (endpoint: Endpoint): Endpoint => ({
    handle(call) {
      const { address, 'dd-address': picked, ...fields } = call.fields
      if (address === undefined) return endpoint.handle(call)
      const stored = Number(call.firm.table(entity.path).find(numberOf(fields.id))?.[field] ?? 0)
      const shown = call.firm.table(entity.path).shown(numberOf(fields.id))
      const isSame = !picked && stored > 0 && textOf(address) === shown?.address_txt
      const id = isSame ? stored : addressIdOf(call.firm, textOf(address), picked)
      if (!id) throw new Refusal(400, { mess: 'Укажите адрес', field: 'address' })
      return endpoint.handle({ ...call, fields: { ...fields, [field]: String(id) } })
    },
    // These three names are removed before the wrapped endpoint looks for unknown fields, so it
    // can't report them; the other names still reach it.
    unknown({ firm, fields: { address: _text, 'dd-address': _picked, add_more: _more, ...fields } }) {
      return endpoint.unknown({ firm, fields })
    },
  })
  return {
    [`${entity.path}/add`]: resolving(addEndpoint(entity)),
    [`${entity.path}/edit`]: resolving(editEndpoint(entity)),
  }
}

/** Adds the lifts or intercoms of the numbered rows, with the other data of their house. Empty rows are skipped. */
export const bulkAdd = (
  entity: Entity,
  addresses: Entity,
  columns: string[],
  initially: () => Partial<Row> = () => ({}),
) =>
  takes(['address', 'elvs', 'ins', 'front', ...columns], ({ fields, firm }) => {
    const house = firm.table(addresses.path).find(numberOf(fields.address))
    if (!house) throw new Refusal(200, { title: 'Ошибка', mess: 'Не указан адрес' })
    // Each column arrives as an object keyed by row number. For row "1" this collects front and
    // the other columns as pairs of name and trimmed text.
    const cellsOf = (n: string) =>
      ['front', ...columns].map((name) => [name, textOf(recordOf(fields[name])[n]).trim()])
    // Just the keys of ins matter, as they list the row numbers. A row with nothing but spaces
    // counts as empty.
    const typed = Object.keys(recordOf(fields.ins))
      .map(cellsOf)
      .filter((cells) => cells.some(([, value]) => value))
    if (!typed.length) throw new Refusal(200, { title: 'Ошибка', mess: 'Заполните хотя бы одну строку' })

    // These values are spread after the initial ones and win over them. A row with an empty front
    // is stored with 0.
    const { id: address_id, foreman, mechanic, client, agreement } = house
    const table = firm.table(entity.path)
    const rows = typed.map((cells) => {
      const { front, ...rest } = Object.fromEntries(cells)
      const own = { ...rest, front: Number(front), address_id, foreman, mechanic, client, agreement }
      return table.shown(table.add({ ...initially(), ...own }).id)
    })
    return { ok: true, title: `Добавлено: ${rows.length}`, rows }
  })

/**
 * Without a contract the spread adds nothing, so the three agree_ keys are absent, not empty.
 */
export function addressCard(address: Row, { firm }: Call) {
  const contract = firm.table('customers/contracts').find(Number(address.agreement))
  return {
    ...address,
    address_short: address.short_address,
    client_id: address.client,
    client_name: address.client_txt,
    ...(contract && { agree_id: contract.id, agree_num: contract.cnum, agree_sign: contract.dsing }),
  }
}
