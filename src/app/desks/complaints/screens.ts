/*
 * Joins a desk's intake dialog, its two complaint lists and the company settings into one page.
 * The dialog and the lists depend on each other: the lists open the dialog, and its callback
 * reloads both of them.
 */
import { html } from 'lit-html'
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { settingsHead } from '#lib/page/tabs.ts'
import { dropParameters } from '#lib/routes.ts'
import { companySettings } from './companies.ts'
import type { ComplaintDesk } from './complaint.ts'
import { complaintIntake } from './intake/dialog.ts'
import { complaintList } from './lists.ts'

/** The intake and the lists of a desk's complaints. */
export function complaintScreens(desk: ComplaintDesk) {
  // The callback names `open` and `all` before they are initialised, so it must not run until both
  // lists below exist.
  const add = complaintIntake(desk, () => {
    open.reload()
    all.reload()
  })
  const open = complaintList(desk, 'Open', add)
  const all = complaintList(desk, 'All', add)
  const companies = companySettings(desk)

  const page: Page = {
    title: 'Список жалоб',
    crumb: 'Жалобы',
    description: 'Управление и контроль за жалобами',
    crumbs: [{ a: `#/${desk.name}/dispatcher`, n: 'Журналы' }],
    tabs: [
      open.tab('В работе'),
      all.tab('Все'),
      {
        id: 'list-companies',
        ...settingsHead,
        access: 'OnlyAdmin',
        view: (visit) => html`${embed(companies, visit)}`,
      },
    ],
    // Acts on `addComplaint` alone; a missing name or phone reaches the dialog as an empty string.
    enter({ params }) {
      const { action, rrname = '', rphone = '' } = params
      if (action !== 'addComplaint') return
      dropParameters()
      add({ rrname: String(rrname), rphone: String(rphone) })
    },
  }

  return {
    add,
    page,
    // The address column is hidden because the list is already narrowed to one address.
    onAddress: (address_id: number) => all.within({ data: { address_id }, hide: ['address_txt'] }),
  }
}
