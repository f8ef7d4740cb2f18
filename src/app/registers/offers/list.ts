/*
 * Builds the offers section with its three tabs: the grid of offers, the dictionaries and the mail
 * settings. Adding, the row link and the row menu all lead to the address of a single offer
 * instead of opening a dialog. On entry the dictionaries are loaded, and their tab shows in one
 * place the loading state, then either the tables or a failure with a retry.
 */
import { html, render } from 'lit-html'
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import type { Visit } from '#lib/visit.ts'
import { asSign } from '../register.ts'
import { loadSetts } from './dictionaries.ts'
import { showDictionaries } from './dictionary-tables.ts'
import { mailSettings } from './mail.ts'
import { offerPage, offersPath } from './offer.ts'

const statuses = codeTable({
  0: { label: 'Еще не вступил', icon: 'fas fa-hourglass-half', color: 'text-info' },
  5: { label: 'Действует', icon: 'fas fa-check', color: 'text-success' },
  9: { label: 'Отменен', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * Only the hash changes, so the application is not reloaded and Back returns to the list.
 */
const open = (id: number | string) => location.assign(offerPage(id))

const offers = gridScreen({
  id: 'OffersList',
  path: `${offersPath}/list`,
  sort: { offer_date: 'desc' },
  select: 'many',
  groupEdit: true,
  columns: [
    column.id(),
    column.text('cname', 'Кому', { width: 250, grows: true }),
    column.text('onum', '#', { width: 50 }),
    column.date('offer_date', 'От', { width: 110 }),
    column.text('service', 'Услуга', { width: 150, grows: true }),
    column.quantity('quan', 'КолВо', { width: 70 }),
    column.money('uprice', 'Цена', { width: 90 }),
    column.text('address', 'Адрес', { width: 150, grows: true }),
    column.coded('status', 'Статус', statuses, { ...asSign, width: 60 }),
    column.date('offer_period', 'До', { width: 110 }),
    column.text('dop1', 'Доп. 1', { width: 150, hidden: true }),
    column.text('dop2', 'Доп. 2', { width: 150, hidden: true }),
    column.text('comments', 'Комментарий', { width: 150 }),
  ],
  link: ({ id }) => offerPage(id),
  add: { label: 'Документ', hint: 'Добавить КП', open: () => open(0) },
  // The menu may be asked for without a row. The item is then disabled, and its action checks the
  // row again before reading the id.
  menu: (row) => [
    { name: 'Редактировать', icon: 'fas fa-pen', disabled: !row, action: () => row && open(row.id) },
  ],
})

async function openDictionaries(visit: Visit, place: HTMLElement): Promise<void> {
  render(loadingState, place)
  try {
    await visit.keep(loadSetts())
  } catch (failure) {
    // The retry runs the whole function again, starting with the loading state.
    render(
      failedState('Не удалось загрузить данные', () => openDictionaries(visit, place)),
      place,
    )
    // Thrown on after the failure is drawn, so the caller still learns of it and the tables below
    // are not drawn.
    throw failure
  }
  showDictionaries(visit, place)
}

export default {
  title: 'Коммерческие предложения',
  crumb: 'КП',
  tabs: [
    { id: 'list-offers', title: 'Предложения', view: offers.view, show: offers.enter },
    { id: 'list-dictionaries', title: 'Справочники', view: () => html`<div id="OfferDictionaries"></div>` },
    {
      id: 'list-tsettings',
      title: 'Почта',
      once: true,
      view: (visit) => html`<div class="settings-form">${mailSettings.view(visit)}</div>`,
      show: mailSettings.enter,
    },
  ],
  // The place is created by the view of the dictionaries tab, so that view must be in the page
  // before `enter` runs.
  enter: (visit, page) => openDictionaries(visit, page.querySelector('#OfferDictionaries')!),
} satisfies Page
