import { type Firm, keptFile, listOf, Refusal, sheet, storedFile, takes, textOf } from '#server/authoring.ts'
import { sheetsOf } from './workbook.ts'

const path = 'laboratory/requests/KarventCompress'

const upload = takes(['id'], ({ files: [file], firm }) => {
  if (!file) throw new Refusal(400, { title: 'Ошибка', mess: 'Файл не пришёл' })
  return { file: firm.files.keep(file.name, file.bytes) }
})

const rowsOf = async (firm: Firm, stored: string) =>
  (await sheetsOf(storedFile(firm, stored))).flatMap(({ row }) => row)

/** The rows of all files, one below the other. Rows that are in several files, such as the header, are taken once. */
const merge = takes(['idKarventCompress', 'tmpFile', 'tmpName'], async (call) => {
  const stored = listOf(call.fields.tmpFile)
  if (!stored.length) throw new Refusal(200, { title: 'Ошибка', mess: 'Добавьте файлы заявки' })
  const rows = (await Promise.all(stored.map((file) => rowsOf(call.firm, file)))).flat()
  const distinct = new Map(rows.map((row) => [JSON.stringify(row), row]))
  return { result: call.firm.files.keep('Единая заявка.xlsx', sheet([...distinct.values()])) }
})

export const mergeHandlers = {
  [`${path}/upload`]: upload,
  [`${path}/download`]: takes(['id', 'file'], ({ fields, firm }) => storedFile(firm, textOf(fields.file))),
  // The merge takes only the files that its form names.
  [`${path}/remove`]: takes(['id', 'file'], () => ({ ok: true })),
  [`${path}/gen`]: merge,
  [`${path}/finish`]: keptFile('id'),
}
