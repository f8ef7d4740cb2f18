/*
 * Drives the register pages through a browser and compares what the lists, dialogs and menu show
 * after each step. Every test signs in first, then works through labels and button names as a user
 * would, and mostly looks for a saved entry in row 0. Where the page alone can't prove the result,
 * the `door` fixture lists the requests made to a path, or is given a reply in advance. Such a
 * reply has to be set up before the step that triggers its request.
 */
import type { Page } from '@playwright/test'
import { russianDate, today } from '#server/authoring.ts'
import { chooseFile, wordType } from '../customers/steps.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open } from '../locators.ts'

/**
 * `exact` is needed because Playwright otherwise matches a name as a case-insensitive substring:
 * 'Добавить' would also find the 'добавить файл' button in the same dialog, and a click on two
 * matches fails.
 */
const save = (page: Page, button: 'Добавить' | 'Сохранить') =>
  dialog(page).getByRole('button', { name: button, exact: true }).click()

test('every journal stands in the menu, opens under its name and shows its first rows', async ({ page }) => {
  // Triples the timeout, since this one test opens ten pages in turn.
  test.slow()
  await signIn(page)
  await page.locator('.nav-sidebar > li[data-link=registers] > a').click()
  const entries = page.locator('li[data-link=registers] .children > li')
  // An array makes `toHaveText` check the number and the order of the entries as well as their
  // texts. 'Погода' is absent here although the loop below opens it by its address, and 'КП' is in
  // the menu but isn't opened.
  await expect(entries).toHaveText([
    'Документы СМК',
    'Записи по качеству',
    'КП',
    'Корреспонденция',
    'Моё Время',
    'Несоответствия',
    'Нормативы',
    'Окружающая среда',
    'Приказы',
    'Риски',
  ])
  // A string in `first` must equal the whole cell text, while a pattern only has to match part of
  // it. So `/\.2026$/` accepts any day of that year, and the environment register is compared with
  // the current date.
  const journals: [address: string, title: string, column: string, first: string | RegExp][] = [
    ['decree', 'Приказы', 'dat', /\.2026$/],
    ['discrepancy', 'Несоответствия', 'dindf', /^\d\d\.\d\d\.20\d\d$/],
    ['qmsdocs', 'Документы СМК', 'startdate', /\.2027$/],
    ['quality_records', 'Записи по качеству', 'dat', /\.2025$/],
    ['standards', 'Нормативы', 'sname', 'ГОСТ Р 53780-2010'],
    ['correspondence', 'Корреспонденция', 'ztp', /«/],
    ['risks', 'Риски', 'groups', /Документы\s+\(\d+\)/],
    ['environment', 'Окружающая среда', 'zdat', russianDate(today())],
    ['weather', 'Погода', 'dayTime', / в 00:00$/],
    ['myTime', 'Моё Время', 'start_time', '16:00'],
  ]
  for (const [address, title, column, first] of journals) {
    await open(page, `/registers/${address}`)
    await expect(page.locator('.page h2')).toHaveText(title)
    // The address is passed as the message, so a failure inside the loop tells which journal it
    // belongs to.
    await expect(cell(page, 0, column), address).toHaveText(first)
  }
})

test('a saved entry stands first and the next dialog follows; its file stays with it', async ({ page }) => {
  await signIn(page, 'admin', '/registers/quality_records')
  await page.getByRole('button', { name: 'Добавить запись' }).click()
  await dialog(page).getByLabel('Дата документа').fill('2019-02-03')
  await dialog(page).getByLabel('Наименование документа').fill('Акт сверки')
  // Listening starts before the click and is awaited after it; the event could otherwise fire
  // before anyone waits for it.
  const choosing = page.waitForEvent('filechooser')
  await dialog(page).getByRole('button', { name: 'добавить файл' }).click()
  await (await choosing).setFiles({
    name: 'Акт.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.from('%PDF'),
  })
  await dialog(page).getByLabel('Добавить еще').check()
  await save(page, 'Добавить')
  // The entry is dated 2019, while the first row of this register ends in 2025 in the menu test,
  // so sorting by newest date would not put it at row 0.
  await expect(cell(page, 0, 'title')).toHaveText('Акт сверки')
  await expect(cell(page, 0, 'dat')).toHaveText('03.02.2019')
  await expect(cell(page, 0, 'files').getByRole('img', { name: 'Есть' })).toBeVisible()
  // An emptied title shows that the dialog has moved on to the next entry. It stays open because
  // of 'Добавить еще' and has to be dismissed before the list can be used.
  await expect(dialog(page).getByLabel('Наименование документа')).toHaveValue('')
  await page.getByRole('button', { name: 'Отменить' }).click()

  await cell(page, 0, 'title').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Редактировать' }).click()
  await expect(page.locator('#MWindow .modal-title')).toHaveText('Редактирование записи')
  await expect(dialog(page)).toContainText('Акт.pdf')
  // Editing offers no 'Добавить еще', which is why the window is expected to close after this
  // save.
  await expect(dialog(page).getByLabel('Добавить еще')).toHaveCount(0)
  await dialog(page).getByLabel('Версия').fill('2')
  await save(page, 'Сохранить')
  await expect(cell(page, 0, 'vrs')).toHaveText('2')
  await expect(page.locator('#MWindow')).toBeHidden()
})

test('a nonconformity is finished only once it is known', async ({ page, door }) => {
  await signIn(page, 'admin', '/registers/discrepancy')
  await page.getByRole('button', { name: 'Добавить документ' }).click()
  await expect(page.locator('#DiscrepancyFinish')).toHaveCount(0)
  await dialog(page).getByLabel('Описание').fill('Нет подписи')
  await save(page, 'Добавить')
  await expect(cell(page, 0, 'descrt')).toHaveText('Нет подписи')
  // Checks that the key is missing altogether: an empty `enddate` would fail here too.
  expect((await door.requests('registers/discrepancy/add'))[0]?.fields).not.toHaveProperty('enddate')

  await cell(page, 0, 'descrt').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Редактировать' }).click()
  await page.locator('#DiscrepancyFinish').getByLabel('Дата выполнения').fill('2026-12-01')
  await save(page, 'Сохранить')
  await expect(page.locator('#MWindow')).toBeHidden()
  expect((await door.requests('registers/discrepancy/edit'))[0]?.fields.enddate).toBe('2026-12-01')
})

test('who is no administrator adds nothing to a register, but opens its entries', async ({ page }) => {
  await signIn(page, 'engineer', '/registers/qmsdocs')
  await cell(page, 0, 'dname').click()
  await expect(page.locator('#MWindow .modal-title')).toHaveText('Редактирование документа СМК')
  // The title is awaited first. Absence is true at once on a page that is still loading, so this
  // check means something only after the dialog has appeared.
  await expect(page.getByRole('button', { name: 'Добавить документ' })).toHaveCount(0)
})

test('risks stand open below their categories, in the colours of their values', async ({ page, door }) => {
  const path = 'registers/risks/list'
  // '0' and the empty string are separate cases: the first is a value and gets a colour, the
  // second gets none.
  const values = ['16', '15', '7', '0', '']
  await door.reply({
    path,
    body: { rows: [{ id: 'pid.3', pid: 3, pid_txt: 'Документы' }], recordsFiltered: 1 },
  })
  // Replies for one path are used in the order they were given: the category answers the first
  // request, and these rows answer the second, which asks for what lies below that category.
  await door.reply({
    path,
    body: {
      rows: values.map((assessment_txt, id) => ({ id: id + 1, probability: 4, severity: 8, assessment_txt })),
      recordsFiltered: values.length,
    },
  })
  await signIn(page, 'admin', '/registers/risks')
  const colours = ['248, 105, 107', '251, 170, 119', '255, 235, 132', '99, 190, 123']
  // Row 0 is the category, so the risks start at row 1: '16' is expected in row 1 with the first
  // colour, '0' in row 4 with the last, and the empty value in row 5.
  for (const [row, colour] of colours.entries())
    await expect(cell(page, row + 1, 'assessment')).toHaveCSS('background-color', `rgb(${colour})`)
  await expect(cell(page, 5, 'assessment')).toHaveCSS('background-color', 'rgba(0, 0, 0, 0)')
  // A probability of 4 shares its colour with an assessment of 15, so the two columns use
  // different scales.
  await expect(cell(page, 1, 'probability')).toHaveCSS('background-color', 'rgb(251, 170, 119)')
  expect((await door.requests(path))[1]?.fields['groupKeys[]']).toBe('Документы')
})

test('another risk keeps the category, but not the files of the last one', async ({ page, door }) => {
  await signIn(page, 'admin', '/registers/risks')
  await page.getByRole('button', { name: 'Добавить риск' }).click()
  const category = dialog(page).getByLabel('Категория')
  await choose(category, 'Персонал')
  await dialog(page).getByLabel('Описание риска').fill('Отказ стенда')
  await dialog(page).getByLabel('Добавить еще').check()
  await chooseFile(button(dialog(page), 'добавить файл'), 'Осмотр.docx', wordType)
  await save(page, 'Добавить')
  await expect(dialog(page).getByLabel('Описание риска')).toHaveValue('')
  await expect(dialog(page)).toContainText('Файлов нет')
  await expect(category).toHaveValue('Персонал')
  // Proves that the file went out with the first risk; 'Файлов нет' would also be shown if it had
  // never been attached. The keys are joined so that a field name merely containing `tmpFile` is
  // enough.
  expect(Object.keys(await lastFields(door, 'registers/risks/add')).join()).toContain('tmpFile')
})

test('a new letter leads to its page, or leaves the dialog ready for the next one', async ({ page }) => {
  await signIn(page, 'admin', '/registers/correspondence')
  await page.getByRole('button', { name: 'Добавить Входящее письмо' }).click()
  // The number contains markup on purpose. If the list rendered it as HTML, the cell text would be
  // 7 and the comparison below would fail.
  await dialog(page).getByLabel('Рег №').fill('<b>7</b>')
  await dialog(page).getByLabel('Дата получения').fill('2026-12-03')
  await dialog(page).getByLabel('АО «Лифтсервис»').check()
  await dialog(page).getByLabel('Добавить еще').check()
  await save(page, 'Добавить')
  await expect(cell(page, 0, 'num')).toHaveText('<b>7</b>')
  await expect(dialog(page).getByLabel('Рег №')).toHaveValue('')
  await expect(dialog(page).getByLabel('Дата получения')).toHaveValue('2026-12-03')
  await expect(dialog(page).getByLabel('АО «Лифтсервис»')).toBeChecked()

  // Only the number is filled in this time. The date and the sender shown on the letter's page
  // must therefore come from the values the dialog kept.
  await dialog(page).getByLabel('Рег №').fill('<i>8</i>')
  await dialog(page).getByLabel('Добавить еще').uncheck()
  await save(page, 'Добавить')
  await expect(page).toHaveURL(/#\/registers\/correspondence\/inbox\/\d+$/)
  await expect(page.locator('.page h2')).toHaveText('Письмо <i>8</i> от 03.12.2026')
  await expect(page.locator('[cn=ztp_info]')).toHaveText('АО «Лифтсервис»')
  await expect(page.locator('#MWindow')).toBeHidden()
})

test('a letter that the server does not give leads back after its message', async ({ page, door }) => {
  await door.reply({
    path: 'registers/correspondence/outbox/info',
    status: 403,
    body: { title: 'Письмо закрыто' },
  })
  // Opening another register first gives the refused letter a page to lead back to.
  await signIn(page, 'admin', '/registers/decree')
  await open(page, '/registers/correspondence/outbox/5')
  await expect(page.getByRole('alertdialog')).toContainText('Письмо закрыто')
  await expect(page).toHaveURL(/#\/registers\/decree$/)
})

test('a measurement that was not registered stays in its dialog; the next one starts empty', async ({
  page,
  door,
}) => {
  // This reply has a success status but brings no entry, and it serves one request: the second
  // save below does put its row in the list.
  await door.reply({ path: 'registers/environment/add', body: { ok: true } })
  await signIn(page, 'engineer', '/registers/environment')
  await page.getByRole('button', { name: 'Добавить запись' }).click()
  await dialog(page).getByLabel('Температура').fill('21.5')
  await dialog(page).getByLabel('Добавить еще').check()
  const replied = page.waitForResponse('**/registers/environment/add')
  await save(page, 'Добавить')
  // Waits for the whole body. The click that follows gives the page a further step in which a
  // wrong reset would show up.
  await (await replied).finished()
  await dialog(page).getByLabel('Температура').click()
  await expect(dialog(page).getByLabel('Температура')).toHaveValue('21.5')
  // `count()` reads once without retrying, so it must come after the reply has been received.
  expect(await page.getByText('Выполнено').count()).toBe(0)
  await save(page, 'Добавить')
  await expect(cell(page, 0, 'temp')).toHaveText('21.5')
  await expect(dialog(page).getByLabel('Температура')).toHaveValue('')
  await expect(dialog(page).getByLabel('Дата замеров')).toHaveValue('')
  await expect(dialog(page).getByLabel('Добавить еще')).toBeChecked()
  // The form is empty now, so this save is expected to stop at the date and put the focus there.
  await save(page, 'Добавить')
  await expect(dialog(page).getByLabel('Дата замеров')).toBeFocused()
})

test('working time: today and the archive, known and unknown kinds of work', async ({ page, door }) => {
  const path = 'registers/myTime/list'
  const rows = [3, 15].map((tasktype, id) => ({ id: id + 1, tasktype, start_date: '2026-12-01' }))
  // Two replies are needed because today's list and the archive each load the same path. Kind 3
  // has a name; 15 has none and is shown as its number.
  await door.reply({ path, body: { rows, recordsFiltered: 2 }, times: 2 })
  await signIn(page, 'admin', '/registers/myTime')
  await expect(cell(page, 0, 'tasktype')).toHaveText('Работа в Korvim')
  await expect(cell(page, 1, 'tasktype')).toHaveText('15')
  await expect(cell(page, 0, 'start_date')).toHaveCount(0)

  await page.getByRole('tab', { name: 'Архив' }).click()
  await expect(cell(page, 0, 'start_date')).toHaveText('01.12.2026')
  const asked = await door.requests(path)
  // Today's request leaves `archive` out instead of sending false.
  expect(asked.map(({ fields }) => fields.archive)).toEqual([undefined, 'true'])
})

test('another task starts from a fresh form, and the list has the first one', async ({ page }) => {
  await signIn(page, 'admin', '/registers/myTime')
  await page.getByRole('button', { name: 'Новая задача' }).click()
  const start = dialog(page).getByLabel('Начало')
  // Holds the date the fresh form offered, hiding the imported `today` function within this test.
  // It is read before the field is changed.
  const today = await start.inputValue()
  const end = dialog(page).getByLabel('Окончание')
  // The end date is pulled along to 1 January. Once it is set to 3 January, moving the start to 2
  // January leaves it alone, because it is still later.
  await start.fill('2030-01-01')
  await expect(end).toHaveValue('2030-01-01')
  await end.fill('2030-01-03')
  await start.fill('2030-01-02')
  await expect(end).toHaveValue('2030-01-03')
  await dialog(page).getByLabel('Краткое описание').fill('Сверка архива')
  await dialog(page).getByLabel('Добавить еще').check()
  await save(page, 'Добавить')
  await expect(cell(page, 0, 'taskinfo')).toHaveText('Сверка архива')
  await expect(start).toHaveValue(today)
  await expect(dialog(page).getByLabel('Краткое описание')).toHaveValue('')
})

test('the working time settings know their staff by name, and save an emptied list', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/registers/myTime')
  await page.getByRole('tab', { name: 'Настройки' }).click()
  const chosen = page.locator('[data-part=report_users]')
  await chosen.getByRole('button', { name: /Орлова М\.В\./ }).click()
  await expect(chosen.locator('.valch')).toHaveAttribute('title', 'Записано')
  const saves = await door.requests('registers/myTime/settings')
  // An emptied list must be sent as an empty `val`; leaving the field out would fail the match.
  // The 'Записано' mark is awaited first, so the request has been made by now.
  expect(saves.at(-1)?.fields).toMatchObject({ save: 'true', name: 'report_users', val: '' })
})
