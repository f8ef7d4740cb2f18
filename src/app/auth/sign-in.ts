import { html, render } from 'lit-html'
import { GConf } from '../../lib/config.ts'
import { startSession } from '../../lib/data/session-data.ts'
import { tell } from '../../lib/dialog/question.ts'
import { serverAddress } from '../../lib/server/address.ts'
import { RequestFailure } from '../../lib/server/request.ts'
import { returnPath } from '../../lib/session/return.ts'
import { isSignedIn, signIn } from '../../lib/session/session.ts'
import { sanitised } from '../../lib/text/sanitised.ts'
import type { Visit } from '../../lib/visit.ts'

export interface Typed {
  server: string
  login: string
  password: string
  long: boolean
  etp?: boolean
}

/** The page while a sign-in or lock screen shows; somebody with a session has no business there. */
export function accountScreen(visit: Visit): boolean {
  if (isSignedIn()) {
    location.replace('#/')
    return false
  }
  document.body.classList.add('account')
  visit.onEnd(() => document.body.classList.remove('account'))
  return true
}

/** Signs in and goes on to the wanted page; says what went wrong otherwise. */
export async function enter(typed: Typed): Promise<void> {
  const server = serverAddress(typed.server, GConf.baseDomain)
  if (!server) return void tell('error', 'Ошибка!', 'Не указан сервер')
  if (!typed.login || !typed.password) return
  try {
    await signIn({ etp: false, ...typed, server })
  } catch (failure) {
    return tellWhy(failure)
  }
  startSession()
  location.replace(`#${returnPath(location.hash)}`)
}

function tellWhy(failure: unknown): void {
  if (!(failure instanceof RequestFailure))
    return void tell('error', 'Что-то пошло не так...', String((failure as Error).message))
  const { status, reply } = failure
  const title = status === 0 ? 'Нет связи с сервером' : reply?.title || 'Что-то пошло не так...'
  tell('error', title, sanitised(reply?.mess || '😔'))
}

/** The password field with the eye that shows what is typed. */
export const passwordField = () => html`<div class="account-field">
  <label class="form-label" for="password">Пароль</label>
  <div class="input-group">
    <input class="form-control" type="password" id="password" name="password" autocomplete="current-password" />
    <button type="button" class="btn btn-outline-secondary" title="Показать пароль" aria-label="Показать пароль" @click=${showPassword}>
      <i class="fas fa-eye" aria-hidden="true"></i>
    </button>
  </div>
</div>`

function showPassword(event: Event): void {
  const button = event.currentTarget as HTMLElement
  const field = button.previousElementSibling as HTMLInputElement
  field.type = field.type === 'password' ? 'text' : 'password'
  button.firstElementChild?.classList.toggle('fa-eye-slash', field.type === 'text')
}

export const rememberMe = () => html`<div class="form-check">
  <input class="form-check-input" type="checkbox" id="long" name="long" ?checked=${GConf.platform !== 'browser'} />
  <label class="form-check-label" for="long">Запомнить меня</label>
</div>`

/** Draws a screen with one form that hides behind the logo while it is being sent. */
export function accountForm(
  page: HTMLElement,
  fields: unknown,
  around: unknown,
  read: (values: FormData) => Omit<Typed, 'password' | 'long'>,
): void {
  async function submit(event: Event) {
    event.preventDefault()
    const form = event.currentTarget as HTMLFormElement
    const values = new FormData(form)
    const password = form.elements.namedItem('password') as HTMLInputElement
    page.classList.add('is-sending')
    await enter({ ...read(values), password: String(values.get('password')), long: values.has('long') })
    page.classList.remove('is-sending')
    password.value = ''
  }

  page.classList.add('account-page')
  render(
    html`<div class="account-card">
      <img class="account-logo" src="/favicon.svg" alt="Korvim" />
      <div class="account-sending" role="status">Входим…</div>
      <form class="account-form" @submit=${submit}>${fields}</form>
      ${around}
    </div>`,
    page,
  )
}
