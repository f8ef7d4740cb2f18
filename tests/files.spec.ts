import { visitGallery } from './gallery.ts'
import { expect, test } from './korvim.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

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
  await door.reply({ path: 'system/preloadfile', body: { file: 'kept.pdf' }, delay: 500, times: 0 })
  await page.getByRole('button', { name: 'Открыть' }).click()
  await page.getByRole('button', { name: 'Файл act.v2.pdf', exact: true }).click()
  await page.getByLabel('Имя файла').fill('Акт осмотра')
  await page.getByRole('button', { name: 'Удалить Файл old.v1.pdf' }).click()

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'добавить файл' }).click()
  await (await chooser).setFiles([1, 2, 3, 4, 5].map((number) => file(`${number}.pdf`)))
  await expect.poll(() => door.requests('system/preloadfile')).toHaveLength(3)
  await page.getByRole('button', { name: 'Сохранить' }).click()
  await expect(page.locator('#MWindow')).toBeHidden()

  const [saved] = await door.requests('registers/quality_records/edit')
  const names = Object.keys(saved?.fields ?? {})
  expect(saved?.fields).toMatchObject({ 'newFName[actv2pdf]': 'Акт осмотра', 'removeFile[]': 'old1pdf' })
  expect(names.filter((name) => name.startsWith('tmpFile'))).toHaveLength(5)
})

test('a file of another kind, or one that the server did not take, is told and not attached', async ({
  page,
  door,
}) => {
  await door.reply({ path: 'system/preloadfile', body: {} })
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  for (const name of ['program.exe', 'act.pdf']) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'добавить файл' }).click()
    await (await chooser).setFiles({ ...file(name), mimeType: name === 'act.pdf' ? 'application/pdf' : '' })
    await expect(page.getByRole('alertdialog')).toContainText('Не удалось загрузить этот файл!')
    await page.keyboard.press('Escape')
  }
  expect(await door.requests('system/preloadfile')).toHaveLength(1)
  await expect(page.locator('.attachments')).toContainText('Ошибка')
  await page.getByRole('button', { name: 'Удалить act.pdf' }).click()
  await expect(page.locator('.attachments li')).toHaveCount(0)
})

test('a download has the wanted name and the server’s extension, and a failure says why', async ({
  page,
  door,
}) => {
  const path = 'gallery/report'
  await door.reply({
    path,
    body: 'x',
    headers: { FileName: 'report.XLSX', 'Content-Type': 'application/pdf' },
  })
  const download = page.waitForEvent('download')
  await page.evaluate(
    `ZURizi.download({ link: 'gallery/report', name: 'Отчет', finish: () => (window.ended = 1) })`,
  )
  expect((await download).suggestedFilename()).toBe('Отчет.xlsx')
  expect(await page.evaluate('window.ended')).toBe(1)

  const cases: [headers: Record<string, string>, title: string][] = [
    [{ 'error-title': 'null' }, 'Файл не найден'],
    [
      { 'error-title': encodeURIComponent('Отчет еще готовится').replaceAll('%20', '+') },
      'Отчет еще готовится',
    ],
  ]
  for (const [headers, title] of cases) {
    await door.reply({ path, status: 404, body: {}, headers })
    page.evaluate(`ZURizi.download('gallery/report')`)
    await expect(page.getByRole('alertdialog').getByRole('heading')).toHaveText(title)
    await page.keyboard.press('Escape')
  }
})
