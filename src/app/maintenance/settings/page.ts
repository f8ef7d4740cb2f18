/*
 * Builds the settings page of the maintenance desk: the common desk settings with two report
 * fields, then two grids for stop codes and equipment. The grids are created once, when the module
 * loads, and turned into tabs at the end.
 */
import { deskSettings, reportReaders } from '#app/desks/settings.ts'
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'

/**
 * One column object serves both grids below, so a change of its width or label shows in both.
 */
const status = column.text('status', 'Статус', { width: 75 })

const stopCodes = gridScreen({
  id: 'TTabStopCodes',
  path: 'maintenance/params/stopCodes/list',
  columns: [
    column.id(),
    status,
    column.text('fcode', 'Код 1', { width: 70 }),
    column.text('scode', 'Код 2', { width: 70 }),
    column.text('stitle', 'Описание', { width: 250, grows: true }),
  ],
})

/**
 * The keys are the values stored in `tp`: a row with `cp` reads 'Система управления'. Renaming a
 * key would detach the rows that hold it from their label.
 */
const listKinds = codeTable({
  cp: { label: 'Система управления' },
  gt: { label: 'Тип двигателя' },
  mt: { label: 'Тип эл. двигателя' },
  em: { label: 'Электрик Мотор' },
})

const equipment = gridScreen({
  id: 'TTabDataList',
  path: 'maintenance/params/data/list',
  columns: [
    column.id(),
    status,
    column.text('title', 'Название', { width: 300, grows: true }),
    column.coded('tp', 'Тип списка', listKinds, { width: 200, otherwise: '' }),
  ],
})

/**
 * The `access` of each grid tab repeats the `path` of its grid, so change the two together.
 */
export default {
  tabs: [
    deskSettings({
      desk: 'maintenance',
      name: 'Лифты на обслуживании',
      hasViber: true,
      reports: [
        reportReaders('Отправка отчетов по всем лифтам:'),
        field.departments('sendReportToDeps', 'Отправка отчетов в отделы:', {
          multiple: true,
          entries: 'system/departments/list',
        }),
      ],
    }),
    stopCodes.tab('Коды остановок', { access: 'maintenance/params/stopCodes/list' }),
    equipment.tab('Оборудование', { access: 'maintenance/params/data/list' }),
  ],
} satisfies Page
