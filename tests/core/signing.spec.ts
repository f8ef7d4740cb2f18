/*
 * Goes through signing with a certificate: signing in, binding a certificate to the user and
 * signing files without a dialog. Every path starts from the plug-in, which lists the
 * certificates, and then needs the server for a text to sign or to store the binding. The failures
 * are placed at different steps (no plug-in, a refusal by the server, a signature that can't be
 * made), and each has to end in a message.
 */
import { createHash } from 'node:crypto'
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { question } from '../locators.ts'

const chooser = (page: Page) => page.getByRole('dialog', { name: 'Выбор ЭЦП' })

/** The plug-in with one certificate, which is out of date on this machine and can't sign. */
async function oldCertificateOnly(page: Page) {
  // An init script runs before the scripts of the page, so the page finds this plug-in when it
  // first looks for one.
  await page.addInitScript(() => {
    const certificate = {
      SubjectName: 'CN=Старый, SN=Орлова',
      IssuerName: 'CN=Центр',
      Version: 3,
      SerialNumber: '01',
      Thumbprint: 'AA',
      ValidFromDate: '2020-01-01T00:00:00.000Z',
      ValidToDate: '2021-01-01T00:00:00.000Z',
      // The private key is there, so the certificate is held back merely for not being valid.
      HasPrivateKey: async () => true,
      IsValid: async () => ({ Result: false }),
    }
    // Find gives the same collection again, so whatever filter the page applies, it still gets
    // this certificate.
    const found = { Count: 1, Item: async () => certificate, Find: async () => found }
    const store = { async Open() {}, async Close() {}, Certificates: found }
    // The page may wait for the plug-in as a promise and also call it as an object, so the method
    // is hung on a resolved promise.
    Object.assign(window, {
      cadesplugin: Object.assign(Promise.resolve(), {
        async CreateObjectAsync(name: string) {
          if (name === 'CAdESCOM.Store') return store
          // Just the store can be created. Reading certificates works, and the first object needed
          // for a signature fails with the text the user should see.
          throw new Error('Ввод пароля отменён')
        },
      }),
    })
  })
}

test('a certificate signs in with the text that the server gives', async ({ page, door }) => {
  await page.goto('/#/auth/login')
  await page.getByRole('button', { name: 'Войти по ЭЦП' }).click()
  await expect(chooser(page).locator('#CryptoList tbody tr')).toHaveCount(2)
  await chooser(page).getByRole('button', { name: 'Соколов' }).click()
  await expect(page).toHaveURL(/#\/dashboard$/)
  await expect(page.locator('.topbar')).toContainText('Соколов')

  const [asked] = await door.requests('auth/certAuth')
  expect(asked?.fields).toEqual({ sn: expect.stringMatching(/^[0-9A-F]{32}$/) })
  const [sent] = await door.requests('auth/gettoken')
  // The certificate goes as the login: in base64 a DER structure of this size begins with MII. The
  // signature takes the place of the password.
  expect(sent?.fields).toEqual({
    login: expect.stringMatching(/^MII/),
    pwd: expect.any(String),
    long: false,
    etp: true,
  })
  expect(atob(String(sent?.fields.pwd))).toMatch(/^[0-9a-f]{32}$/)
})

test('a refused check leaves the chooser usable', async ({ page, door }) => {
  // The refusal is given once. The second click on the same certificate gets the usual answer and
  // signs in, provided that the first left no overlay over the chooser.
  await door.reply({
    path: 'auth/certAuth',
    status: 403,
    body: { title: 'Нельзя', mess: 'Сертификат отозван' },
  })
  await page.goto('/#/auth/login')
  await page.getByRole('button', { name: 'Войти по ЭЦП' }).click()
  await chooser(page).getByRole('button', { name: 'Соколов' }).click()
  await expect(question(page)).toContainText('Сертификат отозван')
  await page.keyboard.press('Escape')
  await expect(page.locator('.wait-overlay')).toHaveCount(0)
  await chooser(page).getByRole('button', { name: 'Соколов' }).click()
  await expect(page).toHaveURL(/#\/dashboard$/)
})

test('without the plug-in the chooser says what to install', async ({ page }) => {
  // Without its script the plug-in never appears, as on a machine where it isn't installed.
  await page.route('**/outside/signature.js', (route) => route.abort())
  await page.goto('/#/auth/login')
  await page.getByRole('button', { name: 'Войти по ЭЦП' }).click()
  await expect(chooser(page)).toContainText('Не установлен КриптоПро ЭЦП Browser plug-in')
})

test('certificates that are not valid are listed on demand, and a refused signature is told', async ({
  page,
}) => {
  await oldCertificateOnly(page)
  await page.goto('/#/auth/login')
  await page.getByRole('button', { name: 'Войти по ЭЦП' }).click()
  await page.getByRole('button', { name: 'Показать все' }).click()
  await expect(page.getByRole('button', { name: 'Показать все' })).toHaveCount(0)
  // The server has to agree here, or the test would end at its refusal and never reach the
  // signature that fails.
  await page.route('**/api/auth/certAuth', (route) => route.fulfill({ json: { code: 'abc' } }))
  await chooser(page).getByRole('button', { name: 'Старый' }).click()
  await expect(question(page)).toContainText('Ввод пароля отменён')
})

test('a bound certificate signs without a dialog, three files in their order', async ({ page, door }) => {
  await page.goto('/')
  // Signing in has to wait until the page has loaded its signing code; the part kept in ZURizi.etp
  // is awaited after it.
  await expect.poll(() => page.evaluate(() => 'CryptoEDS' in window)).toBe(true)
  await signIn(page)
  await expect.poll(() => page.evaluate(() => 'etp' in window.ZURizi)).toBe(true)
  // The button is put into the page by hand, so pageInit has to run again afterwards to give it
  // its text and its click.
  await page.evaluate(() => {
    const button = Object.assign(document.createElement('button'), { id: 'ToggleMySign' })
    document.querySelector('.page')?.append(button)
    window.ZURizi.pageInit()
  })
  const binding = page.locator('#ToggleMySign')
  await expect(binding).toHaveText('Привязать')
  await binding.click()
  await chooser(page).getByRole('button', { name: 'Орлова' }).click()
  await expect(question(page)).toContainText('Сертификат успешно привязан')
  await expect(binding).toHaveText('Сменить')
  await expect(chooser(page)).toBeHidden()
  const [bound] = await door.requests('system/etp')
  expect(atob(String(bound?.fields.add))).toMatch(/^AddMyCert:[0-9A-F]{40}:\d+$/)

  await page.keyboard.press('Escape')
  // The first text is 54,000 letters, 108,000 bytes in UTF-8, and the second a single byte. If the
  // files were signed side by side and collected as they finished, the short ones could come
  // first.
  const texts = ['первый'.repeat(9000), '2', 'третий']
  const signatures = await page.evaluate(async (texts) => {
    const { ZURizi, CryptoEDS } = window as unknown as {
      ZURizi: {
        etp: { afterSelect: () => void; selectKey: object; CertList: (auto: boolean) => Promise<void> }
      }
      CryptoEDS: { sign: (key: object, files: File[]) => Promise<string[]> }
    }
    return new Promise<string[]>((resolve) => {
      // The callback is set before CertList is called, since a bound certificate is selected
      // without a click and the callback may follow at once.
      ZURizi.etp.afterSelect = () => {
        const files = texts.map((text, place) => new File([text], `${place}.txt`))
        resolve(CryptoEDS.sign(ZURizi.etp.selectKey, files))
      }
      ZURizi.etp.CertList(true)
    })
  }, texts)
  await expect(chooser(page)).toBeHidden()
  const digest = (text: string) => createHash('sha256').update(text).digest()
  // Each signature has to contain the SHA-256 digest of the text at its own place, so two
  // signatures that changed places would both give false.
  expect(signatures.map((one, place) => Buffer.from(one, 'base64').includes(digest(texts[place]!)))).toEqual([
    true,
    true,
    true,
  ])
})
