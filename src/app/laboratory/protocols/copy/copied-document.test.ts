/*
 * Checks how `copiedDocument` merges another protocol's data into a lift's own document, and what
 * `lostIn` reports as gone afterwards. The early cases cover measured tables, older keys and
 * refused copies. The later ones cover the act and the marks, which can come from different
 * protocols and must still agree; many of them build their documents with `examined`.
 */
import { expect, test } from '@playwright/test'
import { type AssessmentAct, actOf } from '../document/assessment/act.ts'
import { checksOf, completeChecks, setOutcome } from '../document/assessment/checks.ts'
import { completeResults } from '../document/assessment/result-texts.ts'
import type { TestDocument } from '../document/document.ts'
import { defset } from '../tables/measurements/overcurrent/phase-zero.ts'
import { copiedDocument, lostIn } from './copied-document.ts'

const lift = { gost: 0, maindrive: 0 }
const measured = ['caeit', 'grounding', 'overcurrent']
const breaker = {
  ...defset(),
  to: 'ВА47',
  tp: 'C',
  nt: 16,
  min: 160,
  az: 0.4,
  av: 220,
  ar: 550,
  tr: 34.4,
  emr: 3.44,
  ch: 1,
}

const source: TestDocument = {
  caeit: { 1: { m: 'ПВ3', n: 1000, d: 1, ab: 300, ch: 1 }, 2: { m: 'ВВГ', ab: 400, ch: 1 } },
  grounding: { 1: { c: 2, z: 0.03, ch: 1 }, 2: { c: 0, z: 0, ch: 0 } },
  overcurrent: { 1: breaker },
}

test('the installation is copied; readings are neither copied nor lost', () => {
  // Row 2 of `caeit` was measured here: it keeps `bc: 77`, takes the name `ВВГ` and ignores the
  // source's `ab: 400`. Row 1 is new and arrives with zero readings. In `grounding` the source's
  // `c: 0` is empty, so the measured row keeps its own 4.
  const own = { caeit: { 2: { m: '', bc: 77, ch: 1 } }, grounding: { 2: { c: 4, z: 0.01, ch: 1 } } }
  expect(copiedDocument(own, source, measured, lift)).toMatchObject({
    caeit: { 1: { m: 'ПВ3', n: 1000, d: 1, ab: 0, ch: 0 }, 2: { m: 'ВВГ', ab: 0, bc: 77, ch: 1 } },
    grounding: { 1: { c: 2, z: 0, ch: 0 }, 2: { c: 4, z: 0.01, ch: 1 } },
    overcurrent: { 1: { ...defset(), to: 'ВА47', tp: 'C', nt: 16, min: 160 } },
  })
  // The lift's own `ar` stays, and the figures are worked out anew for the copied breaker: 320 /
  // 16 = 20 and 320 / 160 = 2.
  const ownLoop = { overcurrent: { 1: { ...defset(), ar: 320 } } }
  expect(copiedDocument(ownLoop, source, measured, lift)?.overcurrent).toMatchObject({
    1: { az: 0, ar: 320, tr: 20, emr: 2 },
  })
})

test('a missing block or another layout replaces only a block without readings', () => {
  const fuse = { ...defset(), nt: 25, min: 300 }
  // Three rows are another layout than the single row of `source`: `fits` compares whether both
  // have a row 2.
  const fuses = { overcurrent: { 1: fuse, 2: fuse, 3: fuse } }
  expect(copiedDocument(source, fuses, measured, lift)).toEqual(source)
  // `ch: 1` is a mark and not a reading, so these blocks count as unmeasured and give way, even to
  // a missing `grounding`.
  const unmeasured = { grounding: { 1: { c: 2, z: 0, ch: 1 } }, overcurrent: { 1: defset() } }
  expect(copiedDocument(unmeasured, fuses, measured, lift)).toEqual(fuses)
})

test('older keys are read in the source and follow in the copy', () => {
  const copy = copiedDocument({ tab3: { 1: false } }, { tab3: { 1: true } }, ['visualelka'], lift, {
    visualelka: 'tab3',
  })
  // The round trip through JSON compares what would be written out, with the value under both the
  // older and the newer key.
  expect(JSON.parse(JSON.stringify(copy))).toEqual({ tab3: { 1: true }, visualelka: { 1: true } })
})

test('a copy that fails leaves the document alone', () => {
  const own = { tab2: { 1: 1 } }
  // `tab2` could be copied, but `main.fire` needs a `main` that the source lacks, so the whole
  // copy is refused. `own` stays as it was because the work is done on a clone.
  expect(copiedDocument(own, { tab2: { 1: 3 } }, ['tab2', 'main.fire'], lift)).toBeUndefined()
  expect(own).toEqual({ tab2: { 1: 1 } })
})

/**
 * The given act is assigned last, so its values win over the texts that completing the document
 * has written.
 */
function examined(isTested: boolean, act: AssessmentAct, tables: TestDocument = {}): TestDocument {
  const document = { ...tables }
  completeChecks(document, isTested)
  completeResults(document, lift)
  Object.assign(actOf(document), act)
  return document
}

const concluded = { res_assessment: 100, res_extend: '2031-01', NumAct: '7', DateAct: '2026-01-10' }

test('a copied act brings its items, but nothing that concludes about the other lift', () => {
  // The empty `res_visual` must survive too: the lift's own text is kept even when it is blank,
  // while `res_dop` comes from the source.
  const own = examined(false, { NumAct: '12', res_visual: '' })
  const other = examined(true, { ...concluded, res_visual: 'Всё исправно', res_dop: 'Сменить канаты' })
  const { act } = JSON.parse(JSON.stringify(copiedDocument(own, other, ['act'], lift)))
  expect(act).toMatchObject({
    res_ub: 'Проверки выполнены не полностью.',
    NumAct: '12',
    res_visual: '',
    res_dop: 'Сменить канаты',
  })
  // The copy holds these keys as undefined, and JSON leaves such keys out, hence the round trip
  // above.
  for (const key of ['res_assessment', 'res_extend', 'DateAct']) expect(act).not.toHaveProperty(key)
})

test('copied marks do not clear what this lift has failed', () => {
  const items = [{ val: 0, tab: 'requirements', tn: 1, tv: 5, crit: 1, days: 0, text: 'Износ' }]
  const own = examined(true, { ...concluded, items }, { requirements: { 5: 2, 6: 0 } })
  const copy = copiedDocument(own, { requirements: { 5: 1, 6: 1 } }, ['requirements'], lift)!
  // An item of the lift's own act names requirement 5, so its mark goes back to 2; requirement 6
  // has no item and takes the source's 1.
  expect(copy.requirements).toEqual({ 5: 2, 6: 1 })
  // Without `safety` the document goes by its findings instead: `rid: 5` marks that row of `tab2`
  // as failed again.
  const periodic = { act: { crit: [{ text: 'Износ', gost: '', rid: 5, val: 0 }] } }
  expect(copiedDocument(periodic, { tab2: { 5: 1, 6: 1 } }, ['tab2'], lift)?.tab2).toEqual({ 5: 2, 6: 1 })
})

test('a lift that carries firefighters does not keep their requirements excluded', () => {
  const own = { main: { fire: 1 }, fire: { 5: 3 } }
  const other = { main: { fire: 2 }, fire: { 5: 1 } }
  // Only the switch is copied, so it acts on the lift's own table and resets mark 3 to 0. When
  // `fire` is named as well, the source's table is taken as it is.
  expect(copiedDocument(own, other, ['main.fire'], lift)).toEqual({ main: { fire: 2 }, fire: { 5: 0 } })
  expect(copiedDocument(own, other, ['main.fire', 'fire'], lift)).toEqual(other)
})

test('what a copy would take from this lift is named once', () => {
  const [sound, failed] = [examined(true, {}), examined(true, {})]
  setOutcome(failed, checksOf('elv')[0]!, 2)
  failed.requirements = { 5: 2 }
  const copied = copiedDocument(
    failed,
    { ...sound, requirements: { 5: 1 } },
    ['elv', 'requirements', 'act'],
    lift,
  )!
  // The copy comes first and the lift's own document second. Findings are told apart by their
  // text, so one that turns up twice gives a single line.
  expect(lostIn(copied, failed, { mname: 'full1' })).toEqual([
    'Тормоз не останавливает привод лифта',
    'Не выполняется: требование 5',
  ])
  expect(lostIn(copied, sound, { mname: 'full1' })).toEqual([])
  const [dark, lit] = [{ visualelka: { 1: true, 4: false } }, { visualelka: { 1: true, 4: true } }]
  expect(lostIn(lit, dark, { mname: 'per1' })).toEqual(['Визуальный контроль не пройден: Освещение'])
})

test('a failed check has its item, whether the marks or the act were copied', () => {
  const [sound, failed] = [examined(true, {}), examined(true, {})]
  setOutcome(failed, checksOf('elv')[0]!, 2)
  // The first copy joins the lift's failed mark with a sound act, the second a failed mark from
  // the source with the lift's sound act. Both must end with exactly one item.
  for (const copy of [
    copiedDocument(failed, sound, ['act'], lift),
    copiedDocument(sound, failed, ['elv'], lift),
  ])
    expect(actOf(copy!).items).toMatchObject([{ text: 'Тормоз не останавливает привод лифта' }])
})
