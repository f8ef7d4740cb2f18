/*
 * Shows one button whose click requests a token as JSON, with the password in Base64, and hands
 * the reply straight to enterAs.
 */
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'
import { post } from '#lib/server/request.ts'
import { enterAs } from '#lib/session/another-user.ts'

const goOnAsEngineer = async () =>
  enterAs(await post('auth/gettoken', { login: 'engineer', pwd: btoa('engineer') }, { as: 'json' }))

/** Lets an administrator go on as an engineer. */
export default {
  title: 'Сотрудник',
  view: () => html`<button type="button" @click=${goOnAsEngineer}>Войти как инженер</button>`,
} satisfies Page
