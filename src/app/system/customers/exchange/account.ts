/*
 * Connects the operator's account for document exchange, changes its settings and disconnects it.
 * The account is read first, and the answer decides between the connecting form and the settings
 * form. Both forms send to one path, where the hidden `action` tells the requests apart. What is
 * learned on the way goes to `setConnections`, so the rest of the section follows the state of the
 * account.
 */
import { html } from 'lit-html'
import { blockUI } from '#lib/dialog/overlay.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { ajaxError } from '#lib/server/failure.ts'
import { post, RequestFailure } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { setConnections } from '../connections.ts'

const path = 'customers/settings'

/** The operator no longer accepts the stored account. */
const accountRejected = -32000

/**
 * Everything is optional, since the reply may describe no account at all.
 */
type Account = {
  login?: string
  /** Only says whether a password is stored. */
  pwd?: unknown
  /** Describes the account. */
  account?: string
}

const head = { area: 'system/customers', id: 'SBIS_Config', icon: 'fas fa-file-signature', add: path }

const connectForm: DialogForm = {
  ...head,
  title: 'Подключение СБИС',
  fields: [
    field.hidden('action', 'sbis_connect'),
    field.text('login', 'Логин', { required: true }),
    field.password('pwd', 'Пароль', { required: true }),
  ],
  submit: html`<i class="fas fa-rotate" aria-hidden="true"></i> Подключить`,
}

const settingsForm = ({ login, account }: Account): DialogForm => ({
  ...head,
  title: 'Настройка СБИС',
  fields: [
    field.hidden('action', 'sbis_change'),
    html`<p class="account-info m-0">${account} <i>(${login})</i></p>`,
    field.staff('responsible', 'Ответственный за документы', { d: { null: '' }, clearable: true }),
    field.tick('asDraft', 'Сохранять документы черновиками, не отправляя контрагенту'),
    field.password('pwd', 'Новый пароль', { hint: 'Оставьте пустым, если пароль не менялся' }),
  ],
  // `formdata` fires while the form's data is being collected, the last moment to change what is
  // sent.
  ready: (dialog) =>
    dialog.visit.on<'formdata'>(dialog.element, 'formdata', ({ formData }) => {
      // An empty field means that the password stays, so the request must not carry an empty
      // `pwd`.
      if (!dialog.text('pwd')) formData.delete('pwd')
    }),
  buttons: ({ close }) =>
    html`<button type="button" class="btn btn-outline-danger me-auto" @click=${() => disconnect(close)}>Отключить</button>`,
  submit: 'Сохранить',
})

/** The dialog that connects the operator's account or, once it is connected, sets it up. */
export async function openAccount(visit: Visit): Promise<void> {
  // Unblocked by `finally`, so the panel is also freed when the reading fails.
  const unblock = blockUI(document.getElementById('CustomersConnections'))
  const account = await visit.latest('exchange account', readAccount()).finally(unblock)
  // An undefined account means not connected or rejected by the operator, and both lead to the
  // connecting form.
  await openFor(account ? settingsForm(account) : connectForm, 0, {
    presets: account,
    // A save that is no edit opens the dialog again from the start, with the account read anew;
    // once it is connected, the settings form appears.
    onSaved: ({ wasEdit }) => wasEdit || openAccount(visit),
  })
}

/** The connected account, without its `pwd`, which must not reach a field. */
async function readAccount(): Promise<Account | undefined> {
  try {
    const { pwd, ...account } = await post<Account>(path, { action: 'sbis_settings' })
    // It takes both: a login without a stored password counts as not connected, and the connecting
    // form is shown.
    const isConnected = Boolean(account.login && pwd)
    setConnections({ sbis: isConnected })
    return isConnected ? account : undefined
  } catch (failure) {
    // Only the operator's rejection is handled here, its code being accepted as a number or as
    // text. Any other failure goes on to the caller, and no dialog opens. After a rejection the
    // function returns undefined, which brings up the connecting form.
    if (!(failure instanceof RequestFailure) || Number(failure.reply?.code) !== accountRejected) throw failure
    // After the dialog has opened, so that the message is shown above it.
    setTimeout(() => ajaxError(failure))
  }
}

async function disconnect(closeDialog: () => void): Promise<void> {
  const isSure = await confirmed({
    icon: 'question',
    title: 'Отключиться от Сбис?',
    text: 'Все данные учетной записи будут удалены!',
    danger: true,
    outside: false,
  })
  if (!isSure) return
  // The steps below run only once the server has removed the account; if the request fails, the
  // dialog stays open and the connection still counts as on.
  await post(path, { action: 'sbis_remove' }, { isChange: true })
  closeDialog()
  setConnections({ sbis: false })
  tell('success', 'Удалено', 'Сбис отключен')
}
