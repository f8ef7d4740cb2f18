/*
 * Drives the document signing, scanning and signature checking pages in a browser. Each test signs
 * in, drops a file into one of the page's areas and then asserts on what the page shows, downloads
 * or sends. Where a test needs a particular answer, it gives `door` a reply for a path before the
 * action that asks for it; replies to one path are used in turn, so their order has to follow the
 * page's requests. Sent fields are read back through `door` afterwards.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, signIn, test, unlock } from '../korvim.ts'
import { button, choose, lastFields, question } from '../locators.ts'
import { upload } from './upload.ts'

/**
 * The same bytes go in under .docx, .pdf and .sig names, so here only the file name tells the
 * kinds apart.
 */
const report = Buffer.from('Отчёт')
const signPath = 'system/etp_sign'

/**
 * The area must hold exactly one button, since Playwright refuses to click a locator that matches
 * several.
 */
const drop = (page: Page, area: string, name: string, buffer: Buffer) =>
  upload(page, page.locator(`#${area} button`), name, buffer)

const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click()

test('a signature fits the signed document and no other, whatever another tab holds', async ({ page }) => {
  await signIn(page, 'engineer', '/system/eScan')
  await drop(page, 'ETP_Step1', 'report.docx', report)
  await expect(page.locator('#etp_sign_list')).toBeAttached()
  await tab(page, 'Проверить подпись')
  // Left in the checking tab on purpose: signing must still use report.docx, and this file must
  // still be there for the first check.
  await drop(page, 'ETP_check_File', 'changed.docx', Buffer.from('Другой отчёт'))
  await tab(page, 'Подписать документ')
  await page.locator('#master').check()
  const [saved] = await Promise.all([page.waitForEvent('download'), page.locator('#GetEtp').click()])
  expect(saved.suggestedFilename()).toBe('report.docx.sig')
  const signature = await readFile(await saved.path())

  await tab(page, 'Проверить подпись')
  await drop(page, 'ETP_check_Sgn', 'report.docx.sig', signature)
  await expect(page.locator('.signer')).toContainText('Подпись НЕ проверена')
  // Starts the check afresh, so both the document and the signature have to be dropped again.
  await button(page, 'Проверить другой').click()
  await drop(page, 'ETP_check_File', 'report.docx', report)
  await drop(page, 'ETP_check_Sgn', 'report.docx.sig', signature)
  await expect(page.locator('#CheckETP_step_r h3')).toHaveText('Подпись проверена')
})

test('the box goes out in page units, follows a finger, and an error is never signed', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/eScan')
  await drop(page, 'ETP_Step1', 'act.pdf', report)
  await expect(page.locator('#etp_sign_list')).toBeAttached()
  // A page 100 units wide, shown as an image 1000 pixels wide, makes one page unit ten image
  // pixels.
  await door.reply({ path: signPath, body: { pages: { 1: { width: 100 } } } })
  await door.reply({ path: signPath, body: { width: 1000, height: 700, data: '' } })
  await page.locator('#add_stamp').check()
  await button(page, 'Поставить штамп').click()
  await door.reply({ path: signPath, body: { error: 1, title: 'Не вышло' } })
  await page.locator('#GetEtp').click()
  await expect(question(page)).toContainText('Не вышло')
  // The action is still getNewDoc after the error, so no signing request has followed it.
  expect(await lastFields(door, signPath)).toMatchObject({
    action: 'getNewDoc',
    pages: { 1: { x: 20, y: 30 } },
  })
  await button(question(page), 'ОК').click()

  const { x, y, width } = (await page.locator('#myEtpFile').boundingBox())!
  // Turns image pixels into screen points. Both axes scale by the width, which keeps the
  // proportions whatever size the image is shown at.
  const at = (left: number, top: number) => [{ x: x + (left * width) / 1000, y: y + (top * width) / 1000 }]
  // Playwright's own touchscreen only taps, so the drag goes through a DevTools session, which
  // works only in Chromium.
  const finger = await page.context().newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(900, 520) })
  // The finger moves by -100 and -200 image pixels, which is -10 and -20 page units: the box goes
  // from 20, 30 to 10, 10.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(800, 320) })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })

  const names: string[] = []
  page.on('download', (file) => names.push(file.suggestedFilename()))
  await door.reply({ path: signPath, body: '%PDF-1.4' })
  await door.reply({ path: signPath, body: { newSign: 'AAAA' } })
  await page.locator('#GetEtp').click()
  // Two downloads are expected, and sorting makes their order of arrival irrelevant.
  await expect.poll(() => names.toSorted()).toEqual([expect.stringMatching(/\.pdf$/), 'act.pdf.sig'])
  // The last request is the one for the signature, so the box is in the one before it.
  expect((await door.requests(signPath)).at(-2)?.fields.pages).toEqual({
    1: { x: expect.closeTo(10, 0), y: expect.closeTo(10, 0) },
  })
})

test('a box that is dragged off the page stays within reach, and is let go there', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/eScan')
  await drop(page, 'ETP_Step1', 'act.pdf', report)
  await expect(page.locator('#etp_sign_list')).toBeAttached()
  await page.locator('#add_stamp').check()
  await button(page, 'Поставить штамп').click()
  const { x, y, width } = (await page.locator('#myEtpFile').boundingBox())!
  // Positions are on a scale where the shown page is 840 wide, whatever its real size on screen.
  const moveTo = (left: number, top: number) =>
    page.mouse.move(x + (left * width) / 840, y + (top * width) / 840)
  await moveTo(400, 340)
  await page.mouse.down()
  // Far beyond the left edge; x is expected to stop at -50 instead of following the pointer all
  // the way.
  await moveTo(-500, 340)
  await page.mouse.up()
  // Moves with the button released. If the box still followed, y would no longer be 75.
  await moveTo(50, 100)
  await Promise.all([page.waitForEvent('download'), page.locator('#GetEtp').click()])
  const sent = (await door.requests(signPath)).find(({ fields }) => fields.action === 'getNewDoc')
  expect(sent?.fields.pages).toEqual({ 1: { x: expect.closeTo(-50, 0), y: expect.closeTo(75, 0) } })
})

test('a scan warns before it is made, and survives a failed generation', async ({ page, door }) => {
  const path = 'system/eScan/eScan'
  await signIn(page, 'admin', '/system/eScan?tab=list-scan')
  await drop(page, 'IMPStep1', 'letter.pdf', report)
  await expect(page.locator('#eScanPageChange button')).toHaveText(['1', '2'])
  await choose(page.getByRole('combobox', { name: 'Подписант 1' }), /Орлова/, 'Орлова')
  await Promise.all([page.waitForResponse(`**/${path}`), button(page, 'Вставить подпись').click()])
  // Locking and unlocking comes between placing the signature and generating, so the placed box
  // has to outlast it.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await unlock(page)
  const generate = async () => {
    await page.locator('#StartToMake').click()
    await expect(question(page)).toContainText('не имеет юридической силы')
    await button(question(page), 'Да').click()
  }
  // Serves the first attempt only; the second one must produce the download without anything being
  // set up again.
  await door.reply({ path, body: { error: 1, title: 'Сбой' } })
  await generate()
  await button(question(page), 'ОК').click()
  const [scan] = await Promise.all([page.waitForEvent('download'), generate()])
  expect(scan.suggestedFilename()).toBe('Скан letter.pdf')
  expect((await door.requests(path)).at(-2)?.fields).toMatchObject({
    'data[pages][1][data]': '',
    'data[pages][1][box][0][data]': '',
    'data[pages][1][box][0][fill]': 'rgba(255,0,158,0.3)',
  })
})

test('the last valid signer gives the headline, and foreign names are text', async ({ page, door }) => {
  await signIn(page, 'engineer', '/system/eScan?tab=list-check')
  await drop(page, 'ETP_check_File', 'report.docx', report)
  await expect(page.locator('#ETP_check_Sgn')).toBeVisible()
  // The name holds markup: if it were rendered as HTML, the tags would vanish from the text and
  // the last assertion would fail.
  const valid = { cert: { IsValid: true, Cade: 'CADES_T', Subject: { Name: '<b>Имя</b>' } } }
  await door.reply({
    path: signPath,
    body: { res: { 1: valid, 2: { cert: { IsValid: false, Cade: 'CADES_BES' } } } },
  })
  await drop(page, 'ETP_check_Sgn', 'report.sig', report)
  await expect(page.locator('#CheckETP_step_r h3')).toContainText('с отметкой времени')
  await expect(page.locator('.signer')).toContainText(['<b>Имя</b>', 'Подпись НЕ проверена'])
})
