/*
 * Drives the protocol page in a browser and checks above all what it sends to be saved. A test
 * prepares records and server replies where it needs them, signs in on the address of a protocol,
 * moves about with `openTable`, and edits marks, fields and dialogs. `saved(door)` waits for a
 * save of the expected shape and so also marks the point from which the next step may go on, while
 * `saves(door)` gives the saves made so far. A reply has to be prepared before the action that
 * sends its request.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { told } from './journal-helpers.ts'
import {
  edit,
  input,
  line,
  prompt,
  protocols,
  removeFinding,
  route,
  sample,
  saved,
  saves,
  store,
  withRecord,
} from './page-helpers.ts'

/**
 * Most tests below open one of these two records, as an offset from the first draft.
 */
const [full, examination] = [sample.draft + 20, sample.draft + 30]
const analysis = `${protocols}/mods/obsled1/analysis`
const incomplete = 'Не все проверки пройдены.'

/**
 * The name is matched as a part of the entry's text, and Playwright refuses to click when several
 * entries fit, so it must be distinctive.
 */
async function openTable(page: Page, name: string) {
  await page.locator('.pages > :nth-child(2)').click()
  await page.getByRole('menuitem', { name }).click()
}

const field = (page: Page, name: string) => dialog(page).locator(`[name="${name}"]`)

const select = (page: Page, label: string) => dialog(page).getByRole('combobox', { name: label })

test('a requirement of a full inspection fails only with its item, and the drive chooses the requirements', async ({
  page,
  door,
}) => {
  // The record gets its drive before signing in opens it, so that the change to another drive at
  // the end of the test is a real one.
  await withRecord(page, { maindrive: 0, ltp: 0 })
  await signIn(page, 'engineer', route(full))
  await expect(page.locator('.tab-pane[id^="list-tab-"]')).toHaveCount(12)
  await expect(line(page, 'ystart')).toContainText('Год изготовления')
  await openTable(page, 'Тех.записи')
  await openTable(page, 'Таб. №5')
  // With `first()`, the marks 1, 2 and 3 all belong to the first requirement, whose number stands
  // in `dt`. The same number is the key in the saved `requirements` and, as a number, the `tv` of
  // the item.
  const mark = (value: number) => page.locator(`[data-table="requirements"] [value="${value}"]`).first()
  const id = (await mark(1).getAttribute('dt'))!
  await mark(3).click()
  await mark(2).click()
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Записать').click()
  await told(page, 'Не указан риск')
  await button(dialog(page), 'Отменить').click()
  // The dialog was cancelled, so the mark goes back from 2 to the 3 chosen before it: a
  // requirement doesn't stay failed without its item.
  await expect(mark(3)).toBeChecked()

  await mark(2).click()
  await page.keyboard.press('Escape')
  // The outer and repeated spaces are there to be removed, while the tags have to survive as
  // typed; compare `text` in `item`.
  await field(page, 'text').fill('  Нет   <b>ограждения</b> ')
  // The number of days can be entered only once the low risk is chosen.
  await expect(field(page, 'days')).toBeHidden()
  await dialog(page).getByLabel('Низкий риск').check()
  await field(page, 'days').fill('30')
  await button(dialog(page), 'Записать').click()
  const item = {
    val: 0,
    tab: 'requirements',
    tn: 1,
    tv: Number(id),
    crit: 2,
    days: 30,
    nd: 4,
    text: 'Нет <b>ограждения</b>',
  }
  await saved(door).toMatchObject({ requirements: { [id]: 2 }, act: { items: [item] } })

  await openTable(page, 'Акт')
  await page.locator('#ProtActDef').getByText(item.text).click()
  await dialog(page).getByLabel('Критично').check()
  await button(dialog(page), 'Записать').click()
  // Raising the risk from within the act changes `crit` from 2 to 1 and leaves the requirement
  // failed.
  await saved(door).toMatchObject({ requirements: { [id]: 2 }, act: { items: [{ ...item, crit: 1 }] } })

  await openTable(page, 'Основное')
  await line(page, 'maindrive_txt').click()
  await page.getByRole('option', { name: 'Гидравлический' }).click()
  await dialog(page).locator('[type="submit"]').click()
  // The item entered by hand outlasts the change of drive, though its requirement goes. The
  // absence needs a check of its own, because `toMatchObject` ignores surplus keys.
  await saved(door).toMatchObject({ devcheck: { 8: { n: 0 } }, act: { items: [{ tv: item.tv }] } })
  await saved(door).not.toHaveProperty(['requirements', id])
})

test('a drive that was changed on another page brings its requirements', async ({
  page,
  door,
  secondPage: second,
}) => {
  test.slow()
  // A locator is looked up anew at each use, so after the list has changed `marks.first()` is the
  // first requirement of the new drive.
  const marks = page.locator('[data-table="requirements"] [value="3"]')
  async function change(on: Page, drive: string) {
    await openTable(on, 'Основное')
    await line(on, 'maindrive_txt').click()
    await on.getByRole('option', { name: drive }).click()
    await dialog(on).locator('[type="submit"]').click()
  }
  await signIn(page, 'engineer', route(full))
  await openTable(page, 'Таб. №5')
  // Taken before the change, as the sign by which the old list is told from the new one.
  const electric = (await marks.first().getAttribute('dt'))!
  await saved(door).toHaveProperty(['requirements', electric])
  await signIn(second, 'admin', route(full))
  await change(second, 'Гидравлический')
  await saved(door).not.toHaveProperty(['requirements', electric])
  await openTable(second, 'Таб. №5')
  await second.locator('[data-table="requirements"] [value="1"]').first().click()
  // The mark must have left the second page before the first page acts, or there would be nothing
  // for it to take over.
  await expect(second.locator('#savePData')).toBeHidden()
  // The first page still shows the list of the old drive. Marking something there makes it notice
  // the change, and it must then show the new requirements along with the mark made on the second
  // page.
  await marks.nth(1).click()
  await expect(marks.first()).not.toHaveAttribute('dt', electric)
  await expect(page.locator('[data-table="requirements"] [value="1"]').first()).toBeChecked()
})

test('a drive that was refused here and changed on another page takes no marks that were made there', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(full))
  // The save that follows opening has to be over, since it could otherwise use up the refusal
  // prepared in the next line.
  await saved(door).toHaveProperty('requirements.314')
  await door.reply({ path: edit, status: 400, body: { title: 'Нельзя' } })
  await line(page, 'maindrive_txt').click()
  await page.getByRole('option', { name: 'Гидравлический' }).click()
  await dialog(page).locator('[type="submit"]').click()
  await told(page, 'Нельзя')
  await button(dialog(page), 'Отменить').click()

  // The last save serves as the basis for what the other page stores; `id` is taken out because
  // `store` receives it separately.
  const { id, ...last } = (await saves(door)).at(-1)
  // Posting directly changes the drive behind the back of the open form, which still knows only
  // its own refused attempt.
  await page.evaluate(([path, data]) => window.ZURizi.post(path, { data }), [
    edit,
    { id, maindrive: 1 },
  ] as const)
  await store(page, id, { ...last, requirements: { 582: 3, 583: 1 } })
  await openTable(page, 'Таб. №6')
  await input(page, 3, 'v').fill('1')
  // The save is caused by a field that has nothing to do with the drive, and still has to carry
  // the marks 582 and 583 as the other page left them.
  await saved(door).toMatchObject({ testLift: { 3: { v: 1 } }, requirements: { 582: 3, 583: 1 } })
})

test('a safety check steps through its outcomes and owns its item', async ({ page, door }) => {
  await signIn(page, 'engineer', route(full))
  await openTable(page, 'Таб. №7')
  const check = page.locator('#txs-safety-3 .stepping').first()
  // The item that a failed check creates by itself. Here `tn` is a string, unlike in the items of
  // requirements.
  const owned = (val: number) => [{ tab: 'safety', tv: 3, tn: '1', val, crit: 1, mod: 'tIsp' }]
  // Each click moves one step on, and the last returns to 0. Codes 2, 3 and 4 bring an item with
  // that code as its `val`; 1 and 0 leave the list empty, which `[]` really checks, since arrays
  // must agree in length.
  for (const code of [1, 2, 3, 4, 0]) {
    await check.click()
    await saved(door).toMatchObject({
      safety: { 3: { 1: code } },
      act: { items: code > 1 ? owned(code) : [] },
    })
  }
  // The check stands at 0, so two clicks take it through 1 to 2, and it has an item again to be
  // edited in the act.
  await check.click({ clickCount: 2 })
  await openTable(page, 'Акт')
  await page.locator('#act-0-1').click()
  await field(page, 'text').fill('Ловители не сработали')
  await field(page, 'gost').fill('п. 5.4.6')
  await button(dialog(page), 'Записать').click()
  // The text was typed without a full stop; the dash and the stop are added when it is listed in
  // the result.
  const listed = expect.stringContaining('— Ловители не сработали.')
  await saved(door).toMatchObject({ act: { items: owned(2), res_ub: listed } })
  await removeFinding(page, 'Ловители не сработали')
  // Removing the item doesn't undo the failed check: it stays at 2, and the result falls back to
  // the text for incomplete checks.
  await saved(door).toMatchObject({ safety: { 3: { 1: 2 } }, act: { items: [], res_ub: incomplete } })
  expect((await saves(door)).at(-1).act).not.toHaveProperty('res_isp')

  await button(page, 'Добавить запись').first().click()
  await choose(select(page, 'Таблица:'), 'Таб. №8')
  await choose(select(page, 'Шаблон:'), 'Подъем (подтягивание) кабины происходит')
  await expect(field(page, 'badFact2')).toHaveValue('3')
  await expect(field(page, 'badFact').locator('option')).toHaveCount(7)
})

test('the question about what two testers have changed shows what stands here and there', async ({
  page,
  door,
}) => {
  const id = sample.inWork + 30
  await signIn(page, 'admin', route(id))
  await openTable(page, 'Заключение')
  // Both fields differ from what is entered below: the check stands at 3 on the server and is
  // stepped here, and the conclusion has another text. That makes two conflicts at once.
  const res = { id, pdata: { safety: { 3: { 1: 3 } }, act: { res_dop: 'Заменить канаты' } } }
  await door.reply({ path: `${protocols}/info`, body: { res }, times: 0 })
  await page.locator('[name="act_res_dop"]').fill('Смазать направляющие')
  await openTable(page, 'Таб. №6')
  await page.locator('#txs-safety-3 .stepping').first().click()
  await expect(page.locator('.save-failure')).toContainText(
    'Таб. №6: Функционирование УБ, Ловители кабины; Заключение',
  )
  await page.locator('#savePData').click()
  // The row shows the text from the server first and the one typed here after it.
  await expect(question(page).getByRole('row', { name: 'Заключение' })).toHaveText(
    /Заменить канаты\s*Смазать направляющие/,
  )
})

test('devices, test data and main parameters of a full inspection', async ({ page, door }) => {
  await signIn(page, 'engineer', route(full))
  await saved(door).toMatchObject({ main: { fire: 1 }, testLift: { 1: { v: '', c: 0 }, 12: { v: '' } } })
  // Reduces all marks to their distinct values, so `[3]` means that every mark is 3 and a single
  // deviating one would add a second number.
  const fireMarks = () =>
    expect.poll(async () => [...new Set(Object.values((await saves(door)).at(-1).fire))])
  await fireMarks().toEqual([3])
  await line(page, 'fire').click()
  await page.getByRole('option', { name: 'Да' }).click()
  await button(dialog(page), 'Сохранить').click()
  await fireMarks().toEqual([0])

  await openTable(page, 'Таб. №4')
  const certificate = page.locator('[name="tab-4-s-1"]')
  await certificate.fill('00101')
  await page.getByRole('option', { name: 'Замок двери шахты' }).click()
  // The certificate is matched only in part, but `f` exactly, because the later step has to find
  // it unchanged.
  const chosen = { s: expect.stringContaining('ЕАЭС'), f: 'ООО «Лифтовая арматура», Россия' }
  await saved(door).toMatchObject({ devcheck: { 1: { ...chosen, sc: 'Замок двери шахты автоматический' } } })
  await certificate.fill('нет такого')
  await expect(page.getByText('Не найдено')).toBeVisible()
  await openTable(page, 'Таб. №6')
  await input(page, 3, 'v').fill('0,98')
  // A text that fits no certificate empties `sc` and `se` but leaves `f`. The reading typed with a
  // comma is saved as the number 0.98, and its `c` turns from 0 to 1.
  await saved(door).toMatchObject({
    devcheck: { 1: { f: chosen.f, sc: '', se: '' } },
    testLift: { 3: { v: 0.98, c: 1 } },
  })
})

test('an examination: main parameters, documents, the metal structure and an own text', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(examination))
  await line(page, 'startDate').click()
  await button(prompt(page), 'Отмена').click()
  // Cancelling the date doesn't end the series of questions; the next one, about the shaft, comes
  // all the same.
  await expect(dialog(page)).toContainText('Тип шахты')
  await button(dialog(page), 'Отменить').dispatchEvent('click')
  await line(page, 'startDate').click()
  await prompt(page).locator('[name="startDate"]').fill('1999-05-20')
  await button(prompt(page), 'Записать').click()
  await page.getByRole('option', { name: 'Отсутствует' }).click()
  // This answer is kept as `shaft: 20`, while the following question is cancelled and leaves
  // `control` at 0.
  await button(dialog(page), 'Сохранить').click()
  await expect(dialog(page)).toContainText('Управление')
  await button(dialog(page), 'Отменить').dispatchEvent('click')
  await line(page, 'passport').click()
  await page.getByRole('option', { name: 'Имеется' }).click()
  // The button puts its phrase into the field with a space after it, which is why the saved
  // `conformity` ends in one.
  await button(dialog(page), 'Частично не соответствует ГОСТ').click()
  await button(dialog(page), 'Сохранить').click()
  await expect(line(page, 'passport').locator('.fa-star-half-stroke')).toBeVisible()
  await saved(door).toMatchObject({
    main: { startDate: '1999-05-20', shaft: 20, control: 0 },
    techdoc: { passport: { presence: 1, condition: 0, conformity: 'Частично не соответствует ГОСТ ' } },
  })

  await openTable(page, 'Таб. №4')
  const cell = (tp: number) => page.locator(`[data-table="metal"] [data-tp="${tp}"] button`).first()
  // This defect is cancelled in its dialog, so the save below holds the item of the other cell
  // alone.
  await cell(0).click({ clickCount: 3 })
  await button(dialog(page), 'Отменить').click()
  await cell(2).click({ clickCount: 3 })
  await expect(field(page, 'text')).toHaveValue('Износ каркаса кабины')
  await expect(field(page, 'gost')).toBeHidden()
  await button(dialog(page), 'Записать').click()
  await saved(door).toMatchObject({ act: { items: [{ tab: 'metal', tp: 2, tn: 1, days: 0, nd: 7 }] } })
  await openTable(page, 'Заключение')
  await button(page, 'Добавить запись').first().click()
  // The second choice replaces the template of the first, and the text is then the user's own.
  for (const template of ['Уборка приямка', 'Свой вариант']) await choose(select(page, 'Шаблон:'), template)
  await field(page, 'text').fill('Трещина в раме кабины')
  await button(dialog(page), 'Записать').click()
  await saved(door).toMatchObject({ act: { items: [{ tab: 'metal' }, { val: 0, crit: 1 }] } })
  await removeFinding(page, 'Износ каркаса кабины')
  await openTable(page, 'Таб. №4')
  // Removing the finding takes its cell back to 1, whereas the cell whose dialog was cancelled
  // stands at 3.
  await expect(cell(2)).toHaveAttribute('data-state', '1')
  await expect(cell(0)).toHaveAttribute('data-state', '3')
})

test('the analysis waits for the save, and a click forces the next verdict', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.onApproval + 30))
  await openTable(page, 'Заключение')
  const events = page.locator('[name="res_events"]')
  await events.fill('Заменить канаты')
  const analyse = async () => {
    await button(page, 'Провести анализ протокола').click()
    await button(question(page), 'Да').click()
  }
  // An analysis begins with a save. If that is refused, the analysis must not be requested at all,
  // as the empty list of requests shows.
  await door.reply({ path: edit, body: { error: true, mess: 'Нет места' } })
  await analyse()
  await told(page, 'Нет места')
  expect(await door.requests(analysis)).toEqual([])
  await door.reply({ path: analysis, body: { res: { assessment: '55', extend: '2030-04' } } })
  await analyse()
  const verdict = page.locator('#resAssessment')
  await expect(verdict).toHaveText('Лифт частично не соответствует ТР ТС 011/2011')
  // The answer sets the verdict and the date, but mustn't overwrite what was typed by hand.
  await expect(events).toHaveValue('Заменить канаты')
  await expect(page.locator('#res_extend')).toHaveValue('2030-04')
  // The click moves from 55 to the next verdict, which is sent as `0`; the date of extension goes
  // with the old verdict.
  await verdict.getByRole('button').click()
  await expect(verdict).toHaveText('Лифт не соответствует ТР ТС 011/2011')
  expect(await lastFields(door, analysis, 2)).toMatchObject({ assessment: '0' })
  await expect(page.locator('#res_extend')).toHaveValue('')
})

test('the result of the visual check is written once every item conforms and there are readings, and then stays', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(examination))
  const result = page.locator('[name="res_visual"]')
  const tick = (item: number) => page.locator(`[name="tab-3-${item}"]`)
  await openTable(page, 'Таб. №8')
  for (const item of [1, 2, 3, 4, 5, 6]) await tick(item).check()
  await openTable(page, 'Заключение')
  // All six items are ticked, but without readings nothing may be written yet.
  await expect(result).toHaveValue('')
  await openTable(page, 'Таб. №9')
  await input(page, 1, 'ab').fill('500')
  await openTable(page, 'Таб. №10')
  await input(page, 1, 'z').fill('0.03')
  await openTable(page, 'Заключение')
  // Only now are both conditions met: every item conforms, and tables 9 and 10 each hold a
  // reading.
  await expect(result).toHaveValue(/положительные\.$/)
  await openTable(page, 'Таб. №8')
  await tick(2).uncheck()
  await openTable(page, 'Заключение')
  // Unticking item 2 brings a warning that names it, but the result already written stays, in the
  // field as in the save.
  await expect(page.getByText('Визуальный контроль не пройден: Электропроводка')).toBeVisible()
  await saved(door).toMatchObject({ act: { res_visual: expect.stringMatching(/положительные\.$/) } })
})

test('an item that was entered for a table of checks stands in its result, and the verdict stays until the next analysis', async ({
  page,
}) => {
  await signIn(page, 'engineer', route(sample.onApproval + 30))
  await openTable(page, 'Заключение')
  const [verdict, result] = [page.locator('#resAssessment'), page.locator('[name="res_isp"]')]
  await button(page, 'Провести анализ протокола').click()
  // The two words stand side by side only in the favourable verdict; in the others something comes
  // between them, so this part is enough to tell them apart.
  await expect(verdict).toContainText('Лифт соответствует')
  await button(page, 'Добавить запись').first().click()
  await choose(select(page, 'Таблица:'), 'Таб. №7')
  await choose(select(page, 'Шаблон:'), 'Тормоз не останавливает привод лифта')
  await field(page, 'gost').fill('п. 5.4.3')
  await button(dialog(page), 'Записать').click()
  await expect(result).toHaveValue(/НЕ функционируют.*:\s+— Тормоз не останавливает привод лифта\.$/)
  const warning = page.getByText('Вывод или результаты расходятся с протоколом')
  // The new item has changed the result but not the verdict, and the warning points to this
  // difference until the analysis runs again.
  await expect(warning).toBeVisible()
  await expect(verdict).toContainText('Лифт соответствует')

  await button(page, 'Провести анализ протокола').click()
  // This second run asks for confirmation first, unlike the one at the start of the test.
  await button(question(page), 'Да').click()
  await expect(verdict).toContainText('частично')
  await removeFinding(page, 'Тормоз не останавливает привод лифта')
  // With the finding gone, the result returns to its favourable wording without another analysis.
  await expect(result).toHaveValue(/ функционируют в соответствии с установленными требованиями\.$/)
  await expect(warning).toBeHidden()
})

test('the metal structure outlasts a failed load, and asks about every defect, also after a slow answer and a lock', async ({
  page,
  door,
}) => {
  // The list of defects fails on its first load, so the table has to offer another attempt before
  // any cell can be tried.
  await door.reply({ path: `${protocols}/mods/nd`, status: 500 })
  await signIn(page, 'admin', route(examination))
  await button(question(page), 'ОК').click()
  await told(page, 'Проверьте наличие интернета')
  await openTable(page, 'Таб. №4')
  await button(page, 'Повторить').click()
  await door.reply({ path: 'system/morphos', status: 500, times: 2 })
  // The refusals are held back until `refuse` is called, so the second defect is chosen while the
  // first still waits for its answer.
  const refuse = await holdReplies(page, 'system/morphos')
  for (const kind of [3, 2])
    await page.locator(`[data-table="metal"] [data-tp="${kind}"] button`).first().click({ clickCount: 3 })
  // Nothing else is unsaved: only the open dialog and those to come keep the page.
  for (const shown of [button(page, 'Готово'), field(page, 'text')]) {
    await expect(shown).toBeVisible()
    await page.evaluate(() => window.ZURizi.funcs.lock())
    await unlock(page)
    await refuse()
  }
  // The dialogs come in the order of the clicks, kind 3 before kind 2. As `system/morphos` gave no
  // answer, the text keeps the plain form «каркас», where the examination test expects «каркаса».
  for (const text of ['Коррозия каркас кабины', 'Износ каркас кабины']) {
    await expect(field(page, 'text')).toHaveValue(text)
    await button(dialog(page), 'Записать').click()
  }
  await saved(door).toMatchObject({ act: { items: [{ tp: 3 }, { tp: 2 }] } })
})

test('default marks come back on request, but not over a failed one', async ({ page }) => {
  await signIn(page, 'admin', '/laboratory/settings')
  await page.locator('[name="lab_demo[auto_controltab]"]').check()
  // The setting must be recorded before the page is left.
  await expect(page.getByTitle('Записано')).toBeVisible()
  await open(page, route(full))
  // The reload starts the client afresh, so nothing it had read before the setting was changed is
  // left.
  await page.reload()
  await openTable(page, 'Таб. №3')
  // Counts among the marks of one value, so the same index means the same line for each value. The
  // parameter hides the imported `row` here.
  const mark = (row: number, value: number) =>
    page.locator(`[data-table="techdoc"] [value="${value}"]`).nth(row)
  await mark(0, 3).click()
  await mark(1, 2).click()
  await page.keyboard.press('Escape')
  await field(page, 'text').fill('Нет чертежа')
  await dialog(page).getByLabel('Критично').check()
  await button(dialog(page), 'Записать').click()
  await button(page, 'Вернуть отметки по умолчанию').click()
  // The first line had 3 and returns to its default of 1; the second has failed with an item and
  // keeps its 2.
  await expect(mark(0, 1)).toBeChecked()
  await expect(mark(1, 2)).toBeChecked()
})

/** Adds these fields to the protocol that is copied. */
const withSource = (page: Page, fields: object) => withRecord(page, fields, false, full)

test('a draft is filled from another protocol, but never from another kind or after a refusal', async ({
  page,
  door,
}) => {
  // The other lift has no safety gear at its counterweight.
  await withRecord(page, { has_lp: 2 })
  await signIn(page, 'engineer', route(full))
  await saved(door).toHaveProperty('requirements')
  const submit = () => button(dialog(page), 'Скопировать').click()
  await page.locator('#ProtCopyPastBTN').click()
  // Nothing has been chosen yet that could be pasted.
  await expect(dialog(page).getByTitle('Вставить последний выбранный')).toBeHidden()
  await dialog(page).getByTitle('Найти протокол').click()
  await row(dialog(page), 0).click()
  await button(question(page), 'Выбрать').click()
  await expect(dialog(page)).toContainText('(Зав.№ ')
  // The list is already limited to the kind of this protocol. The source changes its kind only
  // after it was picked, so the refusal must come from a check made while copying.
  expect(await lastFields(door, `${protocols}/list`)).toMatchObject({ ptp: '3' })
  await withSource(page, { ptp: 4 })
  await submit()
  await told(page, 'Выбран протокол с другим видом оценки!')

  await field(page, 'd.caeit').check()
  await withSource(page, { gp: 1234 })
  await door.reply({ path: edit, body: { ok: false } })
  await submit()
  await told(page, 'Сервер не подтвердил запись.')
  // A reply without confirmation counts as a failure, and nothing of the source may have reached
  // the saved data.
  await saved(door).toMatchObject({ caeit: { 1: { m: '' } } })

  // Another number than in the refused attempt, so that 4321 on the page can only come from this
  // copy.
  await withSource(page, { gp: 4321 })
  await submit()
  await expect(line(page, 'gp')).toContainText('4321')
  // Not everything is taken over: `m` comes from the source, while `ab` and `ch` are 0 and the
  // `testLift` value is empty.
  await saved(door).toMatchObject({
    caeit: { 1: { m: 'ПВ3 5 (1х4)', ab: 0, ch: 0 } },
    testLift: { 1: { v: '' } },
    safety: { 1: { 1: 1 }, 2: { 1: 0 }, 4: { 1: 0 } },
    devcheck: { 1: { m: 'УБ-101' }, 3: { n: 0 }, 5: { n: 0 } },
  })
})

test('a copy asks before it replaces what was found on this lift, and waits on the page when it can not be saved', async ({
  page,
  door,
}) => {
  const brake = 'Тормоз не останавливает привод лифта'
  // The finding belongs to the failed check in `own`, where `elv` has 2 at the same place that the
  // item names by `tv` and `tn`.
  const item = { tab: 'elv', tv: 1, tn: '1', val: 2, crit: 1, days: 0, mod: 'tIsp', text: brake }
  const own = { elv: { 1: { 1: 2 } }, devcheck: { 1: { i: 1, n: 1 } }, act: { items: [item] } }
  await withRecord(page, { pdata: own })
  await signIn(page, 'engineer', route(full))
  await saved(door).toMatchObject({ ...own, techdoc: {} })
  await page.locator('#ProtCopyPastBTN').click()
  await dialog(page).getByTitle('Найти протокол').click()
  await row(dialog(page), 0).click()
  await button(question(page), 'Выбрать').click()
  const copy = async (answer: string) => {
    await withSource(page, { ystart: 1991 })
    await button(dialog(page), 'Скопировать').click()
    // The question names the finding that would be lost, not merely that there is one.
    await expect(question(page)).toContainText(brake)
    await button(question(page), answer).click()
  }
  // Counted before the copy, so that an unchanged number proves that cancelling sends nothing.
  const before = (await door.requests(edit)).length
  await copy('Отмена')
  expect(await door.requests(edit)).toHaveLength(before)
  // The first request, with the fields of the protocol, succeeds; the two after it fail. The copy
  // is thus half done and has to wait on the page.
  await door.reply({ path: edit, body: { ok: true, upd: { ystart: 1991 } } })
  // The countdown to the automatic save has begun with the copy.
  await door.reply({ path: edit, body: { error: true, mess: 'Нет места' }, times: 2 })
  await copy('Заменить')
  await expect(page.locator('.save-failure')).toContainText('Нет места')
  // The dialog closes despite the failure, because the copied data now lives on the page and can
  // be saved from there.
  await expect(dialog(page)).toHaveCount(0)
  await page.locator('#savePData').click()
  // Once saved by hand, the copy has replaced the failed check with 0 and removed its item.
  await saved(door).toMatchObject({ elv: { 1: { 1: 0 } }, act: { items: [] } })
})

test('opening an examination and saving another field keep what was typed', async ({ page, door }) => {
  // Holds values that an automatic refill could easily disturb: a null, an empty result, a result
  // in the user's own words and a chosen verdict.
  const typed = {
    safety: { 2: null, 4: { 1: 1, 2: 1, 3: 1 } },
    act: { res_ub: 'Своими словами', res_isp: '', res_assessment: 55 },
  }
  await withRecord(page, { pdata: typed, has_lp: 2, ltp: 0 })
  await signIn(page, 'engineer', route(examination))
  await saved(door).toHaveProperty('requirements')
  await line(page, 'speed').click()
  await page.locator('#LabProtInpVal').fill('1.6')
  // `has_lp` comes back as a string though the record was given the number 2. That mustn't pass
  // for a change and reset the checks.
  await door.reply({ path: edit, body: { ok: true, upd: { speed: 1.6, has_lp: '2' } } })
  await page.keyboard.press('Enter')
  await expect(line(page, 'speed')).toContainText('1,6')
  const { safety, act } = (await saves(door)).at(-1)
  // All typed values are kept, with one exception: `res_isp` was empty and is filled with the text
  // for incomplete checks.
  expect({ safety, act }).toMatchObject({ ...typed, act: { ...typed.act, res_isp: incomplete } })
})

test('the fix-up of old acts waits for each page, however slow', async ({ page, door }) => {
  const first = 3643
  // Installed before the page loads, so that its timers run on the clock that the test can move
  // forward.
  await page.clock.install()
  await door.reply({
    path: `${protocols}/mods/ndlist`,
    body: { res: { req: [{ id: 12, title: 'Двери' }], non: [{ id: 1, title: 'Замок', rid: 12, crit: 5 }] } },
    times: 0,
  })
  await door.reply({ path: edit, body: { ok: true }, times: 0 })
  await page.route(`**/${protocols}/info`, async (request) => {
    const id = Number(new URLSearchParams(request.request().postData() ?? '').get('id'))
    // The item has no requirement yet, `rid` being 0. Its text equals a title in the prepared
    // list, which leads to requirement 12.
    const pdata = { act: { def: [{ text: 'Замок', gost: '', val: 1, rid: 0 }] } }
    // Ten seconds pass for the page before the answer comes, so a walk that relied on a fixed
    // delay would act on the previous record.
    if (id > first) await page.clock.runFor(10_000)
    await request.fulfill({
      json: { res: { id, ptp: 1, mname: 'per1', rksid: 3, status: 15, sip: 2, tdate: '2026-05-20', pdata } },
    })
  })
  await signIn(page, 'admin', route(first))
  await page.locator('[data-id="list-tab-2"]').click()
  // The list of requirements has to be there before the walk starts, as the repair looks up its
  // texts in it.
  await expect(page.locator('[name="tab-2-12"]').first()).toBeAttached()
  await page.evaluate('LabProt.retester()')
  const repaired = (id: number) => ({ id, tab2: { 12: 2 }, act: { def: [{ rid: 12 }] } })
  // Matches only when there are exactly two saves, for 3643 and then 3644, each with requirement
  // 12 marked 2.
  await expect.poll(() => saves(door)).toMatchObject([repaired(first), repaired(first + 1)])
})

test('the walk by server reads repairs old periodic acts only, and goes on after a failure', async ({
  page,
  door,
}) => {
  await door.reply({
    path: `${protocols}/mods/ndlist`,
    body: { res: { req: [{ id: 12, title: 'Двери' }], non: [] } },
    times: 0,
  })
  await withRecord(page, { rksid: 3 })
  await signIn(page, 'admin', route(sample.approved))
  await page.locator('[data-id="list-tab-2"]').click()
  await expect(page.locator('[name="tab-2-12"]').first()).toBeAttached()
  // The first text is recognised and leads to requirement 43, even though the prepared list of
  // defects is empty; the second fits nothing.
  const def = ['Изношен шкив ОС', 'Своими словами'].map((text) => ({ text, gost: '', val: '0' }))
  const old = { ptp: 1, rksid: 3, sip: 2, pdata: { act: { def } } }
  // The replies are used in order: 101 fails, 102 is fit for repair, 103 has another `ptp`, 104
  // another `sip`, and 105 is fit again.
  await door.reply({ path: `${protocols}/info`, status: 500 })
  for (const other of [{}, { ptp: 3 }, { sip: 1011 }, {}])
    await door.reply({ path: `${protocols}/info`, body: { res: { ...old, ...other } } })
  // Each write fails too, yet the walk goes on from 102 to 105.
  await door.reply({ path: edit, status: 500, times: 0 })
  const winf = await page.evaluate('LabProt.gotored(101, 106).then(() => LabProt.winf)')
  expect(await saves(door)).toMatchObject([102, 105].map((id) => ({ id, tab2: { 43: 2 } })))
  // The unrecognised text occurs in both repaired records but is listed once.
  expect(winf).toEqual({ 2: { www: [], wwwN: ['Своими словами'], wwerr: 2 } })
})
