/*
 * Checks that the sample data of the modules is consistent and that the endpoints answer correctly
 * over it. Some tests read one shared firm directly and compare references, dates and numbers.
 * Those that send requests call tryout anew and take some of their expected values from the shared
 * firm. Several expected counts are written out as numbers, so a change to the samples can require
 * a change here.
 */
import { expect, test } from '@playwright/test'
import { today } from '#server/authoring.ts'
import { Firm } from '#server/engine/firm.ts'
import { tryout } from '#server/engine/tryout.ts'
import { loadModules } from '#server/modules.ts'
import { declension } from '#server/samples/people.ts'
import { agreements } from './contracts/agreements.ts'
import { contracts } from './contracts/contracts.ts'
import { counterparties } from './customers/counterparties.ts'
import { employees } from './customers/employees.ts'
import { Assessment, Status } from './laboratory/codes.ts'
import { lifts } from './laboratory/requests/lifts.ts'
import { requests } from './laboratory/requests/requests.ts'

const modules = await loadModules()
/**
 * The tests share this firm and just read it. The one deletion below goes through a tryout
 * instead.
 */
const firm = new Firm(modules)

test('samples have only declared fields and codes, and point at records that exist', () => {
  const entities = modules
    .flatMap(({ entities = [] }) => entities)
    .filter(({ path }) => !path.startsWith('samples/'))
  // A set names a fault once however many records have it, and collecting them shows all faults in
  // one run instead of stopping at the first.
  const faults = new Set<string>()
  for (const { path, fields } of entities) {
    // id and ufiles are taken out first, or they would go through the check for declared fields
    // too.
    for (const { id: _id, ufiles: _files, ...record } of firm.table(path)) {
      for (const [name, value] of Object.entries(record)) {
        const field = fields[name]
        // Treats a single value and a list alike and drops empty ones, so [3, 0] leaves [3]. Thus
        // 0 counts as no reference and is not looked up.
        const given = [value].flat().filter(Boolean)
        // This case has to come first, because the later ones read properties of field.
        if (!field) faults.add(`${path}: ${name} is not declared`)
        else if (value === undefined) faults.add(`${path}: ${name} is undefined`)
        else if (given.some((one) => field.of && !firm.table(field.of).find(Number(one))))
          faults.add(`${path}: ${name} points at nothing`)
        else if (given.some((one) => field.codes && !field.codes[String(one)]))
          faults.add(`${path}: ${name} has an unknown code`)
      }
    }
  }
  expect([...faults]).toEqual([])
})

test("a request lies within its customer's contract, and a lift's people work where the lift says", () => {
  const wrongRequests = [...firm.table(requests)].filter(({ cid, aid, agrid, dsing }) => {
    const contract = firm.table(contracts).find(aid)!
    const agreement = firm.table(agreements).find(agrid)
    // Both end days belong to the contract: a request dated on dend is within it, provided that
    // day isn't in the future.
    const isWithin = contract.dstart <= dsing && dsing <= contract.dend && dsing <= today()
    // An agreement is optional, but one that is found must belong to the same contract as the
    // request.
    return contract.cid !== cid || !isWithin || (agreement && agreement.agree_id !== aid)
  })
  // Gives undefined for a missing employee, which differs from a stored company id and so marks
  // the lift as wrong.
  const employer = (id: number) => firm.table(employees).find(id)?.cid
  const wrongLifts = [...firm.table(lifts)].filter(
    ({ scid, prorab, owner, uowner, tdate, pdate }) =>
      employer(prorab) !== scid || employer(uowner) !== owner || tdate > today() || pdate > today(),
  )
  // At most three records are printed to keep a failure readable; a single one is enough to fail.
  expect([...wrongRequests, ...wrongLifts].slice(0, 3)).toEqual([])
})

test('the sample engineer has a lift of every kind in every status', () => {
  const own = firm.table(lifts).pointingAt('sip', 2)
  // Each entry is a pair of kind and status, and the set drops repeats. With 3 kinds and 5
  // statuses it would have to hold 15 different pairs.
  const cases = new Set(own.map(({ zid, pstat }) => `${firm.table(requests).find(zid)?.tp} ${pstat}`))
  expect(cases.size).toBe(Object.keys(Assessment).length * Object.keys(Status).length)
})

test('every counterparty has a name and a valid tax number of its own', () => {
  // The number of weights decides how many leading digits count. For 123456789 with the nine
  // weights below the sum is 279, and 279 % 11 is 4, so the tenth digit must be 4. The last % 10
  // turns a remainder of 10 into 0.
  const checkDigit = (inn: string, weights: number[]) =>
    String((weights.reduce((sum, weight, index) => sum + weight * Number(inn[index]), 0) % 11) % 10)
  // A longer number has two check digits, and the second is computed over eleven digits, the first
  // check digit among them. Any length other than 10 or 12 fails, because the rest after the tenth
  // digit must be exactly two characters.
  const isValid = (inn: string) =>
    inn.length === 10
      ? inn[9] === checkDigit(inn, [2, 4, 10, 3, 5, 9, 4, 6, 8])
      : inn.slice(10) ===
        checkDigit(inn, [7, 2, 4, 10, 3, 5, 9, 4, 6, 8]) + checkDigit(inn, [3, 7, 2, 4, 10, 3, 5, 9, 4, 6, 8])
  const all = [...firm.table(counterparties)]
  // Tax numbers must differ across counterparties and the firm's own organisations together, while
  // names are compared among counterparties alone.
  const numbers = [...all, ...firm.table('system/sys/orgs')].map(({ inn }) => String(inn))
  expect(numbers.filter((inn) => !isValid(inn))).toEqual([])
  expect(new Set(numbers).size).toBe(numbers.length)
  expect(new Set(all.map(({ cname }) => cname)).size).toBe(all.length)
})

test('names are declined', () => {
  // The cases are separated by ":!!:" and the instrumental is the fifth, hence index 4. Within a
  // case "::" separates surname, name and patronymic.
  const instrumental = (fname: string, name: string, oname: string, gender: number) =>
    declension({ fname, name, oname, gender }).split(':!!:')[4]
  expect(instrumental('Орлов', 'Павел', 'Юрьевич', 1)).toBe('Орловым::Павлом::Юрьевичем')
  expect(instrumental('Орлова', 'Мария', 'Петровна', 2)).toBe('Орловой::Марией::Петровной')
})

test('selects offer what belongs to the choice before them', () => {
  const ask = tryout(...modules)
  const cases: [path: string, asked: string, count: number][] = [
    ['customers/helper', 'd[input]=list&d[tp_sp]=1', 24],
    ['customers/helper', 'd[input]=contract&d[cid]=1&d[tp]=10', 2],
    ['laboratory/requests/helper', `d[input]=aidlist&d[cid]=1&d[tp]=1&d[dsing]=${today()}`, 1],
    ['laboratory/requests/helper', 'd[input]=agreeList&d[cid]=1', 2],
    ['laboratory/requests/data/helper', 'd[input]=prorab', 0],
    ['laboratory/requests/data/helper', 'd[input]=ltp', 5],
    ['laboratory/measuring/place/hint', '', 62],
  ]
  // The query is also passed as the message, so a failure in the loop tells which case it was.
  for (const [path, asked, total_count] of cases)
    expect(ask(path, asked), asked).toMatchObject({ total_count })
})

test('joined columns, counters and the search follow a change', () => {
  const ask = tryout(...modules)
  // Read before the deletion, so that the last check can expect one less.
  const { work } = ask('dashboard/data/indicators', '') as { work: number }
  const idnum = firm.table(lifts).find(4)!.idnum
  // Matches a reply that has lift 4 among its protocols, whatever else was found.
  const hit = { protocols: { items: expect.arrayContaining([expect.objectContaining({ id: 4 })]) } }
  expect(ask('laboratory/requests/info', 'id=1')).toMatchObject({ res: { added: 10 } })
  expect(ask('system/globalsearch', { q: `лифт ${idnum}` })).toMatchObject(hit)
  // Lift 4 belongs to request 1, so the counter there falls from 10 to 9, and the search must stop
  // finding it.
  ask('laboratory/requests/delete', 'id=4')
  expect(ask('laboratory/requests/info', 'id=1')).toMatchObject({ res: { added: 9 } })
  expect(ask('system/globalsearch', { q: `лифт ${idnum}` })).not.toMatchObject(hit)
  expect(ask('dashboard/data/indicators', '')).toMatchObject({ work: work - 1 })
})

test('a joined reference is shown and filtered by its caption', () => {
  const ask = tryout(...modules)
  const rcid_txt = firm.captionOf('customers', 1)
  // endRow limits the reply to one row, while recordsFiltered still counts all matches. That is
  // why it is compared with all lifts whose request belongs to customer 1.
  const reply = ask('laboratory/requests/data/list', {
    'filterModel[rcid][type]': 'equals',
    'filterModel[rcid][filter]': rcid_txt,
    endRow: '1',
  })
  const own = [...firm.table(lifts)].filter(({ zid }) => firm.table(requests).find(zid)?.cid === 1)
  expect(reply).toMatchObject({ rows: [{ rcid: 1, rcid_txt }], recordsFiltered: own.length })
})
