/*
 * Provides what the sign-in and lock screens share: setup, the form, the request and the messages
 * about failures. A screen first calls `accountScreen`, which remembers the visit for later
 * messages, and goes on to `accountForm` only on true. A typed password and a certificate take
 * different ways to the same `send`, which resolves the server, signs in, starts the session and
 * moves to the return path. On failure the form comes back with an empty password.
 */
import './account.css'
import { html, nothing, render } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { startSession } from '#lib/data/session-data.ts'
import { ask, type Content, type Icon } from '#lib/dialog/question.ts'
import { serverAddress } from '#lib/server/address.ts'
import { serverMessage } from '#lib/server/failure-words.ts'
import { RequestFailure } from '#lib/server/request.ts'
import { returnPath } from '#lib/session/return.ts'
import { certificateChallenge, isSignedIn, signIn } from '#lib/session/session.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import type { Visit } from '#lib/visit.ts'
import { scene } from './scene.ts'

interface Typed {
  server: string
  login: string
  password: string
  long: boolean
  etp?: boolean
}

/**
 * Set by `accountScreen` and read by `tellVisitor`, so a message belongs to the screen set up
 * last; before that it is undefined.
 */
let screen: Visit | undefined

/** Sets up a sign-in or lock screen; a signed-in user is redirected instead. */
export function accountScreen(visit: Visit): boolean {
  if (isSignedIn()) {
    location.replace('#/')
    return false
  }
  screen = visit
  document.body.classList.add('account')
  // The class sits on `body`, outside the page element, so it would outlast the screen if it
  // weren't taken off here.
  visit.onEnd(() => document.body.classList.remove('account'))
  return true
}

/** Shown on the sign-in and lock screens, while other messages wait until the user has signed in. */
export const tellVisitor = (icon: Icon, title: string, text: Content) =>
  ask({ icon, title, text, forAll: true, visit: screen })

/**
 * Resolves the typed text to an address. An empty result has already been reported to the visitor,
 * so callers just stop.
 */
function chosenServer(typed: string): string {
  const server = serverAddress(typed, GConf.baseDomain)
  if (!server) tellVisitor('error', 'Ошибка!', 'Не указан сервер')
  return server
}

function tellWhy(failure: unknown): void {
  if (!(failure instanceof RequestFailure))
    return void tellVisitor('error', 'Что-то пошло не так...', String((failure as Error).message))
  const { status, reply } = failure
  // Status 0 is worded as a lost connection, whatever the reply holds; otherwise the server's own
  // title goes before the general one.
  const title = status === 0 ? 'Нет связи с сервером' : reply?.title || 'Что-то пошло не так...'
  tellVisitor('error', title, sanitised(serverMessage(failure) || '😔'))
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

/**
 * Relies on the markup above: the input must stand right before the button, and the icon must be
 * the button's first child. The icon is set from the type after the change, so the two stay in
 * step.
 */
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

type Read = (values: FormData) => Omit<Typed, 'password' | 'long'>

/** Signs in with the certificate's signature of a challenge from the server. */
async function enterByCertificate(typed: Omit<Typed, 'password'>, send: (typed: Typed) => unknown) {
  // Checked before the signing modules are imported, so that nothing is loaded in vain. `send`
  // later gets the typed text, not this address, and resolves it again.
  const server = chosenServer(typed.server)
  if (!server) return
  const { withCertificate } = await import('#lib/signing/etp.ts')
  const { CryptoEDS } = await import('#lib/signing/signatures.ts')
  await withCertificate(async (certificate) => {
    const code = await challenge(server, certificate.serialNumber)
    if (!code) return false
    // The signature travels as the login and the challenge as the password; `etp` marks this way
    // of signing in.
    send({ ...typed, login: await CryptoEDS.sign(certificate, code), password: code, etp: true })
  })
}

async function challenge(server: string, serialNumber: string): Promise<string | undefined> {
  // A failed request is turned into its reply, so that a refusal's own title and text can be shown
  // below. Without a reply the general words are used.
  const reply = await certificateChallenge(server, serialNumber).catch((failure) => failure?.reply)
  if (reply?.code) return reply.code
  const title = reply?.title || 'Ошибка предварительной проверки'
  tellVisitor('error', title, sanitised(reply?.mess || 'Не удалось получить проверочный ключ'))
}

/** Draws a screen with one form that hides behind the logo while it is being sent. */
export function accountForm(page: HTMLElement, fields: unknown, around: unknown, read: Read): void {
  // Looked up at each use, because the form exists only after `render` at the end.
  const form = () => page.querySelector<HTMLFormElement>('.account-form')!

  async function send(typed: Typed) {
    const server = chosenServer(typed.server)
    if (!server || !typed.login || !typed.password) return
    page.classList.add('is-sending')
    try {
      // The order of the spread matters: `typed` may override the default `etp`, and the resolved
      // `server` has to replace the typed one.
      await signIn({ etp: false, ...typed, server })
      startSession()
      location.replace(`#${returnPath(location.hash)}`)
    } catch (failure) {
      // The screen may have been left before the reply came.
      if (!page.isConnected) return
      askAgain()
      tellWhy(failure)
    }
  }

  // Clears the password alone; server and login stay as typed.
  function askAgain() {
    page.classList.remove('is-sending')
    const password = form().elements.namedItem('password') as HTMLInputElement
    password.value = ''
    password.focus()
  }

  function submit(event: Event) {
    event.preventDefault()
    const values = new FormData(form())
    // An unticked box is absent from `FormData`, so its mere presence tells `long`.
    send({ ...read(values), password: String(values.get('password')), long: values.has('long') })
  }

  function chooseCertificate() {
    const values = new FormData(form())
    enterByCertificate({ ...read(values), long: values.has('long') }, send)
  }

  page.classList.add('account-page')
  render(
    html`<div class="account-picture-side">
      ${scene()}
      <div class="account-name"><img src="/favicon.svg" alt="" /> Korvim</div>
    </div>
    <div class="account-card">
      <div class="account-sending" role="status"><img class="moving-logo" src="/favicon.svg" alt="" /> Входим…</div>
      <form class="account-form" @submit=${submit}>
        ${fields}
        <button type="submit" class="btn btn-primary w-100">Войти</button>
        ${
          GConf.platform === 'browser'
            ? html`<button type="button" class="btn btn-outline-secondary w-100" @click=${chooseCertificate}>Войти по ЭЦП</button>`
            : nothing
        }
      </form>
      ${around}
    </div>`,
    page,
  )
}
