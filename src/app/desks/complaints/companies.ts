/*
 * Lists the firm's companies with what each has set up for its answers, and opens a dialog to
 * change it. The list's reply is turned into `companies`, which table and dialog share: a row
 * opens the dialog with its company, and a save patches that same array before the reloaded list
 * arrives. Table and dialog refer to each other, so the dialog reaches the table through a
 * function.
 */
import { html } from 'lit-html'
import { codeIcon } from '#lib/data/codes.ts'
import { mailServers } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { isRecord } from '#lib/form/values.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { icon } from '#lib/text/icon.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { drawIn, textButton } from '../look.ts'
import { letterEditor } from './answer/editor.ts'
import { type ComplaintDesk, complaintsPath, formsArea } from './complaint.ts'

/** How one of the firm's companies answers. */
interface Company {
  /**
   * Taken from the key in the server's reply, hence a string.
   */
  id: string
  name?: string
  /** Not empty when a template is stored. */
  template?: string
  phone?: string
  /** The signature. */
  html?: string
  /** The mail server; -1 forbids sending. */
  smtp?: number | string | null
}

/**
 * A string, because the values of the select are compared as strings.
 */
const forbidden = '-1'
const present = { label: 'Есть', icon: 'fas fa-check', color: 'text-success' }
const absent = { label: 'Нет', icon: 'fas fa-minus', color: 'text-danger' }

/**
 * Makes a column that shows only whether something is set, not its value. `has` may return any
 * value; its truthiness decides.
 */
const mark = (heading: string, has: (company: Company) => unknown) => ({
  heading,
  cell: (company: Company) => codeIcon(has(company) ? present : absent),
})

/**
 * Brings the stored server to a value the select offers: a number 2 becomes '2' when there is such
 * an option. Null, a missing value and an unknown server all end as '-1', so sending is forbidden
 * rather than left to a wrong server.
 */
const formValues = (company: Company) => ({
  ...company,
  smtp: mailServers().find(({ value }) => value === String(company.smtp))?.value ?? forbidden,
})

export function companySettings(desk: ComplaintDesk): ListPanel {
  const path = complaintsPath(desk, 'params')
  let companies: Company[] = []

  // The current template is fetched from the same address as the settings, with the company's id
  // as `download`.
  const currentTemplate = ({ id, name }: Company) =>
    textButton(html`${icon('fas fa-download')} Скачать текущий`, () =>
      download(withQuery(path, { download: id }), { name: `Шаблон ответа ${name}` }),
    )

  const form = dialogForm<Company>({
    area: formsArea(desk),
    id: 'FormComplaintSettings',
    title: 'Настройка компании',
    size: 'lg',
    edit: path,
    view: () => html`<p class="fw-semibold" data-name="name"></p>`,
    fields: [
      field.hidden('action', 'edit'),
      field.text('phone', 'Телефоны диспетчера:', { placeholder: 'Телефоны диспетчера', width: 6 }),
      field.select('smtp', 'SMTP сервер:', mailServers, { width: 6 }),
      field.formatted('html', 'Подпись:', { id: 'htmlEditor', ...letterEditor, minHeight: 120 }),
      field.file('template', 'Шаблон ответа', { hint: html`<span class="current-template"></span>` }),
    ],
    // The hint of the file field holds an empty span; the link is drawn into it only when a
    // template is stored.
    ready: (dialog) =>
      dialog.record?.template && drawIn(dialog, 'current-template', currentTemplate(dialog.record)),
    saved: {
      // `table` is declared below, so it must be read when the save happens, not when the form is
      // made.
      reload: () => table,
      after(_, dialog) {
        // The company may be opened again before the list has reloaded.
        const { phone, smtp, html: signature } = dialog.values
        // The list's ids are strings and the dialog's id is compared as a number, hence the
        // conversion.
        const company = companies.find(({ id }) => Number(id) === dialog.id)
        // The template isn't patched, since the form holds a file and not the stored value; its
        // mark changes with the reloaded list.
        if (company) Object.assign(company, { phone, smtp, html: signature })
      },
    },
  })

  const table: ListPanel = listPanel<Company>({
    id: 'CompSettingsList',
    title: 'Настройка компаний',
    path,
    // The reply maps ids to companies: `{ 7: { name } }` becomes a row with the id '7'. The key is
    // written last and wins over an `id` inside the company. An entry that isn't a record still
    // gives a row with its id alone, and a reply without `res` keeps the previous companies.
    rows(reply) {
      if (isRecord(reply?.res))
        companies = Object.entries(reply.res).map(([id, company]) => ({
          ...(isRecord(company) && company),
          id,
        }))
      return companies
    },
    columns: [
      { heading: 'Название', cell: ({ name }) => name },
      mark('Шаблон', ({ template }) => template),
      mark('Телефон', ({ phone }) => phone),
      mark('Подпись', (company) => company.html),
      mark('SMTP', ({ smtp }) => Number.parseInt(String(smtp), 10) > -1),
    ],
    // The values come from the row, already normalised by `formValues`.
    open: (company) => form.open(company.id, { loads: async () => formValues(company) }),
    empty: 'Нет ни одной компании',
  })
  return table
}
