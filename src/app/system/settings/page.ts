/*
 * Assembles the settings page from the panels, grids and registers of the neighbouring modules,
 * one tab per subject. Views embed their parts with the current visit, while enter does the work
 * that doesn't depend on which tab is open.
 */
import { html } from 'lit-html'
import { numbersBlocked } from '#layout/services/black-list.ts'
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { columns, panel } from '#lib/page/panel.ts'
import { databasePanel } from './backups/database.ts'
import { backupSettings } from './backups/targets.ts'
import { generalSettings, themePanel } from './general/fields.ts'
import { checkUpdate, versionPanel } from './general/update.ts'
import { manufacturers } from './manufacturers/list.ts'
import { mailServers } from './registers/mail-servers.ts'
import { organisations } from './registers/organisations.ts'
import { robots } from './registers/robots.ts'
import { blackList, numbers } from './registers/telephony.ts'
import { valueLists } from './value-lists.ts'
import './settings.css'

export default {
  tabs: [
    {
      id: 'list-MainConf',
      title: 'Общие',
      view: (visit) => columns(embed(generalSettings, visit), [embed(versionPanel, visit), themePanel()]),
    },
    { id: 'list-OrgsConf', title: 'Организации', view: (visit) => html`${embed(organisations, visit)}` },
    {
      id: 'list-MailConf',
      title: 'Почта и роботы',
      view: (visit) => html`${panel('Почтовые серверы', embed(mailServers, visit))}
        <div class="robotList">${panel('Роботы мессенджеров', embed(robots, visit))}</div>`,
    },
    {
      id: 'list-ATSConf',
      title: 'Телефония',
      view: (visit) =>
        html`${panel('Номера', embed(numbers, visit))}${panel('Черный список', embed(blackList, visit))}`,
    },
    { id: 'list-ListsConf', title: 'Списки', view: (visit) => html`${embed(valueLists, visit)}` },
    manufacturers.tab('Заводы'),
    {
      id: 'list-BackupConf',
      title: 'Резервные копии',
      view: (visit) => columns(embed(backupSettings, visit), databasePanel(visit)),
    },
  ],
  // The three registers loaded here are those that share their records through data.sets, so
  // entering the page refreshes these lists even if their tabs stay closed. The register of
  // numbers shares nothing and is left to its own tab.
  enter(visit) {
    // Passes what numbersBlocked announces to the black list grid; the subscription is given the
    // visit.
    numbersBlocked.on(blackList.take, visit)
    // Together, so that a user without the rights is told once.
    visit.keep(Promise.all([organisations, mailServers, robots].map((register) => register.load())))
    // Opening the page with the parameter core=update starts the update check without a click.
    if (visit.params.core === 'update') checkUpdate(visit)
  },
} satisfies Page
