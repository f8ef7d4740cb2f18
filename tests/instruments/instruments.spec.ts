/*
 * Follows measuring instruments from adding one to its verification, handover, files, maintenance
 * and repair, and ends with a user who may only read. The tests sign in, act through the forms and
 * check the result both on screen and in the fields of the last request. lastFields is often given
 * a number, and waiting for that request also keeps a prepared reply from going to an earlier
 * save. Tests about failure or timing prepare a refusal, hold replies or push job messages through
 * door before they go on.
 */
import type { Page } from '@playwright/test'
import { sampleInstruments } from '#server/modules/laboratory/instruments/samples.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import { mayClose } from '../surroundings.ts'

const path = 'laboratory/measuring'

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

test('an instrument is added, and its card saves field by field', async ({ page, door }) => {
  // The expected numbers come from the samples, so adding a sample does not break the test. The
  // newest instrument stands first.
  const count = sampleInstruments().length
  await signIn(page, 'admin', `/${path}`)
  await expect(cell(page, 0, 'invn')).toHaveText(`СИ-${count}`)
  await button(page, 'Добавить средство измерения').click()
  const form = dialog(page)
  await choose(form.getByRole('combobox', { name: 'Тип оборудования' }), 'Люксметр')
  await expect(form.getByLabel('Наименование')).toHaveValue('Люксметр')
  await form.getByLabel('Добавить еще').check()
  await button(form, 'Добавить').click()
  // The first addition took count + 1. The form stays open and must already suggest count + 2 for
  // the next one.
  await expect(form.getByLabel('Инвентарный номер')).toHaveValue(String(count + 2))
  await form.getByLabel('Добавить еще').uncheck()
  await choose(form.getByLabel('Модель'), 'ИФН-300', 'ИФН')
  await button(form, 'Добавить').click()
  await expect(page.locator('.header-title')).toContainText(`СИ-${count + 2}`)
  await expect(page.locator('.header .description')).toHaveText(
    'Измеритель сопротивления петли фаза-нуль ИФН-300',
  )

  // The registry link exists only once a number is filled in, and its address ends with that
  // number.
  await expect(page.locator('#LinkFGIS')).toHaveCount(0)
  await page.getByLabel('Номер ФГИС:').fill('77')
  await expect(page.locator('#LinkFGIS')).toHaveAttribute('href', /equipments\/details\/77$/)
  await tab(page, 'Требования').click()
  await page.locator('[name=usetempmin]').fill('0')
  // Leaving the field is what saves it. Only the id and the changed field are sent, and this is
  // the second edit because the registry number was the first.
  await page.keyboard.press('Tab')
  expect(await lastFields(door, `${path}/edit`, 2)).toEqual({ id: String(count + 2), usetempmin: '0' })
  await page.reload()
  // Zero is a real limit and must not be taken for an empty one, while the upper limit, never
  // filled in, stays empty.
  await expect(page.locator('[name=usetempmin]')).toHaveValue('0')
  await expect(page.locator('[name=usetempmax]')).toHaveValue('')
})

test('characteristics are saved by their button, and the last kind of tests can be cleared', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', `/${path}/1?tab=list-characteristics`)
  const kinds = page.locator('#MeasuringProductParams')
  await expect(kinds.locator('option:checked')).toHaveText('Электрофизические измерения')
  // Backspace removes the last chosen kind. The cleared list is sent as one empty value, because a
  // list with no entries would leave no field and the server could not tell that it was cleared.
  await kinds.getByRole('combobox').press('Backspace')
  expect(await lastFields(door, `${path}/edit`)).toEqual({ id: '1', 'product_params[]': '' })

  const ranges = page.locator('[name=franges]')
  await ranges.fill('0–600 В\n'.repeat(8))
  // Eight lines must fit without an inner scrollbar, so the box has to grow with its text. One
  // pixel is allowed for rounding.
  expect(await ranges.evaluate((area) => area.scrollHeight - area.clientHeight)).toBeLessThanOrEqual(1)

  const table = page.locator('#SpecTab')
  // The second row gets a range but no name. It must be missing from the saved text, which holds
  // just the named row.
  for (const name of ['Напряжение', '']) {
    await button(table, 'Добавить').click()
    await table.getByLabel('Наименование').last().fill(name)
    await table.getByLabel('Диапазон').last().fill('0–600 В')
  }
  // This removes the row that was there before the two additions.
  await button(table, 'Удалить строку').first().click()
  // Leaving the ranges box sends an edit of its own. It has to be recorded before the refusal is
  // prepared, or it would use up the refusal meant for the table.
  await lastFields(door, `${path}/edit`, 2)
  await door.reply({ path: `${path}/edit`, body: { ok: false } })
  await button(table, 'Сохранить').click()
  await expect(question(page)).not.toContainText('Записано!')
  await button(question(page), 'ОК').click()
  await button(table, 'Сохранить').click()
  await expect(question(page)).toContainText('Записано!')
  const { spec } = await lastFields(door, `${path}/edit`)
  expect(JSON.parse(String(spec))).toEqual([{ name: 'Напряжение', range: '0–600 В', accuracy: '' }])
})

test('stored texts that cannot be read are told, and nothing offers to replace them', async ({
  page,
  door,
}) => {
  // Both texts are cut off in the middle of their JSON. With no button in either table, nothing
  // can write a new text over the stored one.
  const res = { id: 1, invn: '1', spec: '[{"name":', maintenance: '{"1":' }
  await door.reply({ path: `${path}/info`, body: { res } })
  await signIn(page, 'admin', `/${path}/1?page=maintenance`)
  await expect(page.locator('#MaintenanceTab')).toContainText('Не удалось прочитать')
  await tab(page, 'Характеристики').click()
  await expect(page.locator('#SpecTab')).toContainText('Не удалось прочитать')
  await expect(page.locator('#SpecTab button, #MaintenanceTab button')).toHaveCount(0)
})

test('a verification is found in the registry, or typed where the extension is missing', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', `/${path}/1`)
  await button(page, 'Добавить поверку').click()
  const form = dialog(page)
  const searchIn = async (year: string) => {
    await form.locator('#FYearInp').fill(year)
    await page.keyboard.press('Enter')
  }
  await searchIn('2015')
  await expect(form).toContainText('Сведений за 2015 год не найдено')
  await searchIn('2024')
  await form.getByRole('cell', { name: 'ООО "Центр метрологии"' }).click()
  await form
    .getByLabel('Скан')
    .setInputFiles({ name: 'scan.png', mimeType: 'image/png', buffer: Buffer.from('1') })
  await button(form, 'Добавить').click()
  // The registry row fills in the laboratory, dates and numbers; apart from the scan, nothing was
  // typed into the form.
  expect(await lastFields(door, `${path}/verif/add`)).toMatchObject({
    sid: '1',
    lab: 'ООО "Центр метрологии"',
    dver: expect.stringMatching(/^2024-/),
    dend: expect.stringMatching(/^202[45]-/),
    nsvid: expect.stringMatching(/^С-МА/),
    arshin: expect.stringMatching(/^1-2024/),
  })

  await row(page, 'ООО "Центр метрологии"').locator('[col-id=lab]').click()
  const download = page.waitForEvent('download')
  await button(form, 'Скачать документ').click()
  // The name is the program's own, and only the ending comes from the uploaded scan.png.
  expect((await download).suggestedFilename()).toBe('Поверка.png')

  // The script runs before the page's own code on the next load, so its listener comes first and
  // stops the event for those after it. To the page this looks like a missing extension. The
  // reload is needed because a script added now does not touch the open page.
  await page.addInitScript(() =>
    document.addEventListener('KorvimExtension', (event) => event.stopImmediatePropagation()),
  )
  await page.reload()
  await button(page, 'Добавить поверку').click()
  await expect(form).toContainText('Не установлено расширение Korvim Sync')
})

test('a handover shows on the card and in the journal', async ({ page, door }) => {
  await signIn(page, 'admin', `/${path}/1`)
  const panel = page.locator('#MeasPlaces')
  const first = panel.locator('tbody tr').first()
  await button(panel, 'Передать прибор').click()
  await choose(dialog(page).getByRole('combobox'), 'Ремонтная мастерская')
  await dialog(page).getByLabel('Комментарий').fill('<b>срочно</b>')
  await button(dialog(page), 'Добавить').click()
  await expect(first.getByRole('cell')).toHaveText(['1', /\d/, '-', 'Ремонтная мастерская / <b>срочно</b>'])
  // Just one dash is left among the return dates, so the new handover also closed the place that
  // had been open.
  await expect(panel.getByRole('cell', { name: '-', exact: true })).toHaveCount(1)
  await first.getByRole('button').click()
  await expect(dialog(page).getByLabel('Комментарий')).toHaveValue('<b>срочно</b>')
  await expect(dialog(page).getByLabel('Дата возврата')).toHaveValue('')
  await button(dialog(page), 'Сохранить').click()
  await lastFields(door, `${path}/place/info`, 3)
  await button(panel, '2').click()
  // The second page goes on with number 6, so a page holds five places and the numbering does not
  // restart.
  await expect(first.getByRole('cell').first()).toHaveText('6')

  await open(page, `/${path}?tab=tab-TTabPlaceList`)
  await expect(cell(page, 0, 'eplace')).toHaveText('31.12.2099')
  await cell(page, 0, 'title').click()
  await dialog(page).getByLabel('Комментарий').fill('возвращён')
  await button(dialog(page), 'Сохранить').click()
  await expect(cell(page, 0, 'comment')).toHaveText('возвращён')
})

test('several instruments are handed to an employee at once, and only free ones are offered', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/users/id/5')
  await button(page, 'Действия').click()
  await page.getByRole('menuitem', { name: 'Выдать средства измерения' }).click()
  const form = dialog(page)
  // Options of lists that were already closed may stay in the page, so only the visible ones are
  // counted.
  const offered = page.getByRole('option').filter({ visible: true })
  await form.getByLabel('Дата передачи').fill('2098-03-02')
  // Nothing is chosen yet, so this press must send nothing. The comparison at the end would show a
  // third request.
  await button(form, 'Выдать').click()
  await choose(form.getByRole('combobox'), /./)
  expect(await lastFields(door, `${path}/hint`)).toMatchObject({ 'd[date]': '2098-03-02', 'd[free]': '1' })
  // Each new row takes a different option, the second and then the third, so that no instrument is
  // chosen twice.
  for (const place of [1, 2]) {
    await button(form, 'Еще прибор').click()
    await offered.nth(place).click()
  }
  // Removing the middle of three rows leaves mid_1 and mid_3: the remaining rows keep their
  // numbers.
  await button(form, 'Удалить').nth(1).click()

  await door.reply({ path: `${path}/place/add`, body: { error: 1, mess: 'Прибор в ремонте' } })
  await button(form, 'Выдать').click()
  await button(question(page), 'ОК').click()
  // The refused form stayed open with its choices. The double click must count as one press, so
  // two equal requests are expected in all: the refused one and this one.
  await button(form, 'Выдать').dblclick()
  await expect(form).toHaveCount(0)
  const id = expect.stringMatching(/^\d+$/)
  const sent = { dto: '5', dplace: '2098-03-02', limit: '1', mid_1: id, mid_3: id }
  expect((await door.requests(`${path}/place/add`)).map(({ fields }) => fields)).toEqual([sent, sent])
})

test('the quick fill needs a confirmed start and follows only its own job', async ({ page, door }) => {
  await signIn(page, 'admin', `/${path}?tab=tab-TTabPlaceList`)
  await button(page, 'Быстрое заполнение').click()
  const form = dialog(page)
  // A session number alone does not confirm the start. Without ok there must be an error and no
  // progress message.
  await door.reply({ path: `${path}/replace/auto`, body: { session: 6 } })
  await button(form, 'Добавить').click()
  await button(question(page), 'ОК').click()
  await expect(toast(page)).toHaveCount(0)

  await door.reply({ path: `${path}/replace/auto`, body: { ok: true, session: 7 } })
  await button(form, 'Добавить').click()
  await expect(form.getByLabel('Дата начала')).toBeHidden()
  const cmd = 'formLabMagicPlace'
  // The end of job 6 arrives while job 7 is being followed. If it were heeded, the message would
  // say finished instead of showing March at 40 %.
  await door.push({ cmd, sid: 6, action: 'finish' })
  await door.push({ cmd, sid: 7, action: 'prepare', p: 40, title: 'Март' })
  await expect(form.getByRole('status')).toHaveText(/Обработка данных\s*Март\s*40 %/)
  await door.push({ cmd, sid: 7, action: 'finish' })
  await expect(form.getByRole('status')).toHaveText(/Обработка завершена\s*100 %/)
  // The finished job makes the list load a second time, so the new handovers appear without a
  // reload.
  await lastFields(door, `${path}/replace/list`, 2)
})

test('files are added, renamed, downloaded and removed; the QR preview is asked for once', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', `/${path}/17`)
  const panel = page.locator('#MeasFiles')
  // The card already has two files, so the third row is the added one.
  const added = panel.locator('tbody tr').nth(2)
  await button(panel, 'Добавить файл').click()
  await dialog(page)
    .locator('[name=vfile]')
    .setInputFiles({ name: 'Схема.pdf', mimeType: 'application/pdf', buffer: Buffer.from('1') })
  await button(dialog(page), 'Добавить').click()
  await button(added, 'Схема').click()
  await dialog(page).getByLabel('Название').fill('Схема 1.2')
  await dialog(page).getByLabel('Доступен всем').check()
  await button(dialog(page), 'Сохранить').click()
  await expect(added.getByRole('img')).toHaveAccessibleName('Доступен всем')

  const file = page.waitForEvent('download')
  await added.click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Скачать' }).click()
  // The new title contains a dot, and its .2 must not be taken for a file ending: the instrument
  // number goes in front and .pdf is still added.
  expect((await file).suggestedFilename()).toBe('СИ017_Схема 1.2.pdf')
  await button(added, 'Удалить').click()
  await button(question(page), 'Да, удалить').click()
  await expect(added).toHaveCount(0)

  const code = page.waitForEvent('download')
  await tab(page, 'QR').hover()
  await expect(page.locator('.qr-hover img')).toBeVisible()
  // The pointer leaves the tab so that the click enters it again. That second entry must use the
  // preview already loaded: one POST for the preview, then one GET for the download.
  await tab(page, 'Общая информация').hover()
  await tab(page, 'QR').click()
  expect((await code).suggestedFilename()).toBe('QR 017.svg')
  expect((await door.requests(`${path}/qr`)).map(({ method }) => method)).toEqual(['POST', 'GET'])
})

test('the plan is saved one change after another, and a failed save stays in sight', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', `/${path}/1?page=maintenance`)
  const plan = page.locator('#MaintenanceTab')
  const form = dialog(page)
  // The replies to saves are held back, so the three additions pile up while the first save is
  // still unanswered. The later two go together in the second request, and five keys are expected:
  // two stored and three new.
  const save = await holdReplies(page, `${path}/edit`)
  await button(plan, 'Добавить').click()
  await form.getByLabel('Добавить еще').check()
  await choose(form.getByRole('combobox'), 'указать в днях')
  for (const days of ['10', '2', '3']) {
    await form.getByLabel('Действие').fill(`Чистка ${days}`)
    await form.getByLabel('Дней').fill(days)
    await button(form, 'Добавить').click()
  }
  await button(form, 'Отменить').click()
  await expect(plan).toContainText('1 раз в 10 дней')
  await save()
  const keys = async (count: number) =>
    Object.keys(JSON.parse(String((await lastFields(door, `${path}/edit`, count)).maintenance)))
  expect(await keys(2)).toEqual(['1', '2', '3', '4', '5'])

  // The third save fails. The removed entry is then missing only on screen, so the page must warn
  // before it closes or goes elsewhere until the save is repeated.
  await door.reply({ path: `${path}/edit`, status: 500, body: {} })
  await button(plan, 'Удалить').first().click()
  await button(question(page), 'Да').click()
  await button(question(page), 'ОК').click()
  expect(await mayClose(page)).toBe(false)
  await open(page, '/laboratory')
  await button(question(page), 'Остаться').click()
  await button(plan, 'Повторить').click()
  // Entry 1 is gone and the others keep their keys. Renumbering them would give 1 to 4 instead.
  expect(await keys(4)).toEqual(['2', '3', '4', '5'])
  expect(await door.requests(`${path}/edit`)).toHaveLength(4)
})

test.describe('east of Greenwich', () => {
  test.use({ timezoneId: 'Asia/Vladivostok' })

  test('maintenance and repairs start with the local day, and a stored entry keeps its next date', async ({
    page,
    door,
  }) => {
    // 20:00 on 4 March in UTC is already 06:00 on 5 March in Vladivostok, ten hours ahead. A date
    // taken from UTC would show the fourth. The clock is set before signing in so that the page
    // starts with it.
    await page.clock.setFixedTime('2026-03-04T20:00:00Z')
    await signIn(page, 'admin', `/${path}/1?page=maintenance`)
    const form = dialog(page)
    await button(page, 'Новый ремонт').click()
    await form.getByLabel('Неисправность').fill('Не включается')
    await button(form, 'Добавить').click()
    await expect(cell(page, 'Не включается', 's_date')).toHaveText('05.03.2026')

    await button(page.locator('#MaintenanceLog'), 'Добавить').click()
    await choose(form.getByRole('combobox'), 'Внешний осмотр')
    await form.getByLabel('Выполнено').check()
    // The next date is 90 days after the local day: 5 March gives 3 June.
    await expect(form.getByLabel('Следующее обслуживание')).toHaveValue('2026-06-03')
    await form.getByLabel('Дата', { exact: true }).fill('2099-01-05')
    // This date lies before the entry's own, so no interval could produce it. Seeing it again on
    // reopening shows that the stored value was kept and not worked out anew.
    await form.getByLabel('Следующее обслуживание').fill('2099-01-01')
    await button(form, 'Добавить').click()
    await expect(page.locator('#MaintenanceLog')).toContainText('05.01.2099')

    await open(page, `/${path}?tab=tab-TTabMaintenanceList`)
    await cell(page, '05.01.2099', 'title').click({ button: 'right' })
    await page.getByRole('menuitem', { name: 'Редактировать' }).click()
    await expect(form.getByLabel('Следующее обслуживание')).toHaveValue('2099-01-01')
    // Choosing another action does work out the date again: 182 days from 5 January 2099 is 6
    // July.
    await choose(form.getByRole('combobox'), 'Проверка работоспособности')
    await button(form, 'Сохранить').click()
    expect(await lastFields(door, `${path}/maintenance/edit`)).toMatchObject({
      pid: '1',
      t_plane: '2',
      t_plane_txt: 'Проверка работоспособности',
      nextDate: '2099-07-06',
    })
  })
})

test('an engineer reads the card and changes nothing', async ({ page, door }) => {
  // The address asks for the settings tab, but an engineer gets the list, and the last check makes
  // sure the settings were not even requested.
  await signIn(page, 'engineer', `/${path}?tab=list-t-settings`)
  await expect(cell(page, 0, 'invn')).toBeVisible()
  await open(page, `/${path}/1`)
  await expect(page.getByLabel('Модель:')).toHaveValue('Е6-32')
  await expect(page.getByLabel('Модель:')).toBeDisabled()
  await expect(button(page, 'Передать прибор')).toBeDisabled()
  await expect(button(page, 'Добавить поверку')).toBeDisabled()
  await cell(page, 0, 'lab').click()
  await expect(dialog(page).getByLabel('Кто поверил')).toBeDisabled()
  // The save button is not there at all, while the fields are shown but disabled.
  await expect(button(dialog(page), 'Сохранить')).toHaveCount(0)
  await button(dialog(page), 'Отменить').click()
  await tab(page, 'Характеристики').click()
  await expect(page.locator('#SpecTab').getByLabel('Диапазон')).toBeDisabled()
  expect(await door.requests('laboratory/settings')).toEqual([])
})
