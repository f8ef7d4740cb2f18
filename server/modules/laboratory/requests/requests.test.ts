/*
 * Checks how the task list understands its column filters, by calls to the loaded modules, and how
 * the readers of workbook cells turn typed text into dates, months, numbers and entrances.
 */
import { expect, test } from '@playwright/test'
import { tryout } from '#server/engine/tryout.ts'
import { loadModules } from '#server/modules.ts'
import { staffAs } from '../../staff/samples.ts'
import { dateIn, monthIn, numberIn, withoutEntrance, yearIn } from './import/cells.ts'

const modules = await loadModules()

test('the tasks are filtered by a whole id, by nobody and by no date', () => {
  const ask = tryout(...modules)
  const edit = (id: number, field: string, val: string) =>
    ask('laboratory/requests/tasks/edit', { id: String(id), field, val })
  const valuesOf = (column: string, text: string) => {
    const filter = `filterModel[${column}][type]=contains&filterModel[${column}][filter]=${text}`
    const { rows } = ask('laboratory/requests/tasks/list', filter) as { rows: Record<string, unknown>[] }
    return [...new Set(rows.map((row) => row[column]))]
  }
  // Gives lift 1 to an engineer whose id merely contains the digit 2, such as 12. A filter by
  // substring would let him through, and the ids found would no longer be just 2.
  edit(1, 'sip', String(staffAs('engineer').find((id) => id > 2 && String(id).includes('2'))))
  expect([valuesOf('sip', '2'), valuesOf('sip', '-'), valuesOf('plandat', '--')]).toEqual([[2], [0], ['']])
})

test('cells of a workbook are read as people write them', () => {
  expect(['44378', '01.07.2021', 'завтра'].map(dateIn)).toEqual(['2021-07-01', '2021-07-01', undefined])
  // A month without a year takes the one passed in, so '7' becomes 2024-07, while '13' is no
  // month.
  expect(['44378', 'Май', 'март 2025', '7', '07.2025', '13'].map((text) => monthIn(text, '2024'))).toEqual([
    ...['2021-07', '2024-05', '2025-03', '2024-07', '2025-07'],
    undefined,
  ])
  expect(['2009', '44378', '2009 г.', '9'].map(yearIn)).toEqual([2009, 2021, 2009, undefined])
  expect(['0,71', '1 000 кг', 'нет'].map(numberIn)).toEqual([0.71, 1000, undefined])
  expect(withoutEntrance('ул Мира, д 5, под. 2')).toEqual(['ул Мира, д 5', '2'])
  expect(withoutEntrance('ул Мира, д 5 корп. 2')).toEqual(['ул Мира, д 5 корп. 2', ''])
})
