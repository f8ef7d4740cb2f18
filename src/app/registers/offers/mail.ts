/*
 * Holds the mail settings, whose fields are saved one by one, and the dialog that sends a stored
 * offer. The two meet in `dictionaries.smtp`: the settings keep it current, and the dialog takes
 * its letter template from there. The dialog loads the offer, fills in a message if it has none
 * and, once ready, lists the files that can be attached.
 */
import { html, nothing, render } from 'lit-html'
import { mailServers } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { savedFields } from '#lib/form/saved-fields.ts'
import { dictionaries, loadSetts } from './dictionaries.ts'
import { isStored, type Offer, offersPath } from './offer.ts'

const editorOptions = {
  long: true,
  buttons: [
    'bold',
    'italic',
    'underline',
    'fontsize',
    'brush',
    'ul',
    'ol',
    'table',
    'link',
    'undo',
    'redo',
    'source',
  ],
}

export const mailSettings = savedFields({
  id: 'SMTPSettings',
  path: `${offersPath}/smtp_sett`,
  reportsFailure: true,
  parts: [
    field.select('srv', 'Почтовый сервер для отправки КП', mailServers, { id: 'lab_smtp_conf', width: 6 }),
    field.formatted('html', 'Шаблон письма', {
      ...editorOptions,
      id: 'editor',
      hint: 'Изменения записываются сразу',
    }),
  ],
  // Stored settings are spread last and win over -1, which remains only when no server is stored.
  // Spreading an undefined `smtp` adds nothing.
  async load() {
    await loadSetts()
    return { srv: -1, ...dictionaries.smtp }
  },
  // Copies the one saved field into the shared settings and keeps the others, so a changed
  // template reaches the next letter without another load.
  saved({ name, value }) {
    dictionaries.smtp = { ...dictionaries.smtp, [name]: value }
  },
})

const box = (name: string, value: string, label: string, isTicked = true) =>
  html`<label class="form-check">
    <input class="form-check-input" type="checkbox" name=${name} value=${value} ?checked=${isTicked} />
    <span class="form-check-label text-break">${label}</span>
  </label>`

/**
 * Names ending in `[]` let several ticked files go under one key. An offer with a template and two
 * files of its own gets four boxes, all ticked except Word.
 */
function attachmentBoxes({ template, ufilesList, srvfiles }: Offer) {
  const boxes = [
    ...(template ? [box('add_word', '1', 'КП Word', false), box('add_pdf', '1', 'КП PDF')] : []),
    ...(ufilesList || []).map(({ file, name }) => box('ufiles[]', file, name)),
    ...(srvfiles || []).map(({ file, name }) => box('sysfiles[]', file, name)),
  ]
  // Without boxes the whole fieldset is left out, so no legend stands alone.
  return boxes.length
    ? html`<fieldset><legend class="form-label">Вложения</legend>${boxes}</fieldset>`
    : nothing
}

export const mail = dialogForm<Offer>({
  area: offersPath,
  id: 'FormRegOfferSendMail',
  title: 'Отправка КП по почте',
  icon: 'far fa-envelope',
  size: 'lg',
  load: `${offersPath}/info`,
  edit: `${offersPath}/sendMail`,
  // `||` makes an empty message fall back to the template as well as a missing one. An offer that
  // is not stored yields no record.
  reads: (offer) =>
    isStored(offer) ? { ...offer, message: offer.message || dictionaries.smtp?.html } : undefined,
  fields: [
    field.email('email', 'Кому', { width: 5, required: 'checked' }),
    field.text('subject', 'Тема', { width: 7 }),
    field.formatted('message', 'Текст письма', { ...editorOptions, id: 'MessEdit' }),
    html`<div class="addons"></div>`,
  ],
  // The boxes depend on the loaded offer, so they are drawn into the empty `.addons` block
  // afterwards, and only if there is a record.
  ready: ({ element, record }) =>
    record && render(attachmentBoxes(record), element.querySelector<HTMLElement>('.addons')!),
  submit: 'Отправить',
  needsOk: true,
  outcomes: {
    done: { title: 'Готово!', mess: 'Коммерческое предложение успешно отправлено' },
    refused: { title: 'Ошибка!', mess: 'Проверьте настройки SMTP или попробуйте позже' },
  },
})
