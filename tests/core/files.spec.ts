/*
 * Drives a browser through attaching, renaming, dropping, uploading and downloading files, with
 * the server's answers laid out by the tests. A test queues its answers with `door.reply`, acts on
 * the page, and compares what the page says with what `door.requests` recorded. Answers for one
 * path are used in the order they were queued, so that order has to follow the actions. Promises
 * for choosers and downloads are created before the click, since a wait begun afterwards could
 * miss the event.
 */
import { place, visitGallery } from '../gallery.ts'
import { expect, holdReplies, test, unlock } from '../korvim.ts'
import { open } from '../locators.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

const file = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from('1') })

test('a record’s files go with its form: renamed, removed, and new ones that are still on their way', async ({
  page,
  door,
}) => {
  // The dots inside the names matter: they have to drop out of the form fields checked at the end,
  // where `act.v2.pdf` becomes `actv2pdf`.
  const ufiles = ['act.v2.pdf', 'old.v1.pdf'].map((file) => ({ file, name: `Файл ${file}`, uid: 1 }))
  await door.reply({
    path: 'samples/records/info',
    body: { res: { title: 'Акты', ufiles } },
    times: 2,
  })
  await door.reply({ path: 'system/preloadfile', body: { file: 'kept.pdf' }, times: 0 })
  const uploaded = await holdReplies(page, 'system/preloadfile')
  await page.getByRole('button', { name: 'Открыть' }).click()
  const download = 'samples/records/download'
  await door.reply({ path: download, body: 'x' })
  await page.getByRole('button', { name: 'Скачать Файл act.v2.pdf' }).click()
  await expect
    .poll(async () => (await door.requests(download))[0]?.query)
    .toEqual({ id: '7', file: 'act.v2.pdf' })
  await page.getByRole('button', { name: 'Файл act.v2.pdf', exact: true }).click()
  await page.getByLabel('Имя файла').fill('Акт осмотра')
  await page.getByRole('button', { name: 'Удалить Файл old.v1.pdf' }).click()

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'добавить файл' }).click()
  await (await chooser).setFiles([1, 2, 3, 4, 5].map((number) => file(`${number}.pdf`)))
  // Five files were chosen, yet three requests are expected while no reply has come, so the rest
  // wait their turn.
  await expect.poll(() => door.requests('system/preloadfile')).toHaveLength(3)
  await page.getByRole('button', { name: 'Сохранить' }).click()
  // Released after Save was pressed: the submission has to wait for the pending uploads, and the
  // five `tmpFile` fields below show that it did.
  await uploaded()
  await expect(page.locator('#MWindow')).toBeHidden()

  const [saved] = await door.requests('samples/records/edit')
  const names = Object.keys(saved?.fields ?? {})
  expect(saved?.fields).toMatchObject({ 'newFName[actv2pdf]': 'Акт осмотра', 'removeFile[]': 'oldv1pdf' })
  expect(names.filter((name) => name.startsWith('tmpFile'))).toHaveLength(5)
})

test('a name that is saved at once goes once, and an empty or a refused one leaves the old name', async ({
  page,
  door,
}) => {
  const path = 'gallery/editFile'
  await place(
    page,
    `<div class="dZonePreloadFiles" data-autosave="${path}" data-fid="7" data-files='[{"file":"act.pdf","name":"Акт"}]'>
      <div class="dZoneData"></div>
    </div>`,
  )
  await page.evaluate('ZURizi.pageInitF.filePreload()')
  const field = page.getByLabel('Имя файла')
  // `before` is also a check: the click finds its button when the list shows exactly that name, so
  // a call proves what the previous one left behind.
  const rename = async (before: string, name: string) => {
    await page.getByRole('button', { name: before, exact: true }).click()
    await field.fill(name)
    await field.press('Enter')
  }
  await door.reply({ path, body: { ok: true } })
  await rename('Акт', 'Акт осмотра')
  await door.reply({ path, body: { error: 1, mess: 'Имя занято' } })
  await rename('Акт осмотра', 'Договор')
  await expect(page.getByRole('alertdialog')).toContainText('Имя занято')
  await page.keyboard.press('Escape')
  // The refused 'Договор' must not have stayed, or there would be no 'Акт осмотра' button to click
  // here. A lone space counts as empty, so the field returns to the old name and nothing is sent.
  await rename('Акт осмотра', ' ')
  await expect(field).toHaveValue('Акт осмотра')
  const sent = (await door.requests(path)).map(({ fields }) => fields['newFName[actpdf]'])
  expect(sent).toEqual(['Акт осмотра', 'Договор'])
})

test('a file of another kind, or one that the server did not take, is told and not attached', async ({
  page,
  door,
}) => {
  // An empty object carries no error, but no file name either, and has to count as a failed
  // upload.
  await door.reply({ path: 'system/preloadfile', body: {} })
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  for (const [name, reason] of [
    ['program.exe', 'Можно загрузить: изображения, PDF'],
    ['act.pdf', 'Повторите попытку позднее'],
  ] as const) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'добавить файл' }).click()
    await (await chooser).setFiles({ ...file(name), mimeType: name === 'act.pdf' ? 'application/pdf' : '' })
    await expect(page.getByRole('alertdialog')).toContainText(reason)
    await page.keyboard.press('Escape')
  }
  expect(await door.requests('system/preloadfile')).toHaveLength(1)
  await expect(page.locator('.attachments')).toContainText('Ошибка')

  const title = page.getByLabel('Наименование документа')
  await title.fill('Акт')
  await title.press('Enter')
  await expect(page.locator('#GalleryList')).toHaveText('Акт')
})

test('a drop zone sends what fits its limits, and never calls a refused file uploaded', async ({
  page,
  door,
}) => {
  const path = 'gallery/scan'
  const zone = page.locator('#Scan')
  const drop = async (name: string, type: string, size: number) => {
    const dataTransfer = await page.evaluateHandle(
      ({ name, type, size }) => {
        const transfer = new DataTransfer()
        transfer.items.add(new File([new Uint8Array(size)], name, { type }))
        return transfer
      },
      { name, type, size },
    )
    await zone.dispatchEvent('drop', { dataTransfer })
  }
  // Three replies for five refusals: the first two files in the table below are stopped in the
  // page, so these go to `blurred.png`, `scan.pdf` and `photo.png` in that order. A new case that
  // reaches the server needs its reply at the matching place.
  await door.reply({ path, body: { error: 1, title: 'Скан не читается' } })
  await door.reply({ path, body: { ok: false } })
  await door.reply({ path, status: 504, body: 'Gateway Timeout' })
  // The size limit is tried one byte past its edge: 1 MB is 1048576 bytes and `large.pdf` has
  // 1048577. A 504 leaves the outcome unknown, so its message warns that the changes may have been
  // recorded already.
  const refused: [name: string, type: string, size: number, reason: string][] = [
    ['scan.txt', 'text/plain', 1, 'не подходит по типу'],
    ['large.pdf', 'application/pdf', 2 ** 20 + 1, 'больше 1 МБ'],
    ['blurred.png', 'image/png', 1, 'Скан не читается'],
    ['scan.pdf', 'application/pdf', 1, 'Повторите попытку позднее'],
    ['photo.png', 'image/png', 1, 'Возможно, изменения уже записаны'],
  ]
  for (const [name, type, size, reason] of refused) {
    await drop(name, type, size)
    await expect(page.getByRole('alertdialog')).toContainText(reason)
    await page.keyboard.press('Escape')
  }
  await expect(zone).toContainText('Файл не загружен')

  await door.reply({ path, body: { scan: 'kept.pdf' } })
  const chooser = page.waitForEvent('filechooser')
  await zone.getByRole('button').click()
  await (await chooser).setFiles(file('act.pdf'))
  await expect(page.locator('#GalleryList')).toHaveText('kept.pdf')
  const sent = await door.requests(path)
  expect(sent).toHaveLength(4)
  // Index 3 is the accepted file, after the three refusals by the server; the two files stopped in
  // the page left no request.
  expect(sent[3]?.fields).toMatchObject({ id: '7', doc: { name: 'act.pdf' } })

  await door.reply({ path, status: 401, body: {} })
  await drop('locked.pdf', 'application/pdf', 1)
  await unlock(page)
  await expect(page.getByRole('alertdialog')).toContainText('locked.pdf: сеанс прервался')
  await page.keyboard.press('Escape')
  await door.reply({ path, body: { error: 1, title: 'Скан не читается' } })
  // The reply is held until the zone has gone from the page, so the refusal arrives with no zone
  // left to show it and still has to raise an alert.
  const refuse = await holdReplies(page, path)
  await drop('late.pdf', 'application/pdf', 1)
  await open(page, '/registers/decree')
  await expect(zone).toHaveCount(0)
  await refuse()
  await expect(page.getByRole('alertdialog')).toContainText('Скан не читается')
})

test('an upload button sends its file at once, with the fields that it carries', async ({ page, door }) => {
  await door.reply({ path: 'gallery/template', body: { ok: true } })
  await place(
    page,
    '<button class="dz-upload-btn" dz-url="gallery/template" dzf-id="7" dzf-type="K">Шаблон</button>',
  )
  // Together with the `ok` object queued above, these replies match the four outcomes in the loop
  // one for one. The bare text `OK` counts as success, while a page of HTML counts as failure
  // although it reports no error.
  await door.reply({ path: 'gallery/template', body: 'OK' })
  await door.reply({ path: 'gallery/template', body: '<html>Вход в сеть</html>' })
  await door.reply({ path: 'gallery/template', body: { error: 1, mess: 'Шаблон повреждён' } })
  for (const outcome of ['Файл загружен!', 'Файл загружен!', 'Не удалось загрузить', 'Шаблон повреждён']) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Шаблон' }).click()
    await (await chooser).setFiles(file('template.pdf'))
    await expect(page.getByRole('alertdialog')).toContainText(outcome)
    await page.keyboard.press('Escape')
  }
  const [sent] = await door.requests('gallery/template')
  expect(sent?.fields).toMatchObject({ id: '7', type: 'K', file: { name: 'template.pdf' } })
})

test('a download has the wanted name and the server’s extension, and a failure says why', async ({
  page,
  door,
}) => {
  const path = 'gallery/report'
  // `Content-Type` contradicts the file name here. The saved name ends in `.xlsx`, so the type
  // header does not decide the extension, and it is in lower case although `FileName` has
  // capitals.
  await door.reply({
    path,
    body: 'x',
    headers: { FileName: 'report.XLSX', 'Content-Type': 'application/pdf' },
  })
  await door.reply({ path: 'gallery/report/make', body: { file: 'a&b.xlsx' } })
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Отчет' }).click()
  expect((await download).suggestedFilename()).toBe('Отчет.xlsx')
  // Unless the `&` were encoded, the query would split into `file=a` and a stray `b.xlsx`.
  expect((await door.requests(path))[0]?.query).toEqual({ file: 'a&b.xlsx' })

  // The text 'null' counts as no title and gives way to the default. The other title is
  // percent-encoded with `+` for its spaces, so the page has to turn `+` back into a space as well
  // as decode the letters.
  const cases: [headers: Record<string, string>, title: string][] = [
    [{ 'error-title': 'null' }, 'Файл не найден'],
    [
      { 'error-title': encodeURIComponent('Отчет еще готовится').replaceAll('%20', '+') },
      'Отчет еще готовится',
    ],
  ]
  for (const [headers, title] of cases) {
    await door.reply({ path, status: 404, body: {}, headers })
    // Not awaited: `page.evaluate` waits for a promise that its expression returns, and the alert
    // has to be examined and closed meanwhile.
    page.evaluate(`ZURizi.download('gallery/report')`)
    await expect(page.getByRole('alertdialog').getByRole('heading')).toHaveText(title)
    await page.keyboard.press('Escape')
  }
})

test('what comes in place of a file is not saved as one, unless the server has named it', async ({
  page,
  door,
}) => {
  const path = 'gallery/report'
  const portal = { body: '<html><body>Войдите в сеть', headers: { 'Content-Type': 'text/html' } }
  const cases: [reply: object, words: string][] = [
    [{ body: { ok: false, mess: 'Протокол не готов' } }, 'Протокол не готов'],
    [{ body: '' }, 'непонятный ответ'],
    [portal, 'непонятный ответ'],
  ]
  await place(page, `<a class="FDownload" href="#" url="${path}" filename="Протокол.pdf">Бланк</a>`)
  for (const [reply, words] of cases) {
    // Two replies per case, because the same answer is met once through the script call and once
    // through the link, and both must refuse it.
    await door.reply({ path, ...reply, times: 2 })
    for (const start of [
      `ZURizi.download('${path}', 'Протокол.pdf')`,
      `document.querySelector('.FDownload').click()`,
    ]) {
      page.evaluate(start)
      await expect(page.getByRole('alertdialog')).toContainText(words)
      await page.keyboard.press('Escape')
    }
  }
  // The same HTML is now saved, because `FileName` marks it as a file. The headers are spread
  // again since a plain `headers` key would replace those in `portal` and lose the `Content-Type`.
  await door.reply({ path, ...portal, headers: { ...portal.headers, FileName: 'QR.html' } })
  const download = page.waitForEvent('download')
  page.evaluate(`ZURizi.download('${path}')`)
  expect((await download).suggestedFilename()).toBe('QR.html')
})

test('a download link saves its file and leads nowhere', async ({ page, door }) => {
  await door.reply({ path: 'gallery/blank', body: 'x' })
  await place(
    page,
    '<a class="FDownload" href="#/dashboard" url="gallery/blank" filename="Бланк.pdf">Бланк</a>',
  )
  const download = page.waitForEvent('download')
  await page.getByRole('link', { name: 'Бланк' }).click()
  expect((await download).suggestedFilename()).toBe('Бланк.pdf')
  await expect(page).toHaveURL(/gallery/)
})

test('the phone app keeps a file in its own folder once it may', async ({ page, door }) => {
  await door.reply({ path: 'gallery/report', body: 'x', headers: { FileName: 'report.pdf' }, times: 0 })
  await page.goto('/?device=android#/dashboard')
  let isAllowed = false
  page.on('dialog', (dialog) => (isAllowed ? dialog.accept() : dialog.dismiss()))
  // The `../` in the wanted name must not lead out of the storage folder: the file ends up as
  // `Отчет.pdf`, with the extension taken from the reply.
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
  // `finish` runs after the refusal as well as after the saved file, which makes two calls.
  await expect.poll(() => page.evaluate('window.ends')).toBe(2)
})
