/*
 * Drives the laboratory's settings pages in a browser and compares what they show with what the
 * client sent. `door` fixes a reply before the step that asks for it and afterwards reads the
 * recorded fields, while `page` does the clicking. The recordings start afresh with a test, so
 * counts of requests refer to that test alone. Clicks return before their requests have ended, so
 * the steps wait for a mark, a class or a number of requests before they read fields or reload.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, question, row } from '../locators.ts'

const wordType = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

/**
 * Finds the slot's button by its `ftp` attribute, but the entry in the whole page, because the
 * menu need not lie inside the slot. No second menu with such an entry may be open.
 */
async function menuOf(page: Page, slot: string, entry: string) {
  await page.locator(`[ftp="${slot}"] button`).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

/**
 * Starts to wait for the file chooser before the click that opens it, or the event could be
 * missed. The file consists of zero bytes, so a test varies just its size and type.
 */
async function upload(page: Page, slot: string, bytes: number, mimeType = wordType) {
  const chooser = page.waitForEvent('filechooser')
  await menuOf(page, slot, 'Загрузить новый')
  await (await chooser).setFiles({ name: 'form.docx', mimeType, buffer: Buffer.alloc(bytes) })
}

test('settings save one by one, readings are never filled in, and a tax number brings the identity', async ({
  page,
  door,
}) => {
  const path = 'laboratory/settings'
  // Both `lab_demo` values are true, yet `auto_electro` has to show unticked and disabled, and so
  // does `prot_etp` have to stay unticked despite its 'true'. `auto_metal` and `smtp_conf` show
  // that the reply did arrive.
  const res = {
    Lab_INN: '',
    prot_etp: 'true',
    smtp_conf: 7,
    lab_demo: { auto_electro: true, auto_metal: true },
  }
  await door.reply({ path, body: { res } })
  await signIn(page, 'admin', '/laboratory/settings')
  const box = (name: string) => page.locator(`[name="${name}"]`)
  await expect(box('lab_demo[auto_metal]')).toBeChecked()
  await expect(box('lab_demo[auto_electro]')).not.toBeChecked()
  await expect(box('lab_demo[auto_electro]')).toBeDisabled()
  await expect(box('prot_etp')).not.toBeChecked()
  await expect(box('smtp_conf')).toHaveValue('7')

  await box('prot_nt_hum').check()
  await expect(page.getByTitle('Записано')).toBeVisible()
  // Loading and saving share one path, so the field `save` tells the saves from the rest.
  const saves = async () => (await door.requests(path)).map(({ fields }) => fields).filter(({ save }) => save)
  expect(await saves()).toEqual([{ save: 'true', name: 'prot_nt_hum', val: 'true' }])

  // Types a short name while the registry's request is held, and lets the request go on after the
  // blur. The answer therefore comes later than the typing and must not overwrite it, though it
  // still fills `Lab_Email`.
  await page.route('**/get/fsa_inf*', async (route) => {
    await box('Lab_ShortName').fill('Своя лаборатория')
    await box('Lab_ShortName').blur()
    await route.continue()
  })
  await choose(box('Lab_INN'), /ООО/, 'ООО')
  await expect(box('Lab_Email')).toHaveValue('info@lab.example')
  await expect(box('Lab_ShortName'), 'typed while the registry was asked').toHaveValue('Своя лаборатория')
  // Counts different field names, so a field saved twice counts once. `prot_nt_hum` from the first
  // step is among the 18. The saves arrive one after another, hence the poll.
  await expect.poll(async () => new Set((await saves()).map(({ name }) => name)).size).toBe(18)
  expect((await saves()).find(({ name }) => name === 'Lab_INN')?.val).toMatch(/^\d{10}$/)

  await upload(page, 'rQRList', 11_840)
  // Has to come before `lastFields`: there are already many requests to this path, so a count of
  // one would be met at once and an older save could be read.
  await expect(page.locator('[ftp=rQRList] button')).toHaveClass(/btn-success/)
  expect(await lastFields(door, path)).toMatchObject({ ListQR: 'update', doc: { size: 11_840 } })
})

test('the open access of instruments is stored as it shows, also after it was switched off and on', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/measuring?tab=list-t-settings')
  const access = page.getByLabel('Открытый доступ к информации о СИ')
  await page.getByRole('radio', { name: /^Для сотрудников/ }).check()
  await access.uncheck()
  await expect(page.getByLabel('Модель', { exact: true })).toBeHidden()
  // Used as a wait, its result is dropped: the switch goes on again once three requests to the
  // path have been recorded, and the reload waits for nine.
  await lastFields(door, 'laboratory/settings', 3)
  await access.check()
  await lastFields(door, 'laboratory/settings', 9)
  // A reload breaks off requests that are still running, so no spinner may be left.
  await expect(page.locator('.valch.fa-spinner')).toHaveCount(0)

  const reply = page.waitForResponse('**/laboratory/settings')
  await page.reload()
  // Compares the whole object, so the reply must bring back the chosen radio button as `for` and
  // the four fields as true, with nothing besides.
  expect((await (await reply).json()).res.openSI).toEqual({
    for: 1,
    name: true,
    mod: true,
    znum: true,
    pover: true,
  })
  await expect(page.getByRole('radio', { name: /^Для сотрудников/ })).toBeChecked()
})

test('a new regulation card gets its number template, documents and print forms', async ({ page, door }) => {
  await signIn(page, 'admin', '/laboratory/settings?tab=tab-TQualityQuide')
  await button(page, 'Добавить РК').click()
  await dialog(page).getByLabel('Название документа').fill('Редакция 5')
  await button(dialog(page), 'Добавить').click()
  // `page.url()` doesn't wait, so the address must have changed before the number is cut from it:
  // `settings/rk-12` gives '12'.
  await expect(page).toHaveURL(/settings\/rk-\d+$/)
  const rk = page.url().split('-').at(-1)

  await door.reply({ path: 'laboratory/rk/sets/info', body: { res: null } })
  // Set up before the tab is clicked, so that the pane can be seen inert while its values are on
  // their way.
  const arrive = await holdReplies(page, 'laboratory/rk/sets/info')
  await tab(page, 'Обследование').click()
  const pane = page.locator('#KindSet4')
  await expect(pane).toHaveAttribute('inert')
  await arrive()
  await expect(pane).not.toHaveAttribute('inert')
  await pane.getByLabel('Шаблон номера').fill('{ИНД}/{ПП}')
  await expect(pane).toContainText('EN9922/99')
  // Typing alone updates the sample number in the pane; leaving the field sends the template.
  await pane.getByLabel('Шаблон номера').blur()
  expect(await lastFields(door, 'laboratory/rk/sets/edit')).toEqual({ rk, tpr: '4', pnum: '{ИНД}/{ПП}' })
  await choose(pane.getByRole('combobox', { name: 'Металлоконструкции' }).last(), /^Металлоконструкции/)
  expect(await lastFields(door, 'laboratory/nd/hint')).toMatchObject({
    'd[filter][gost]': '1',
    'd[filter][srv]': '2',
  })

  const conclusion = button(pane, 'Заключение')
  // Each file breaks one rule: the first is large enough but no Word document, the second is a
  // Word document one byte below the 11,840 that are accepted further down.
  for (const [bytes, type, text] of [
    [20_000, 'application/pdf', 'только документы в формате Word'],
    [11_839, wordType, 'Документ пустой'],
  ] as const) {
    await upload(page, '4-3', bytes, type)
    await expect(question(page)).toContainText(text)
    await button(question(page), 'ОК').click()
  }
  // Both files were turned down in the browser, so nothing may have been sent.
  expect(await door.requests('laboratory/rk/pform')).toEqual([])
  await door.reply({ path: 'laboratory/rk/pform', body: { error: 1, mess: 'Нет места' } })
  const refuse = await holdReplies(page, 'laboratory/rk/pform')
  await upload(page, '4-3', 11_840)
  await expect(conclusion).toHaveClass(/btn-warning/)
  await refuse()
  await button(question(page), 'ОК').click()
  await expect(conclusion).toHaveClass(/btn-danger/)
  await upload(page, '4-3', 11_840)
  await expect(conclusion).toHaveClass(/btn-success/)

  await page.reload()
  await expect(pane.locator('[name="prm_1[1]"] :checked')).toHaveText('Металлоконструкции')
  const download = page.waitForEvent('download')
  await menuOf(page, '4-3', 'Скачать текущий')
  // The file went up as `form.docx`, so this name doesn't come from the upload.
  expect((await download).suggestedFilename()).toBe('Акт.docx')
  await menuOf(page, '4-3', 'Удалить текущий')
  await button(question(page), 'Удалить').click()
  await expect(conclusion).toHaveClass(/btn-danger/)
})

test('a normative document gets a requirement with conditions, and a text for its fault', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/settings?tab=tab-TRegulations')
  await button(page, 'Добавить нормативный документ').click()
  // A locator is looked up anew at each use, so `form` also stands for the dialogs opened later.
  const form = dialog(page)
  await form.getByLabel('Наименование').fill('Правила')
  await form.getByLabel('Периодика').check()
  await button(form, 'Добавить').click()
  // The tick waits for the new document's page, so the address read next ends in its id.
  await page.locator('#list-main').getByLabel('Обследование').check()
  const id = page.url().split('/').at(-1)
  expect(await lastFields(door, 'laboratory/nd/edit')).toEqual({ id, srv: '02' })

  await tab(page, 'Требования').click()
  await button(page, 'Добавить требование').click()
  await form.getByLabel('Требование').fill('Люк заперт')
  await form.getByLabel('Пункт').fill('Приложение А, Приложение Б')
  await form.getByLabel('Меньше 25 лет').check()
  await form.getByLabel('Распашные двери').check()
  for (const name of ['Остановок', 'Скорость', 'МП']) {
    await button(form, 'Еще условие').click()
    await page.getByRole('menuitem', { name }).click()
  }
  // The remaining conditions keep their indexes in this dialog: without the first one, speed is
  // still `n_other[1]`. When the requirement is opened again they count from 0, so the same 1.6 is
  // sent as `n_other[0]`.
  await button(form, 'Удалить условие').first().click()
  await form.locator('[name="n_other[1][val]"]').fill('11')
  await button(form, 'Добавить').click()
  // The value 11 was refused and the dialog stayed open, so the same field is corrected. The
  // single recorded request below proves that the first attempt wasn't sent.
  await form.locator('[name="n_other[1][val]"]').fill('1.6')
  await button(form, 'Добавить').click()
  await expect(cell(page, 'Люк заперт', 'n_25').getByRole('img')).toHaveAccessibleName('Меньше 25 лет')
  expect(await door.requests('laboratory/nd/require/add')).toHaveLength(1)

  await row(page, 'Люк заперт').click()
  await expect(form.getByLabel('Меньше 25 лет')).toBeChecked()
  await form.getByText('Меньше 25 лет').click()
  await button(form, 'Сохранить').click()
  const sent = await lastFields(door, 'laboratory/nd/require/edit')
  // An unticked box is left out of the form instead of being sent as false.
  expect(sent).not.toHaveProperty('n_25')
  expect(sent).toMatchObject({
    n_rdoor: '2',
    'n_other[0][f]': 'speed',
    'n_other[0][r]': '1',
    'n_other[0][val]': '1.6',
    'n_other[1][f]': 'mr',
    'n_other[1][r]': '0',
    'n_other[1][val]': '1',
  })
  await expect(cell(page, 'Люк заперт', 'n_25').getByRole('img')).toHaveAccessibleName('Применимо')

  await tab(page, 'Нарушения').click()
  await button(page, 'Добавить нарушение').click()
  await page.getByRole('option', { name: 'Люк заперт' }).click()
  await button(form, 'Добавить').click()
  // The chosen requirement supplies title, text and link. In the link just the first 'Приложение'
  // is shortened, the second stays as typed.
  expect(await lastFields(door, 'laboratory/nd/non/add')).toMatchObject({
    nid: id,
    title: 'Люк заперт',
    txt: 'Люк заперт',
    nlink: 'Прил. А, Приложение Б',
  })
  await expect(cell(page, 0, 'rtitle')).toHaveText('Люк заперт')
})
