/** Most of what the files of `modules` are written with. `modules/registers/module.ts` is a good example. */
export type { Block, Fact } from './documents/content.ts'
export { laidOut, oneAboveTheOther, type Page, stamped } from './documents/layout.ts'
export { pagesOf, pdf, pdfOfPages, textOfPage } from './documents/pdf.ts'
export { sheet } from './documents/sheet.ts'
export { word } from './documents/word.ts'
export { escaped } from './documents/xml.ts'
export { zip } from './documents/zip.ts'
export { keepCropped } from './engine/cropped.ts'
export { isoDate, now, russianDate, today } from './engine/definition/dates.ts'
export {
  type Call,
  defineModule,
  type Endpoint,
  type Entity,
  type Entry,
  entity,
  type Feed,
  FileReply,
  type PushMessage,
  type RecordOf,
  Refusal,
  type Row,
  type SettingsPane,
} from './engine/definition/definitions.ts'
export {
  date,
  flag,
  isRecord,
  list,
  number,
  optionalNumber,
  record,
  reference,
  references,
  secret,
  text,
  type Value,
  type Values,
} from './engine/definition/field-kinds.ts'
export { merged } from './engine/definition/merged.ts'
export { takes } from './engine/definition/takes.ts'
export { keptFile, sampleFile, storedFile } from './engine/files.ts'
export type { Firm } from './engine/firm.ts'
export { matching, selectList } from './engine/list/feeds.ts'
export { derivedList, list as listEndpoint } from './engine/list/list.ts'
export { attached, attachmentFields } from './engine/records/attachments.ts'
export { add as addEndpoint, edit as editEndpoint } from './engine/records/records.ts'
export { attachedFiles } from './engine/records/shown.ts'
export type { Table } from './engine/records/table.ts'
export { demandRight, isAdministrator, noRight, rightsOf } from './engine/rights.ts'
export { changedSettings, changeSettings, settingsOf } from './engine/settings.ts'
export { isTicked, listOf, numberOf, recordOf, type Sent, type SentRecord, textOf } from './http/fields.ts'
