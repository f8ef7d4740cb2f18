/** The kinds of fields that forms are made of; modules read them as `field.text('num', 'Номер')`. */
export * from './fields/attachments.ts'
export * from './fields/formatted.ts'
export * from './fields/inputs.ts'
export * from './fields/rows.ts'
export * from './fields/section.ts'
export * from './fields/selects.ts'
export * from './fields/suggested.ts'
export * from './fields/tags.ts'
