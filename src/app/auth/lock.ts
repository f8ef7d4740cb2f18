import { html } from 'lit-html'
import { GConf } from '../../lib/config.ts'
import type { Page } from '../../lib/page/page.ts'
import { shownServer } from '../../lib/server/address.ts'
import { logout, session } from '../../lib/session/session.ts'
import { accountForm, accountScreen, passwordField, rememberMe } from './sign-in.ts'

export default {
  enter(visit, page) {
    if (!accountScreen(visit)) return
    const { user } = session
    if (!user.id) return location.replace('#/auth/login')
    const size = user.avaHref.includes('/images/users/') ? '80_' : ''
    accountForm(
      page,
      html`<img class="account-picture" src="${user.avaHref}${size}${user.ava}" alt="" />
        <button type="button" class="btn btn-link" @click=${() => logout()}>Это не я</button>
        <h1>С возвращением, ${user.name}!</h1>
        <p>Для входа нужно ввести Ваш пароль</p>
        ${passwordField()} ${rememberMe()}
        <button type="submit" class="btn btn-primary w-100">Войти</button>`,
      '',
      () => ({ server: shownServer(GConf.server ?? '', GConf.baseDomain), login: user.login ?? '' }),
    )
    page.querySelector<HTMLInputElement>('#password')?.focus()
  },
} satisfies Page
