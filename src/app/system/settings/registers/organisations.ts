/*
 * Keeps the register of the user's organisations, with their letterhead templates and stamps. The
 * ordinary fields are saved with the form, whereas templates and stamps travel in requests of
 * their own that carry the record's id. For that reason their sections are limited to stored
 * records. Each load also refreshes the names in data.sets.orgs.
 */
import { html } from 'lit-html'
import { counterpartyPage } from '#app/system/customers/public.ts'
import { data } from '#lib/data/settings.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import { uploadButton } from '#lib/form/markup/upload-button.ts'
import * as column from '#lib/grid/columns.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { heldRegister, namesByKey } from './held-register.ts'
import { stamps } from './stamps.ts'

/**
 * Base for the register and for the download and upload of templates.
 */
const path = 'system/sys/orgs'

/**
 * Makes the form part for one template. The type goes into the element ids as well as the
 * requests, which keeps the two parts apart within one form: 'K' gives KBlankDownload and 'A'
 * gives ABlankDownload.
 */
const letterhead = (type: 'K' | 'A', name: string): Part => ({
  draw: ({ recordId: id }) => html`<div class="col-md-6">
    <div class="form-label">${name}</div>
    <div class="button-row">
      <button
        type="button"
        class="btn btn-secondary"
        id="${type}BlankDownload"
        @click=${(event: Event) =>
          download(withQuery(`${path}/templateDownload`, { type, id }), {
            name,
            button: event.currentTarget as Element,
          })}
      ><i class="d-status fas fa-download" aria-hidden="true"></i> Скачать</button>
      <button type="button" class="btn btn-secondary" id="${type}BlankDownloadLink">
        <i class="fas fa-upload" aria-hidden="true"></i> Загрузить новый
      </button>
    </div>
  </div>`,
  // Looks up the upload button that draw has put into the form, so the id here and the one in draw
  // must change together.
  start: ({ element }, { recordId: id }) =>
    uploadButton(element.querySelector(`#${type}BlankDownloadLink`)!, {
      path: `${path}/templateUpload`,
      accepted: '.docx',
      // Sends the same id and type as the download, so both requests name the same organisation
      // and kind of template.
      fields: () => ({ id, type }),
    }),
})

/**
 * A save in the dialog leads back to heldRegister's load, by way of the grid if it is shown, and
 * so to share. The shared names therefore follow an edit without a reload of the page.
 */
export const organisations = heldRegister({
  id: 'MyOrgList',
  path,
  columns: [
    column.text('name', 'Вн.Название', { width: 180, grows: true }),
    column.reference('idc', 'Название', { width: 200 }),
    column.text('inn', 'ИНН', { width: 110 }),
    column.text('ogrn', 'ОГРН', { width: 130 }),
    column.text('phone', 'Телефон', { width: 130 }),
    column.text('email', 'Email', { width: 100 }),
    column.text('site', 'Сайт', { width: 100 }),
    column.text('comments', 'Комментарий', { width: 130 }),
  ],
  add: { label: 'Компанию', hint: 'Добавить организацию' },
  // The keys come from the server's reply, not from a field of the record; namesByKey keeps
  // nothing but the name.
  share(records) {
    data.sets.orgs = namesByKey(records)
  },
  form: {
    id: 'MyOrganization',
    title: { add: 'Добавление организации', edit: 'Редактирование организации' },
    size: 'lg',
    fields: [
      field.text('name', 'Внутреннее название', { width: 6, required: true }),
      field.lookup('idc', 'Карточка контрагента', {
        width: 6,
        path: 'customers/helper',
        input: 'list',
        hint: html`<a class="cid-link" target="_blank" title="Открыть карточку компании" hidden>
          <i class="fas fa-arrow-up-right-from-square" aria-hidden="true"></i> Открыть карточку компании
        </a>`,
      }),
      field.text('inn', 'ИНН', { width: 6 }),
      field.text('ogrn', 'ОГРН', { width: 6 }),
      field.phone('phone', 'Телефон', { width: 4 }),
      field.email('email', 'Email', { width: 4 }),
      field.text('site', 'Сайт', { width: 4 }),
      field.staff('ceo', 'Руководитель', { width: 6, only: 'stored' }),
      field.staff('buh', 'Главный бухгалтер', { width: 6, only: 'stored' }),
      field.area('comments', 'Комментарий'),
      field.section('Letterheads', {
        title: 'Бланки',
        only: 'stored',
        parts: [letterhead('K', 'Книжный бланк компании'), letterhead('A', 'Альбомный бланк компании')],
      }),
      field.section('Stamps', { title: 'Оттиски печати', only: 'stored', parts: [stamps] }),
    ],
    // The link is drawn hidden and without an address, as the hint of the idc field; here it gets
    // both from the record.
    ready({ element, record }) {
      const link = element.querySelector<HTMLAnchorElement>('.cid-link')!
      // A missing idc gives NaN and '0' gives 0, both falsy, so the link stays hidden; an idc of
      // '17' reveals it with the page of counterparty 17.
      if (Number(record?.idc)) Object.assign(link, { hidden: false, href: counterpartyPage(record?.idc) })
    },
  },
})
