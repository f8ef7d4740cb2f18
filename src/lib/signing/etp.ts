import { closeDialog } from '../dialog/container.ts'
import { unblockAll } from '../dialog/overlay.ts'
import { ask, confirmed, tell } from '../dialog/question.ts'
import { whenDrawn } from '../marked.ts'
import { ajaxError } from '../server/failure.ts'
import { post, RequestFailure } from '../server/request.ts'
import { keep, session } from '../session/session.ts'
import { type Certificate, CryptoEDS } from './signatures.ts'

/** Chooses a certificate and signs with it. The hook runs after each choice, while the chooser is still open. */
export const etp = {
  selectKey: undefined as Certificate | undefined,
  afterSelect: (): unknown => undefined,

  /**
   * Opens the chooser. With `tryAuto` the certificate that is bound to the account is taken without asking, if it is
   * there.
   */
  async CertList(tryAuto = false): Promise<void> {
    const bound = tryAuto ? await boundCertificate() : undefined
    if (bound) return choose(bound)
    const { chooser } = await import('./chooser.ts')
    await chooser.open()
  },

  set: (place: number) => withListed(place, choose),

  ShowInfo: (place: number) =>
    withListed(place, async (certificate) => (await import('./chooser.ts')).showCertificate(certificate)),

  ToggleBadETP: () => document.getElementById('ToggleBadETP')?.click(),

  /** Shows on the binding button whether a certificate is bound to the account. */
  CertBtn(): void {
    const button = document.getElementById('ToggleMySign')
    if (!button) return
    const isBound = Boolean(session.user.certid)
    button.classList.toggle('btn-warning', isBound)
    button.classList.toggle('btn-info', !isBound)
    button.dataset.action = isBound ? 'remove' : 'add'
    const icon = document.createElement('i')
    icon.className = isBound ? 'fas fa-trash' : 'fas fa-plus'
    button.replaceChildren(icon, isBound ? ' Сменить' : ' Привязать')
  },

  ToggleCert: () => (session.user.certid ? unbind() : withCertificate(bind)),

  ToogleCertSave(): void {
    keep('user', session.user)
    etp.CertBtn()
  },
}

whenDrawn('#ToggleMySign', (button) => {
  button.addEventListener('click', () => etp.ToggleCert())
  etp.CertBtn()
})

export function choose(certificate: Certificate): void {
  etp.selectKey = certificate
  etp.afterSelect()
}

function withListed(place: number, act: (certificate: Certificate) => unknown): void {
  const certificate = CryptoEDS.list[place]
  if (certificate) act(certificate)
  else tell('error', 'Ошибка!', 'Ключ не найден')
}

async function boundCertificate(): Promise<Certificate | undefined> {
  const { certid, certs } = session.user
  if (!certid || !certs) return undefined
  const certificates = await CryptoEDS.getCertificates().catch(() => [])
  return certificates.find(({ serialNumber }) => serialNumber === certs)
}

/**
 * Lets the user choose a certificate, and passes it to `act`. The chooser closes afterwards, but stays open for
 * another try if `act` has failed or returned `false`.
 */
export function withCertificate(
  use: (certificate: Certificate) => Promise<unknown>,
  options: { auto?: boolean } = {},
): Promise<void> {
  etp.afterSelect = async () => {
    try {
      if ((await use(etp.selectKey!)) !== false) closeDialog('MDWindow')
    } catch (failure) {
      tellWhy(failure)
    }
    unblockAll()
  }
  return etp.CertList(options.auto)
}

function tellWhy(failure: unknown): void {
  if (failure instanceof RequestFailure) {
    ajaxError(failure)
    return
  }
  console.warn('CryptoError', failure)
  const text = (failure instanceof Error && failure.message) || 'Действие отменено'
  ask({ icon: 'error', title: 'Ошибка', text, forAll: true })
}

async function bind(certificate: Certificate): Promise<void> {
  const text = `AddMyCert:${certificate.thumbprint}:${Date.now()}`
  const sign = await CryptoEDS.sign(certificate, text)
  await post('system/etp', { add: btoa(text), sign }, { isChange: true })
  Object.assign(session.user, { certid: true, certs: certificate.serialNumber })
  etp.ToogleCertSave()
  tell('success', 'Сертификат успешно привязан')
}

async function unbind(): Promise<void> {
  if (!(await confirmed({ icon: 'question', title: 'Вы действительно хотите изменить ЭЦП?' }))) return
  await post('system/etp', { remove: true }, { isChange: true })
  Object.assign(session.user, { certid: false, certs: '' })
  etp.selectKey = undefined
  etp.ToogleCertSave()
}
