import { expect, test } from '@playwright/test'
import { actOf } from '../document/assessment/act.ts'
import { completeChecks } from '../document/assessment/checks.ts'
import { rebuildResults } from '../document/assessment/result-texts.ts'
import type { TestDocument } from '../document/document.ts'
import { defset } from '../tables/measurements/overcurrent/phase-zero.ts'
import { copiedDocument } from './copied-document.ts'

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
  const own = { caeit: { 2: { m: '', bc: 77, ch: 1 } }, grounding: { 2: { c: 4, z: 0.01, ch: 1 } } }
  expect(copiedDocument(own, source, measured, lift)).toMatchObject({
    caeit: { 1: { m: 'ПВ3', n: 1000, d: 1, ab: 0, ch: 0 }, 2: { m: 'ВВГ', ab: 0, bc: 77, ch: 1 } },
    grounding: { 1: { c: 2, z: 0, ch: 0 }, 2: { c: 4, z: 0.01, ch: 1 } },
    overcurrent: { 1: { ...defset(), to: 'ВА47', tp: 'C', nt: 16, min: 160 } },
  })
  const ownLoop = { overcurrent: { 1: { ...defset(), ar: 320 } } }
  expect(copiedDocument(ownLoop, source, measured, lift)?.overcurrent).toMatchObject({
    1: { az: 0, ar: 320, tr: 20, emr: 2 },
  })
})

test('a missing block or another layout replaces only a block without readings', () => {
  const fuse = { ...defset(), nt: 25, min: 300 }
  const fuses = { overcurrent: { 1: fuse, 2: fuse, 3: fuse } }
  expect(copiedDocument(source, fuses, measured, lift)).toEqual(source)
  const unmeasured = { grounding: { 1: { c: 2, z: 0, ch: 1 } }, overcurrent: { 1: defset() } }
  expect(copiedDocument(unmeasured, fuses, measured, lift)).toEqual(fuses)
})

test('older keys are read in the source and follow in the copy', () => {
  const copy = copiedDocument({ tab3: { 1: false } }, { tab3: { 1: true } }, ['visualelka'], lift, {
    visualelka: 'tab3',
  })
  expect(JSON.parse(JSON.stringify(copy))).toEqual({ tab3: { 1: true }, visualelka: { 1: true } })
})

test('a copy that fails leaves the document alone', () => {
  const own = { tab2: { 1: 1 } }
  expect(copiedDocument(own, { tab2: { 1: 3 } }, ['tab2', 'main.fire'], lift)).toBeUndefined()
  expect(own).toEqual({ tab2: { 1: 1 } })
})

test('a copied act does not call an untested lift sound', () => {
  const [own, passed]: [TestDocument, TestDocument] = [{}, {}]
  completeChecks(own, false)
  completeChecks(passed, true)
  rebuildResults(passed, lift)
  expect(actOf(copiedDocument(own, passed, ['act'], lift)!).res_ub).toBe('Проверки выполнены не полностью.')
})
