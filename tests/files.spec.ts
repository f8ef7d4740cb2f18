/*
 * Follows files in both directions through the gallery's forms page: attachments that travel with
 * a form, a button that uploads at once, and downloads in the browser and in the phone app.
 * Uploads go to the server on their own, and the form's later save refers to them by temporary
 * names. The door supplies slow, empty or failing replies and keeps what was sent. A wait for a
 * file chooser or a download begins before the click that causes it.
 */
import { place, visitGallery } from './gallery.ts'
import { expect, test } from './korvim.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

/**
 * Makes a one-byte PDF, since the tests look at names and types and not at content.
 */
const file = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from('1') })

test('a record’s files go with its form: renamed, removed, and new ones that are still on their way', async ({
  page,
  door,
}) => {
  const ufiles = ['act.v2.pdf', 'old.v1.pdf'].map((file) => ({ file, name: `Файл ${file}`, uid: 1 }))
  await door.reply({
    path: 'registers/quality_records/info',
    body: { res: { id: 7, title: 'Акты', ufiles } },
  })
  // The half-second delay keeps uploads unfinished while the form is being saved, and the reply is
  // set to serve repeated requests.
  await door.reply({ path: 'system/preloadfile', body: { file: 'kept.pdf' }, delay: 500, times: 0 })
  await page.getByRole('button', { name: 'Открыть' }).click()
  await page.getByRole('button', { name: 'Файл act.v2.pdf', exact: true }).click()
  await page.getByLabel('Имя файла').fill('Акт осмотра')
  await page.getByRole('button', { name: 'Удалить Файл old.v1.pdf' }).click()

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'добавить файл' }).click()
  await (await chooser).setFiles([1, 2, 3, 4, 5].map((number) => file(`${number}.pdf`)))
  // Five files are chosen but three requests are seen, because the rest wait for their turn.
  // Saving now must hold the form back until the uploads end, which the five temporary names in
  // the saved fields prove.
  await expect.poll(() => door.requests('system/preloadfile')).toHaveLength(3)
  await page.getByRole('button', { name: 'Сохранить' }).click()
  await expect(page.locator('#MWindow')).toBeHidden()

  const [saved] = await door.requests('registers/quality_records/edit')
  const names = Object.keys(saved?.fields ?? {})
  // Dots are taken out of a stored file's name when it becomes a key, so act.v2.pdf turns into
  // actv2pdf.
  expect(saved?.fields).toMatchObject({ 'newFName[actv2pdf]': 'Акт осмотра', 'removeFile[]': 'oldv1pdf' })
  expect(names.filter((name) => name.startsWith('tmpFile'))).toHaveLength(5)
})

test('a file of another kind, or one that the server did not take, is told and not attached', async ({
  page,
  door,
}) => {
  await door.reply({ path: 'system/preloadfile', body: {} })
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  // The first file is refused in the browser because of its kind, and the second is sent but gets
  // an empty reply. Both bring the same message, yet just one request is recorded.
  for (const name of ['program.exe', 'act.pdf']) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'добавить файл' }).click()
    await (await chooser).setFiles({ ...file(name), mimeType: name === 'act.pdf' ? 'application/pdf' : '' })
    await expect(page.getByRole('alertdialog')).toContainText('Не удалось загрузить этот файл!')
    await page.keyboard.press('Escape')
  }
  expect(await door.requests('system/preloadfile')).toHaveLength(1)
  // A file that failed on the server stays in the list, marked as an error, until the user removes
  // it.
  await expect(page.locator('.attachments')).toContainText('Ошибка')
  await page.getByRole('button', { name: 'Удалить act.pdf' }).click()
  await expect(page.locator('.attachments li')).toHaveCount(0)
})

test('an upload button sends its file at once, with the fields that it carries', async ({ page, door }) => {
  await door.reply({ path: 'gallery/template', body: { ok: true } })
  // Attributes that begin with dzf- become fields of the upload, so dzf-id="7" is sent as id 7.
  await place(
    page,
    '<button class="dz-upload-btn" dz-url="gallery/template" dzf-id="7" dzf-type="K">Шаблон</button>',
  )
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Шаблон' }).click()
  await (await chooser).setFiles(file('template.pdf'))
  await expect(page.getByRole('alertdialog')).toContainText('Файл загружен!')
  const [sent] = await door.requests('gallery/template')
  expect(sent?.fields).toMatchObject({ id: '7', type: 'K', file: { name: 'template.pdf' } })
})

test('a download has the wanted name and the server’s extension, and a failure says why', async ({
  page,
  door,
}) => {
  const path = 'gallery/report'
  // The extension comes from the FileName header in lower case and not from the content type,
  // which says PDF here.
  await door.reply({
    path,
    body: 'x',
    headers: { FileName: 'report.XLSX', 'Content-Type': 'application/pdf' },
  })
  // The report takes two requests: the first returns a file name, and the second passes it on as a
  // query. The ampersand would split the query if it were not encoded.
  await door.reply({ path: 'gallery/report/make', body: { file: 'a&b.xlsx' } })
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Отчет' }).click()
  expect((await download).suggestedFilename()).toBe('Отчет.xlsx')
  expect((await door.requests(path))[0]?.query).toEqual({ file: 'a&b.xlsx' })

  // A title of 'null' falls back to the default text. In an encoded title a plus sign stands for a
  // space and must be turned back into one.
  const cases: [headers: Record<string, string>, title: string][] = [
    [{ 'error-title': 'null' }, 'Файл не найден'],
    [
      { 'error-title': encodeURIComponent('Отчет еще готовится').replaceAll('%20', '+') },
      'Отчет еще готовится',
    ],
  ]
  for (const [headers, title] of cases) {
    await door.reply({ path, status: 404, body: {}, headers })
    // The call isn't awaited, so the test can read and close the alert while the download may
    // still be pending.
    page.evaluate(`ZURizi.download('gallery/report')`)
    await expect(page.getByRole('alertdialog').getByRole('heading')).toHaveText(title)
    await page.keyboard.press('Escape')
  }
})

test('the phone app keeps a file in its own folder once it may', async ({ page, door }) => {
  await door.reply({ path: 'gallery/report', body: 'x', headers: { FileName: 'report.pdf' }, times: 0 })
  await page.goto('/?device=android#/dashboard')
  // The handler reads this flag each time the browser asks, so changing it between the two
  // attempts turns a refusal into consent.
  let isAllowed = false
  page.on('dialog', (dialog) => (isAllowed ? dialog.accept() : dialog.dismiss()))
  // Starts a download whose wanted name tries to leave the folder; the saved file must be plain
  // Отчет.pdf. The finish callback counts its runs on window.
  const ask = () =>
    page.evaluate(
      `ZURizi.download('gallery/report', '../Отчет', { finish: () => (window.ends = (window.ends ?? 0) + 1) })`,
    )
  const question = page.getByRole('alertdialog')

  ask()
  await expect(question).toContainText('Загрузка заблокирована вашим устройством')
  await page.keyboard.press('Escape')
  isAllowed = true
  ask()
  await expect(question).toContainText('Доступен: file:///storage/Отчет.pdf')
  // The count reaches 2 because finish runs after the refused attempt as well as after the
  // successful one.
  await expect.poll(() => page.evaluate('window.ends')).toBe(2)
})
