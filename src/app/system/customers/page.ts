/*
 * Assembles a tabbed page from registers defined elsewhere and adds a settings tab when the user's
 * `adm` is above zero. The settings form's reply is also handed to the connections panel, which is
 * drawn beside the form.
 */
import * as field from '#lib/form/fields.ts'
import { settingsTab } from '#lib/form/settings.ts'
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { columns } from '#lib/page/panel.ts'
import type { Tab } from '#lib/page/tabs.ts'
import { settingsHead } from '#lib/page/tabs.ts'
import { session } from '#lib/session/session.ts'
import { acts } from './billing/acts.ts'
import { invoices } from './billing/invoices.ts'
import { connectionsPanel, takeConnections } from './connections-panel.ts'
import { templates } from './contracts/documents/templates.ts'
import { allContracts } from './contracts/register.ts'
import { counterparties } from './counterparties/register.ts'

const ownSettings = settingsTab({
  path: 'customers',
  ready: (_form, reply) => takeConnections(reply),
  parts: [field.tick('cust_cont_d_notcontr', 'Отмечать в новых договорах «Не контролировать»')],
})

/**
 * Order matters here: `id` replaces the one from the form's tab, and `view` comes last so that no
 * spread can override it.
 */
const settings: Tab = {
  ...ownSettings,
  id: 'list-tsettings',
  ...settingsHead,
  // The form's own `view` is called by hand, because this one takes the place of the copy that the
  // spread brought.
  view: (visit) =>
    columns(embed(templates, visit), [embed(connectionsPanel, visit), ownSettings.view(visit)]),
}

export default {
  // A getter reads `adm` at each access, not once at import. A missing `adm` becomes NaN, which
  // fails the comparison and hides the settings.
  get tabs() {
    return [
      counterparties.tab('Контрагенты'),
      allContracts.tab('Договоры', { access: 'customers/contracts/list' }),
      acts.tab('Акты', { param: 'acts', access: 'customers/acts/list' }),
      invoices.tab('Счета', { id: 'list-invoice', param: 'invoices', access: 'customers/invoice/list' }),
      ...(Number(session.user.adm) > 0 ? [settings] : []),
    ]
  },
} satisfies Page
