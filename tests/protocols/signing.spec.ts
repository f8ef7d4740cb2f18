/*
 * Takes protocols through signing, from the journal for several at once and from the page of a
 * single one. A run prepares the documents, fetches each through `getProt` and sends its signature
 * to `saveCert`, so the requests counted at these two addresses tell how far it got. Replies set
 * on the door or on a page route make one stage fail at a time. The last tests cover which
 * addresses the preview may show in its frame.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, dialog, question, toast } from '../locators.ts'
import { configure } from '../surroundings.ts'
import { answerLater, downloaded, fromMenu, item, startRun, tickFirst, told } from './journal-helpers.ts'
import { edit, input, openTab, protocols, route, sample, saves, settled } from './page-helpers.ts'

const sign = `${protocols}/sign`
const entries = (page: Page) => page.locator('#ESignForm li')

test('three are signed from the last; a refused one stays for another run', async ({ page, door }) => {
  test.slow()
  const ids = await tickFirst(page, 3, 'К публикации')
  await fromMenu(page, 'Меню', 'Подписать ЭЦП')
  await button(dialog(page), 'Подписать').click()
  await told(page, 'Не выбраны протоколы для подписания')
  // Choosing the protocols is not enough: the run is still held back by a question until a
  // document has been looked at.
  await button(dialog(page), 'Выбрать все').click()
  await button(dialog(page), 'Подписать').click()
  await told(page, 'Вы не просмотрели документы?')

  await entries(page).first().getByRole('button').click()
  await expect(page.locator('#previewFrame')).toBeVisible()
  await answerLater(page, `${sign}/saveCert`, 1, { json: { error: true, title: '<b>Отказ</b>' } })
  await startRun(page)
  await told(page, 'Подписаны не все протоколы')
  // The refused protocol alone is left in the list. Its reason appears with the tags as plain
  // text, so markup from the server is not interpreted.
  await expect(entries(page)).toHaveText([/<b>Отказ<\/b>/])
  await expect(page.locator('#previewFrame')).toHaveCount(0)
  // The order shows that signing starts with the last ticked protocol. The refused `ids[1]` is
  // absent because its request was answered before it got to the door.
  expect((await door.requests(`${sign}/saveCert`)).map(({ fields }) => fields.id)).toEqual([ids[2], ids[0]])

  await door.reply({ path: `${sign}/getProt`, body: { error: true, title: 'Нет шаблона' } })
  await startRun(page)
  await told(page, 'Протоколы не подписаны')
  await expect(entries(page)).toHaveText([/Нет шаблона/])
  // The document could not be fetched, so nothing was signed and the count stays at the 2 of the
  // first run.
  expect(await door.requests(`${sign}/saveCert`)).toHaveLength(2)

  await startRun(page)
  await told(page, 'Подпись отправлена на проверку')
  await expect(page.locator('#ESignForm')).toHaveCount(0)
  await expect(page.locator('.grid-tick:checked')).toHaveCount(0)
})

test('a run starts once, on its own preparation; closing the dialog stops it', async ({ page, door }) => {
  await tickFirst(page, 2, 'К публикации')
  await fromMenu(page, 'Меню', 'Подписать ЭЦП')
  await door.reply({ path: `${sign}/prepare`, body: { session: 'own' } })
  await startRun(page)
  const cmd = 'lab_prot_prepare_for_sign'
  // A message about another session's preparation must not start this run. Only the id returned by
  // `prepare` counts, and only with the action `finish`.
  await door.push({ cmd, id: 'foreign', action: 'finish' })
  await door.push({ cmd, id: 'own', action: 'working', ready: 1, process: 50 })
  await expect(dialog(page)).toContainText('Подготовлено 1 из 2')
  expect(await door.requests(`${sign}/getProt`)).toEqual([])

  // This request is never answered, which keeps the run at its first document until the dialog is
  // closed.
  await page.route(`**/${sign}/saveCert`, () => {})
  const saving = page.waitForRequest(`**/${sign}/saveCert`)
  await door.push({ cmd, id: 'own', action: 'finish' })
  // The repeated message must not start a second run, which would fetch a document again.
  await door.push({ cmd, id: 'own', action: 'finish' })
  await saving
  await button(dialog(page), 'Закрыть').click()
  await button(page, 'Закрыть без сохранения').click()
  await expect(toast(page, 'Подписание прервано')).toBeVisible()
  // One fetch for two protocols confirms both rules: the second `finish` was ignored, and closing
  // the dialog kept the other document from being fetched.
  expect(await door.requests(`${sign}/getProt`)).toHaveLength(1)
})

test('the page previews, signs, gives the print version and removes the signatures', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', route(sample.approved))
  await page.locator('#ESignBTN').click()
  // An address that would run as a script must not get into the frame. The dialog offers another
  // try instead, and the regular reply is then shown from a `blob:` address.
  await door.reply({ path: `${sign}/preview`, body: { href: 'javascript:alert(1)' } })
  await entries(page).getByRole('button').click()
  await button(dialog(page), 'Повторить').click()
  await expect(page.locator('#previewFrame')).toHaveAttribute('src', /^blob:/)

  await startRun(page)
  await told(page, 'Протокол(ы) подписан(ы)')
  await expect(page.locator('[fn=Approved]')).toContainText('Подписано ЭЦП')
  await expect(page.locator('#ESign')).toBeHidden()
  expect((await downloaded(page, () => page.locator('#PrintETP-BTN').click())).name).toMatch(
    /^Протокол .*\.pdf$/,
  )

  async function removeSignatures() {
    await page.locator('#PrintETP-BTN').click({ button: 'right' })
    await item(page, 'Удалить подписи').click()
    await button(page, 'Да, удалить').click()
  }
  await door.reply({ path: `${sign}/remove`, body: { ok: false, mess: 'Протокол уже в реестре' } })
  await removeSignatures()
  await told(page, 'Протокол уже в реестре')
  // The server refused the removal, so the page has to go on showing the protocol as signed. Only
  // the second, accepted removal changes the status.
  await expect(page.locator('[fn=Approved]')).toContainText('Подписано ЭЦП')
  await removeSignatures()
  await expect(page.locator('[fn=Approved]')).toContainText('Ожидает подписания')

  // The document changes on its way, so the signature can't pass the server's check.
  await door.reply({ path: `${sign}/getProt`, body: '%PDF-1.4 another document' })
  await page.locator('#ESign').click()
  await startRun(page)
  await expect(page.locator('[fn=Approved]')).toContainText('Подпись не соответствует документу')
})

test('a corrected reading is on the server before it is signed', async ({ page, door }) => {
  await signIn(page, 'admin', route(sample.approved))
  await settled(page)
  await openTab(page, 'Таб.5')
  await input(page, 1, 'z').fill('0,07')
  await page.locator('#ESign').click()
  // Cancelling sends nothing: the list of saves at the end has no entry for it.
  await button(question(page), 'Отмена').click()
  await door.reply({ path: edit, body: { error: 1, mess: 'Нет места' } })
  await page.locator('#ESign').click()
  await button(question(page), 'Сохранить').click()
  await told(page, 'Нет места')
  // If the save is refused, the signing dialog must not open, or a document without the correction
  // could be signed.
  await expect(page.locator('#ESignForm')).toHaveCount(0)

  await openTab(page, 'Основное')
  await page.locator('#ESignBTN').click()
  await button(question(page), 'Сохранить').click()
  await expect(entries(page)).toHaveCount(1)
  // Two entries, because the door also records the request that it refused. The second is the save
  // that made way for the dialog.
  expect((await saves(door)).map(({ grounding }) => grounding[1].z)).toEqual([0.07, 0.07])
})

async function previewWith(page: Page, configuration: string) {
  // The configuration has to be in place before `signIn` loads the page.
  await configure(page, configuration)
  // Answers for the outside hosts here, so the test needs no network and can recognise their page
  // by its text.
  await page.route('https://*.example/**', (request) => request.fulfill({ body: 'outside' }))
  await signIn(page, 'admin', route(sample.approved))
  await page.locator('#ESign').click()
  await entries(page).getByRole('button').click()
}

test('a named viewer gets an address that opens without a session', async ({ page, request }) => {
  await previewWith(page, `GConf.outside.documentViewer = 'https://viewer.example/?url='`)
  await expect(page.frameLocator('#previewFrame').getByText('outside')).toBeVisible()
  const address = new URL((await page.locator('#previewFrame').getAttribute('src'))!).searchParams.get('url')!
  // The `request` fixture doesn't share the page's cookies, so the PDF has to come without a
  // login, as an outside viewer would fetch it.
  expect(await (await request.get(address)).text()).toMatch(/^%PDF-/)
  await expect(dialog(page).getByRole('link', { name: 'Скачать' })).toHaveAttribute('href', address)
})

test('a foreign address is not framed, also where the deployment names no server', async ({ page, door }) => {
  const href = 'https://foreign.example/protocol.pdf'
  // Set before `previewWith`, since that helper already opens the preview.
  await door.reply({ path: `${sign}/preview`, body: { href } })
  // The first policy is written without a server.
  await previewWith(
    page,
    `{ const { server } = GConf; delete GConf.server
       document.addEventListener('readystatechange', () => { GConf.server = server }, { once: true }) }`,
  )
  await expect(dialog(page)).toContainText('нельзя показать здесь')
  // The document stays within reach through the link, although the frame refuses its address.
  await expect(dialog(page).getByRole('link', { name: 'Скачать' })).toHaveAttribute('href', href)
})
