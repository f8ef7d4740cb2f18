/*
 * Runs the instrument handlers against sample data, checking that handovers move instruments
 * between holders and that the fill from protocols can be repeated. Each test makes its own
 * tryout, and the steps within one build on what earlier steps stored, so their order matters.
 */
import { expect, test } from '@playwright/test'
import { today, type Values } from '#server/authoring.ts'
import { tryout } from '#server/engine/tryout.ts'
import { loadModules } from '#server/modules.ts'

const modules = await loadModules()

test('a handover takes instruments from their holders, unless the staff may share them', () => {
  const ask = tryout(...modules)
  const handOver = (dto: number, instruments: string) =>
    ask('laboratory/measuring/place/add', `dto=${dto}&dplace=${today()}&limit=0&${instruments}`)
  const holders = (id: number) =>
    (ask('laboratory/measuring/info', `id=${id}`) as { res: { place: string } }).res.place.split(', ')
  const free = () =>
    (
      ask('laboratory/measuring/hint', `d[input]=list&d[free]=1&d[date]=${today()}`) as {
        total_count: number
      }
    ).total_count

  // Instrument 1 starts with an engineer and 31 in the store, so the handover below takes just one
  // from the free ones.
  const [before, freeBefore] = [holders(1), free()]
  handOver(1, 'mid_1=1&mid_3=31')
  expect(holders(1)).toHaveLength(1)
  expect(holders(1)).not.toEqual(before)
  expect(holders(31)).toEqual(holders(1))
  expect(free()).toBe(freeBefore - 1)

  ask('laboratory/settings', 'save=true&name=mes_many_user&val=true')
  handOver(2, 'mid=1')
  expect(holders(1)).toHaveLength(2)
  // An empty number is dropped, which leaves no instrument to hand over.
  expect(() => handOver(2, 'mid_1=')).toThrow('Укажите средство измерения')
})

test('the quick fill records once who used an instrument in a protocol', () => {
  const ask = tryout(...modules)
  const records = () =>
    (ask('laboratory/measuring/replace/list', 'startRow=0&endRow=1') as { records: number }).records
  const fillFrom = (status: number) =>
    ask('laboratory/measuring/replace/auto', `dplace=2000-01-01&eplace=${today()}&mid=${status}`)
  // Fills in what the sample protocols lack, so that later differences come from protocol 4 alone.
  fillFrom(3)
  const before = records()
  const { id, tdate, pdata } = (ask('laboratory/requests/protocols/info', 'id=4') as { res: Values }).res
  const document = { ...Object(pdata), pribors: { 31: true, 32: false } }
  ask('laboratory/requests/protocols/edit', { id: String(id), pdata: JSON.stringify(document) })

  // Protocol 4 is below status 9, so nothing is added. From 6 it is read: 31 is added, 32 is
  // skipped for its false, and the second run finds the record there.
  fillFrom(9)
  expect(records()).toBe(before)
  fillFrom(6)
  fillFrom(6)
  expect(records()).toBe(before + 1)
  expect(ask('laboratory/measuring/place/info', 'id=31&page=1')).toMatchObject({
    res: expect.arrayContaining([expect.objectContaining({ dplace: tdate, eplace: tdate })]),
  })
})
