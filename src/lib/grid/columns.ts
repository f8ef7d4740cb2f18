/** The kinds of columns that lists are made of; modules read them as `column.text('num', 'Номер')`. */
export * from './columns/column.ts'
export * from './columns/editors.ts'
export * from './columns/kinds.ts'
