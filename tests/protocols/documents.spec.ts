/*
 * Browser tests of printing, mailing, exporting and re-importing protocol documents, mostly
 * started from the journal. A typical test signs in, ticks rows, prepares server replies or pushes
 * through `door`, starts a job from a dialog or menu, then checks both the file received and the
 * requests that `door` recorded. Replies are prepared before the click that uses them, and
 * recorded requests are read by position, so an extra request made earlier shifts the indexes used
 * later.
 */
import type { Page } from '@playwright/test'
import { pagesOf, textOfPage } from '#server/documents/pdf.ts'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, dialog, lastFields } from '../locators.ts'
import { answerLater, downloaded, fromMenu, tickFirst, told } from './journal-helpers.ts'
import { prompt, protocols, route, sample } from './page-helpers.ts'

/**
 * The match is exact because a caption such as "Протокол" may also be part of a longer label in
 * the same dialog.
 */
const option = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true })
const print = (page: Page) => button(dialog(page), 'Печать').click()
/**
 * The list and the dialog both have a button "Печать", so each helper looks within its own
 * container. This one opens the dialog, `print` confirms it.
 */
const openPrinting = (page: Page) => button(page.locator('.list'), 'Печать').click()
const notices = (page: Page) => page.locator('.progress-notice')

test('the page prints and mails its protocol; the choices outlast a reload, the e-mail does not', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.approved))
  await button(page, 'Печать документа').click()
  await option(page, 'Протокол').check()
  await option(page, 'Word').check()
  // An array makes toHaveText compare the whole set: with "Протокол" and Word chosen, "Ускоренный"
  // has to be the one checkbox left in the dialog.
  await expect(dialog(page).locator('label:has([type=checkbox])')).toHaveText(['Ускоренный'])
  await button(page, 'На почту').click()
  await page.getByRole('option').first().click()
  // Mailing also hands the file to the browser, so the click is wrapped in `downloaded` like a
  // plain print.
  const mailed = await downloaded(page, () => button(prompt(page), 'Отправить').click())
  expect(mailed.name).toMatch(/^Протокол .*\.docx$/)
  expect((await door.requests(`${protocols}/download_g`))[0]?.fields.email).toContain('@')

  await page.reload()
  await button(page, 'Печать документа').click()
  // Word was chosen before the reload and nothing has been clicked in the reopened dialog yet, so
  // a checked box here comes from a remembered choice.
  await expect(option(page, 'Word')).toBeChecked()
  await option(page, 'PDF').check()
  const { bytes } = await downloaded(page, () => print(page))
  expect(textOfPage(pagesOf(bytes)[0]!)).toMatch(/^Протокол № .*#\/gi\/pr\/6-\w+/s)
  // Starting a job and fetching its file both use this path. The mailed job took indexes 0 and 1,
  // so index 2 is the start of the print after the reload. Its empty `email` shows that the
  // address was not kept with the other choices.
  expect((await door.requests(`${protocols}/download_g`))[2]?.fields).toMatchObject({
    file: 'prot',
    email: '',
  })
})

test('a job delivers although it ends before its start reply; a foreign one does nothing', async ({
  page,
  door,
}) => {
  await tickFirst(page, 2, 'К публикации')
  const path = `${protocols}/download_g`
  // A refused start has to end in a message and take its progress notice away. It also counts as
  // the first recorded request to this path, which the later indexes allow for.
  await door.reply({ path, body: { error: true, mess: 'Нет шаблона' } })
  await openPrinting(page)
  await print(page)
  await told(page, 'Нет шаблона')
  await expect(notices(page)).toHaveCount(0)

  // Two replies are lined up for one job: the session given at the start, which is held back until
  // `arrive` is called, and the file itself.
  await door.reply({ path, body: { session: 'a&b' } })
  const arrive = await holdReplies(page, path)
  await door.reply({ path, body: 'file' })
  await openPrinting(page)
  await print(page)
  await lastFields(door, path, 2)
  const { name } = await downloaded(page, async () => {
    // Neither of the first two pushes belongs to this page's job. If the page took the first as
    // its own, the download would be named "Чужой.zip" or an error would show; if it took the
    // second, a request to the draft path would follow.
    await door.push({ cmd: 'LabProtPrintStatus', sid: 'foreign', finish: 'Чужой.zip', error: 'Чужая' })
    await door.push({ cmd: 'LabProtDrafts', id: 'foreign', mod: 'finish' })
    // The job's own finish is pushed while its start reply is still held, so the page does not
    // know the session "a&b" yet. It has to remember the finish and use it once `arrive` releases
    // the reply.
    await door.push({ cmd: 'LabProtPrintStatus', sid: 'a&b', finish: 'Свой.zip' })
    await arrive()
  })
  expect(name).toBe('Свой.zip')
  // Index 0 is the refused start and index 1 the accepted one, which leaves a single fetch. The
  // ampersand has to be encoded in the URL, otherwise the query would be split and `download`
  // would read "a".
  expect((await door.requests(path)).slice(2).map(({ query }) => query)).toEqual([{ download: 'a&b' }])
  expect(await door.requests(`${protocols}/draft`)).toEqual([])
})

test('technical records come although their job ends before its start reply; a failed job stays in sight', async ({
  page,
  door,
}) => {
  await tickFirst(page, 1, 'В работе')
  const [path, cmd] = [`${protocols}/draft`, 'LabProtDrafts']
  await door.reply({ path, body: { task: 'failing' } })
  await fromMenu(page, 'Меню', 'Скачать тех.запись')
  await expect(page.locator('#draft-failing')).toBeVisible()
  await door.push({ cmd, id: 'failing', mod: 'error', mess: '<b>Нет бланка</b>' })
  // The tags are expected as visible characters. If the message were inserted as markup, the text
  // would read "Нет бланка" without them and this check would fail.
  await expect(page.locator('#draft-failing .alert-danger')).toContainText('<b>Нет бланка</b>')

  await door.reply({ path, body: 'file', headers: { FileName: 'records.docx' } })
  // This route answers the second start itself, after the pushes below, so the finish surely
  // precedes the start reply. It works once, and the fetch of the file goes on to the reply
  // prepared above.
  await page.route(
    `**/${path}`,
    async (request) => {
      await door.push({ cmd, id: 'early', mod: 'finish' })
      // The number 777 is a marker: as pushes come in order, its appearance on the button means
      // that the page has already received the finish sent just before it.
      await door.push({ cmd: 'ProtForSign', c: 777 })
      await expect(page.locator('#ForEtpBtn')).toContainText('777')
      await request.fulfill({ json: { task: 'early' } })
    },
    { times: 1 },
  )
  await downloaded(page, () => fromMenu(page, 'Меню', 'Скачать тех.запись'))
  // The slice skips the failing start. The start of "early" was fulfilled inside the browser and
  // never reached `door`, so the fetch is the one request left.
  expect((await door.requests(path)).slice(1).map(({ query }) => query)).toEqual([
    { action: 'download', id: 'early' },
  ])
  // The success of a later job must not clear the notice of the failed one.
  await expect(page.locator('#draft-failing')).toBeVisible()
})

test('step by step, an archive says how many documents it lacks', async ({ page, door }) => {
  const ids = await tickFirst(page, 3, 'К публикации')
  await openPrinting(page)
  // Without "Ускоренный" the documents are requested one at a time from `download`, not as one job
  // from `download_g`.
  await option(page, 'Ускоренный').uncheck()
  await option(page, 'Двусторонний').check()
  // One request passes and the second gets status 500, so the second of the three documents fails
  // while the others are made.
  await answerLater(page, `${protocols}/download`, 1, { status: 500, json: {} })
  expect((await downloaded(page, () => print(page))).name).toBe('акты.zip')
  await told(page, 'Не удалось сформировать 1 из 3')
  // The failed request was answered in the browser and is not recorded here. What `door` saw is
  // document 1, document 3 and then the packing, hence index 2 for the packing and two files in
  // it.
  const [first, , packing] = await door.requests(`${protocols}/download`)
  expect(first?.query).toEqual({ gen: '1', id: ids[0], type: 'pdf', file: 'act', duplex: '1' })
  expect(packing?.fields['files[]']).toHaveLength(2)
})

test('reports, technical records and scans are downloaded; a reply without its file is told', async ({
  page,
  door,
}) => {
  const ids = await tickFirst(page, 2, 'Опубликованные')
  await fromMenu(page, 'Меню', 'Сформировать отчет')
  await prompt(page).getByLabel('Владелец').check()
  // Shared by the report and the notes, whose prompts have the same confirming button.
  const confirm = () => button(prompt(page), 'Скачать').click()
  expect((await downloaded(page, confirm)).name).toBe('Отчет по протоколам.xlsx')
  expect((await door.requests(`${protocols}/reports`))[0]?.fields).toEqual({ 'id[]': ids, tp: 'owner' })
  await fromMenu(page, 'Меню', 'Получить заметки')
  expect((await downloaded(page, confirm)).name).toBe('Заметки.xlsx')
  const take = (name: string) => downloaded(page, () => fromMenu(page, 'Меню', name))
  expect((await take('Скачать тех.запись')).name).toBe('Технические записи.docx')
  expect((await take('Скачать сканы протоколов')).name).toBe('Сканы протоколов.zip')

  // The same command succeeded above; now the reply has no file, so `confirm` is called without
  // `downloaded`, which would wait for a download that never comes.
  await door.reply({ path: `${protocols}/zmt`, body: {} })
  await fromMenu(page, 'Меню', 'Получить заметки')
  await confirm()
  await told(page, 'Сервер не сформировал файл')
  // An empty reply and one with an unexpected `res` lead to different messages.
  for (const [body, text] of [
    [{}, 'Сервер не сформировал файл'],
    [{ res: 'gone' }, 'Файл не найден'],
  ] as const) {
    await door.reply({ path: `${protocols}/scandowngrp`, body })
    await fromMenu(page, 'Меню', 'Скачать сканы протоколов')
    await told(page, text)
  }
  // The first request passes and the second, which should bring the archive, gets JSON instead.
  // Counting begins when the route is added, so the earlier requests to this path do not matter.
  await answerLater(page, `${protocols}/scandowngrp`, 1, { json: { error: true, title: 'Архив удален' } })
  await fromMenu(page, 'Меню', 'Скачать сканы протоколов')
  await told(page, 'Невозможно скачать файл')
  await expect(notices(page)).toHaveCount(0)
})

test('a printed package comes back as scans; what was not attached is downloaded', async ({ page, door }) => {
  // Triples the time limit, as the test prints a package and uploads it three times.
  test.slow()
  await tickFirst(page, 3, 'К публикации')
  await openPrinting(page)
  await option(page, 'Протокол').check()
  await option(page, 'Одним файлом').check()
  const { bytes } = await downloaded(page, () => print(page))
  const pages = pagesOf(bytes)
  // Collects the zero-based index of each page that opens a protocol; other pages give an empty
  // array, which flatMap drops. With openings at pages 0, 2 and 4, `second` is 2 and `third` is 4.
  const [, second, third] = pages.flatMap((page, place) =>
    textOfPage(page).startsWith('Протокол №') ? place : [],
  )
  const path = `${protocols}/docScanImport/start`
  async function upload() {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.locator('#OpenPDFFile').click(),
    ])
    // The scan is the very PDF printed above, so the page indexes found in it hold for the upload
    // too.
    await chooser.setFiles({ name: 'Пакет.pdf', mimeType: 'application/pdf', buffer: bytes })
  }

  await fromMenu(page, 'Меню', 'Загрузить пакет сканов')
  await option(page, 'Протокол').check()
  // A failed upload must leave the dialog open with its error, from which another file can be
  // chosen.
  await door.reply({ path, status: 500, body: { title: 'Диск полон' } })
  await upload()
  await told(page, 'Диск полон')
  await expect(dialog(page)).toContainText('Ошибка загрузки')

  await button(page, 'Загрузить другой').click()
  await upload()
  const boxes = dialog(page).getByRole('checkbox')
  await boxes.nth(1).uncheck()
  // The session runs out on attaching. After unlocking, the dialog must still hold the user's
  // choice, with the second box unticked, and the attaching is started again by hand.
  await door.reply({ path, status: 401, body: {} })
  await button(page, 'Прикрепить').click()
  await unlock(page)
  await expect(boxes.nth(1)).not.toBeChecked()
  await button(page, 'Прикрепить').click()
  await told(page, 'Успешно загружено 2 документов')
  // The range is counted from 1 with its end included, while `second` is a zero-based index. If
  // the second protocol opens at index 2, the first covers "1 - 2".
  expect(await lastFields(door, path)).toMatchObject({
    fType: '1',
    hasFile: '0',
    save: '',
    'reslist[1]': `1 - ${second}`,
  })
  // Locking and unlocking must not lose the result of the import either.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await unlock(page)
  // A locator that matches several elements makes this check fail, so it also proves that one box
  // is left: the protocol that was not attached, now ticked.
  await expect(boxes).toBeChecked()
  const rest = await downloaded(page, () => button(page, 'Скачать выделенные').click())
  // The downloaded pages must equal those of the second protocol, from its opening page up to the
  // opening page of the third.
  expect([rest.name, pagesOf(rest.bytes)]).toEqual(['Не загруженные.pdf', pages.slice(second, third)])

  await button(page, 'Загрузить другой').click()
  await upload()
  // Uploading the package again marks the two attached protocols as already loaded and leaves them
  // unticked, so just one ticked box is found and cleared.
  await expect(dialog(page).getByLabel('Скан уже загружен')).toHaveCount(2)
  await dialog(page).getByRole('checkbox', { checked: true }).uncheck()
  // With nothing ticked, no scan is attached: the three boxes remain and their pages are offered
  // for download.
  await button(page, 'Прикрепить').click()
  await expect(boxes).toHaveCount(3)
  await expect(button(page, 'Скачать выделенные')).toBeVisible()
})
