/*
 * Imports several counterparties at once from a pasted list of INNs, giving them the same roles.
 * `innsIn` feeds both the validity check and the submitted data, so what is sent is the very list
 * that was checked.
 */
import type { Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { roleTicks } from './counterparty.ts'

/**
 * Drops empty pieces and repeats, keeping the first order: "7, 8;7" gives 7 and 8.
 */
const innsIn = (text: string) => [...new Set(text.split(/[\s,;]+/).filter(Boolean))]

/**
 * Names the first wrong INN. An empty string means valid, as `setCustomValidity` expects.
 */
function problemOf(inns: string[]): string {
  const wrong = inns.find((inn) => !/^(\d{10}|\d{12})$/.test(inn))
  if (wrong) return `«${wrong}» — не ИНН: нужно 10 или 12 цифр`
  return inns.length ? '' : 'Укажите хотя бы один ИНН'
}

const importer = dialogForm({
  area: 'system/customers',
  id: 'FormQuitImport',
  title: 'Быстрый импорт по ИНН',
  icon: 'fas fa-user-plus',
  add: 'customers/import',
  isLongWork: true,
  submit: 'Импортировать',
  fields: [
    field.area('inns', 'ИНН', {
      rows: 6,
      required: true,
      hint: 'По одному в строке, через пробел или запятую',
    }),
    ...roleTicks(6),
  ],
  initial: () => ({ tp_zk: 1 }),
  ready(dialog) {
    const inns = () => innsIn(dialog.text('inns'))
    // After the field's own check, which would clear the verdict.
    const check = () => queueMicrotask(() => dialog.field('inns')?.setCustomValidity(problemOf(inns())))
    for (const type of ['input', 'change']) dialog.visit.on(dialog.element, type, check)
    // Sets the verdict before the user has typed anything.
    check()
    // Replaces the raw text with one `inns[]` entry per INN.
    dialog.visit.on<'formdata'>(dialog.element, 'formdata', ({ formData }) => {
      formData.delete('inns')
      for (const inn of inns()) formData.append('inns[]', inn)
    })
    // The reply says which were left out: it must stay until it is read.
    dialog.element.classList.add('messon')
  },
})

export const quickImport = (opening: Opening) => importer.open(0, opening)
