/*
 * Runs stored defects through repairDefects and checks three results together: the repaired
 * defect, the marks set in the table, and the list of defects left without a requirement.
 */
import { expect, test } from '@playwright/test'
import type { Finding } from '../document/act/act.ts'
import type { TestDocument } from '../document/document.ts'
import { repairDefects } from './repairs.ts'

const hints = [
  { id: 1, title: '', rid: 12 },
  { id: 2, title: '', rid: 0 },
]

test('old defects are normalised and linked', () => {
  // The second case shows the whole path: 999 is out of range and becomes 0, the hint with id 1
  // then gives 12, and row 12 is marked 2, failed.
  const cases: [stored: Partial<Finding>, repaired: Partial<Finding>, marks: object, unlinked?: object][] = [
    [{ val: '1', rid: '30', fixdays: '99' }, { val: 1, rid: 30, fixdays: 5 }, {}],
    [{ val: 1, rid: 999, fixdays: -1 }, { rid: 12, fixdays: 5 }, { 12: 2 }],
    [{ rid: 7 }, { rid: 7 }, { 7: 2 }],
    [{ val: 2, text: ' Изношен шкив ОС ' }, { rid: 43 }, { 43: 2 }],
    [{ text: 'изношен шкив ОС' }, { rid: 0 }, {}, { text: 'изношен шкив ОС', hasHint: false }],
  ]
  for (const [stored, repaired, marks, unlinked] of cases) {
    // The null puts the defect at place 1, the key expected after the list becomes an object.
    const def = [null, { text: 'Дефект', gost: '', val: 0, rid: 0, ...stored }]
    const document: TestDocument = { tab2: {}, act: { def } }
    expect(repairDefects(document, hints)).toEqual(unlinked ? [unlinked] : [])
    expect(document.act?.def).toEqual({ 1: expect.objectContaining(repaired) })
    expect(document.tab2).toEqual(marks)
  }
})
