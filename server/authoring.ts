/** All that a file of `modules` is written with; `modules/registers.ts` is one to follow. */
export { pdf } from './documents/pdf.ts'
export { sheet } from './documents/sheet.ts'
export { word } from './documents/word.ts'
export { attached } from './engine/attachments.ts'
export { now } from './engine/dates.ts'
export {
  type Call,
  defineModule,
  type Entity,
  entity,
  FileReply,
  type Handler,
  Refusal,
  type Row,
  type SettingsPane,
} from './engine/definitions.ts'
export {
  date,
  flag,
  isRecord,
  list,
  number,
  record,
  reference,
  references,
  secret,
  text,
  type Value,
  type Values,
} from './engine/fieldKinds.ts'
export { keptFile } from './engine/files.ts'
export { merged } from './engine/merged.ts'
export { isTicked, listOf, numberOf, recordOf, type Sent, type SentRecord, textOf } from './http/fields.ts'
