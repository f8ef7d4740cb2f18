/*
 * Asks a returning user for the password alone, with the photo and name taken from the session.
 * Server and login come from the configuration and the session, not from the form. A signed-in
 * user is turned away by `accountScreen`, and a session without a user goes to the sign-in page.
 */
import { html } from 'lit-html'
import { GConf } from '#lib/config.ts'
import type { Page } from '#lib/page/page.ts'
import { shownServer } from '#lib/server/address.ts'
import { logout, session } from '#lib/session/session.ts'
import { accountForm, accountScreen, passwordField, rememberMe } from './sign-in.ts'

export default {
  enter(visit, page) {
    if (!accountScreen(visit)) return
    const { user } = session
    if (!user.id) return location.replace('#/auth/login')
    // Pictures under `/images/users/` get a prefixed file name: `a.png` there becomes
    // `/images/users/80_a.png`. Elsewhere the name stays as it is.
    const size = user.avaHref.includes('/images/users/') ? '80_' : ''
    accountForm(
      page,
      html`<div class="account-person">
          <img class="account-photo" src="${user.avaHref}${size}${user.ava}" alt="" />
          <button type="button" class="btn btn-secondary btn-sm" @click=${() => logout()}>Это не я</button>
        </div>
        <div>
          <h1>С возвращением, ${user.name}!</h1>
          <p class="text-secondary mb-0">Для входа нужно ввести Ваш пароль</p>
        </div>
        <input value=${user.login ?? ''} autocomplete="username" hidden />
        ${passwordField()} ${rememberMe()}`,
      '',
      () => ({ server: shownServer(GConf.server ?? '', GConf.baseDomain), login: user.login ?? '' }),
    )
    page.querySelector<HTMLInputElement>('#password')?.focus()
  },
} satisfies Page
