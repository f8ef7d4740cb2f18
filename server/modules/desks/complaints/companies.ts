/*
 * Keeps one settings row per company and desk, and gives administrators a single endpoint to list,
 * edit and download from. The complaint answers use the same lookup as that endpoint, so a company
 * without a row gets the same defaults in both.
 */
import {
  entity,
  FileReply,
  type Firm,
  isAdministrator,
  noRight,
  number,
  numberOf,
  Refusal,
  sampleFile,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import type { DeskName } from '../codes.ts'

const organisations = 'system/sys/orgs'

/** How each of the firm's companies answers, under the company's id. */
export function companySettings(desk: DeskName) {
  const settings = entity({
    path: `${desk}/complaints/companies`,
    actions: {},
    fields: { template: text(), phone: text(), html: text(), smtp: number() },
    samples: [
      {
        template: 'answer.docx',
        phone: '+7 495 120-45-45',
        html: '<p>С уважением, служба эксплуатации</p>',
        smtp: 1,
      },
    ],
  })

  // An `smtp` of -1 marks a company that has no settings row yet.
  const of = (firm: Firm, id: number) =>
    firm.table(settings).find(id) ?? { template: '', phone: '', html: '', smtp: -1 }

  const params = takes(['download', 'id', 'action', 'phone', 'smtp', 'html', 'template'], (call) => {
    const { fields, firm, files, uid } = call
    // Stands before the branches, so listing and downloading need an administrator just as editing
    // does.
    if (!isAdministrator(firm, uid)) throw noRight('Настройки доступны только администратору')
    if (fields.download) {
      const { template } = of(firm, numberOf(fields.download))
      if (!template) throw new Refusal(404, { title: 'Файл не найден' })
      // A template kept in the firm's files wins; otherwise a sample file is generated under the
      // same name.
      return firm.files.read(template) ?? new FileReply(template, sampleFile(template))
    }
    // Any action except `edit` ends here with the list, which starts from the organisations so
    // that companies without settings are included.
    if (fields.action !== 'edit')
      return {
        res: Object.fromEntries(
          [...firm.table(organisations)].map(({ id, name }) => [id, { name, ...of(firm, id) }]),
        ),
      }

    const [id, [file]] = [numberOf(fields.id), files]
    // Without an uploaded file the former template name is read back and written again, so saving
    // the other settings doesn't lose it.
    firm.table(settings).set(id, {
      phone: textOf(fields.phone),
      html: textOf(fields.html),
      smtp: numberOf(fields.smtp),
      template: file ? firm.files.keep(file.name, file.bytes) : of(firm, id).template,
    })
    return { ok: true, title: 'Настройки сохранены' }
  })

  return { settings, params, of }
}
