/*
 * Draws the sign-in page with server, login and password, and a foldout that gathers details for a
 * password reset. Signing in is left to `accountForm`, which calls the function given last to read
 * server and login from the form. The recovery form sends no request itself: it copies its text
 * or, if that fails, shows it.
 */
import { html } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { copyText } from '#lib/device/clipboard.ts'
import type { Page } from '#lib/page/page.ts'
import { shownServer } from '#lib/server/address.ts'
import { accountForm, accountScreen, passwordField, rememberMe, tellVisitor } from './sign-in.ts'

const field = (
  name: string,
  label: string,
  value = '',
  autocomplete = 'off',
) => html`<div class="account-field">
  <label class="form-label" for=${name}>${label}</label>
  <input class="form-control" id=${name} name=${name} .value=${value} autocomplete=${autocomplete} autocapitalize="off" spellcheck="false" />
</div>`

/**
 * A label is also the input's name and id, and `recover` reads the values back by it, so this list
 * alone decides the fields and the order of the lines.
 */
const recoveryFields = [
  'Логин',
  'Фамилия Имя Отчество',
  'Дата трудоустройства',
  'Должность',
  'СНИЛС',
  'Рабочий номер',
]

/** Passwords are reset by the firm's administrator: the details for that go to the clipboard. */
async function recover(event: Event): Promise<void> {
  event.preventDefault()
  // Read before the first `await`, because `currentTarget` is set only while the event is being
  // dispatched.
  const values = new FormData(event.currentTarget as HTMLFormElement)
  // Gives lines such as `Должность: инженер`; a field left empty still shows its label.
  const text = recoveryFields.map((label) => `${label}: ${values.get(label)}`).join('\n')
  const isCopied = await copyText(text)
  tellVisitor(
    'info',
    'Обратитесь к администратору',
    isCopied
      ? 'Данные скопированы: отправьте их администратору Вашей организации.'
      : html`Отправьте эти данные администратору Вашей организации:
          <p class="text-start mt-3" style="white-space: pre-line">${text}</p>`,
  )
}

const recovery = () => html`<details class="account-recovery">
  <summary><span>Забыли пароль?</span><span>Вспомнили пароль?</span></summary>
  <form @submit=${recover}>
    ${recoveryFields.map((label) => field(label, label))}
    <button type="submit" class="btn btn-primary w-100">Восстановить</button>
  </form>
</details>`

export default {
  enter(visit, page) {
    if (!accountScreen(visit)) return
    accountForm(
      page,
      html`<h1>Вход</h1>
        ${field('server', 'Сервер', shownServer(GConf.server ?? '', GConf.baseDomain), 'url')}
        ${field('login', 'Логин', '', 'username')} ${passwordField()} ${rememberMe()}`,
      html`${recovery()}
        <p class="account-version" id="KorvimVersion">v.${GConf.ver}</p>`,
      (values) => ({ server: String(values.get('server')), login: String(values.get('login')) }),
    )
    // With a server already configured the cursor goes straight to the login.
    page.querySelector<HTMLInputElement>(GConf.server ? '#login' : '#server')?.focus()
  },
} satisfies Page
