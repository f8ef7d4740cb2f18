/*
 * Adds counterparties by a list of INNs with data from the state register. Each INN is tried
 * separately and gives a text if it fails, so one failure doesn't stop the others.
 */
import { type Firm, isTicked, listOf, Refusal, takes } from '#server/authoring.ts'
import { registeredParty } from '#server/outside/suggestions/parties.ts'
import { counterparties, roles } from './counterparties.ts'
import { headOf } from './employees.ts'
import { noAccess } from './samples.ts'

/** Adds the firm with this INN from the state register, or says why that isn't possible. */
export function importOne(firm: Firm, inn: string, flags: object): string | undefined {
  const table = firm.table(counterparties)
  // Compares the INN alone, without the KPP. An INN listed twice is reported the second time,
  // because the first has already been added.
  if ([...table].some((one) => one.inn === inn)) return `${inn} уже есть`
  const party = registeredParty(inn)
  if (!party) return `${inn} не найден`
  const { name, kpp, ogrn, address, okato, oktmo, management, opf } = party.data
  // An individual entrepreneur has no `management`; the legal form then stands as the position and
  // the registered name as the head's name.
  const funct = management?.post ?? opf.full
  const legal = { cname: party.value, fullcname: name.full_with_opf, inn, kpp: kpp ?? '', ogrn, okato, oktmo }
  const { id } = table.add({ ...legal, address: address.value, funct, kv_ac: noAccess, ...flags })
  table.change(id, headOf(firm, id, { ceo: management?.name ?? name.full, funct }))
}

export const importByInn = takes(['inns', ...roles], ({ fields, firm }) => {
  const inns = listOf(fields.inns)
  const flags = Object.fromEntries(roles.map((role) => [role, isTicked(fields[role]) ? 1 : 0]))
  const problems = inns.flatMap((inn) => importOne(firm, inn, flags) ?? [])
  const mess = problems.map((problem) => `ИНН ${problem}`).join('<br>')
  // With 2 problems among 5 INNs the title says 3 of 5. An empty list is refused too, as 0 equals
  // 0.
  if (problems.length === inns.length) throw new Refusal(200, { title: 'Никто не добавлен', mess })
  return { ok: true, title: `Добавлено: ${inns.length - problems.length} из ${inns.length}`, mess }
})
