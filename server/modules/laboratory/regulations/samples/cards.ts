/*
 * Sample data for one regulation card and its sets for four kinds of assessment. Each set uses its
 * kind as its id, belongs to card 1 and shares the same templates. The slots name sample documents
 * by the ids that `documents.ts` fixes, so the two must change together.
 */
import { sampleDay } from '#server/samples/days.ts'
import { Assessment } from '../../codes.ts'
import { Document, documentOfElement, replacedElements } from './documents.ts'

export const sampleCards = [
  { name: 'Руководство по качеству, редакция 4', dsing: sampleDay(-1500), comment: 'Действующая редакция' },
]

/**
 * For documents that suit either family of standards; the periodic set has a different document
 * for each and is written out instead.
 */
const inBothFamilies = (slots: Record<string, number>) => ({ 0: slots, 1: slots })

/**
 * Slots 2 to 5 are the same for full assessment and examination, which differ in slots 0 and 1.
 */
const special = { 2: Document.disabled, 3: Document.fire, 4: Document.hydraulic, 5: Document.smallGoods }

/**
 * Form 4 has no file, so the samples also show a form without a template.
 */
const templates = { 1: 'protocol.docx', 2: 'signed.docx', 3: 'act.docx', 5: 'certified.docx' }

/** The id of each is its kind of assessment. */
export const sampleKindSets = [
  {
    tpr: Assessment.periodic,
    modname: 'per1',
    pnum: '{ГГГГ}-{ММ}/{ПП}',
    slots: { 0: { 0: Document.periodic53780 }, 1: { 0: Document.periodic33984 } },
  },
  {
    tpr: Assessment.partial,
    modname: 'chast1',
    pnum: 'Ч-{ГГГГ}-{ММ}/{ПП}',
    slots: inBothFamilies(
      Object.fromEntries(replacedElements.map((_, place) => [place + 1, documentOfElement(place + 1)])),
    ),
  },
  {
    tpr: Assessment.full,
    modname: 'full1',
    pnum: 'П-{ГГГГ}-{ММ}/{ПП}',
    slots: inBothFamilies({ 0: Document.papers, 1: Document.electric, ...special }),
  },
  {
    tpr: Assessment.examination,
    modname: 'obsled1',
    pnum: 'О-{ГГГГ}-{ММ}/{ПП}',
    slots: inBothFamilies({ 0: Document.electric, 1: Document.metal, ...special }),
  },
].map((set) => ({ ...set, id: set.tpr, rk: 1, templates }))
