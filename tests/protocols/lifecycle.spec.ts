/*
 * Takes protocols through their life on the page, from creation through draft, work and approval
 * to publication, and along the ways back: reset, deletion and a change of standard. A test signs
 * in with a role, opens a protocol, edits header lines or tables and presses for the next status;
 * the status line and the requests recorded by the door then show the result. Replies queued on
 * the door bring about refusals and failures on demand. Several tests wait until nothing is left
 * to save before they go on, so that a late save does not mix with the step.
 */
import { today } from '#server/authoring.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question } from '../locators.ts'
import { shownRows, told } from './journal-helpers.ts'
import {
  edit,
  input,
  line,
  openTab,
  prompt,
  protocols,
  route,
  sample,
  saves,
  settled,
  step,
  type,
  withRecord,
} from './page-helpers.ts'

test('"Back" leaves the question about a new protocol by one step', async ({ page }) => {
  await signIn(page, 'admin')
  await open(page, '/laboratory/protocols')
  await shownRows(page)
  await open(page, route(sample.none))
  await expect(prompt(page)).toContainText('Новый протокол')
  // The list must be one entry back in the history, so asking about a new protocol may not add an
  // entry of its own.
  await page.goBack()
  await shownRows(page)
  await expect(page).toHaveURL(/#\/laboratory\/protocols$/)
})

test('a protocol goes from its creation to its publication', async ({ page, door }) => {
  await signIn(page, 'admin', route(sample.none))
  await expect(prompt(page)).toContainText('Новый протокол')
  // One day is 86,400,000 ms, and the Swedish locale writes a date as year-month-day, the form a
  // date input holds: on 2026-05-20 this gives 2026-05-21.
  const tomorrow = new Date(Date.now() + 86_400_000).toLocaleDateString('sv-SE')
  await expect(prompt(page).getByLabel('Дата проведения измерений:')).toHaveValue(tomorrow)
  await prompt(page).getByLabel('Дата проведения измерений:').fill(today())
  await button(prompt(page), 'Создать').click()
  expect(await lastFields(door, `${protocols}/add`)).toEqual({ id: 1, tdate: today() })

  await step(page, 'Сохранить')
  await told(page, /Не заполнено поле:\s+Влажность/)
  await line(page, 'stops').click()
  // The number of stops has to be whole, so 2,5 keeps the prompt open and the next entry replaces
  // it in the same field.
  await type(page, 'Остановок', '2,5')
  await expect(prompt(page).locator('#LabProtInpVal')).toHaveJSProperty(
    'validationMessage',
    'Введите целое число',
  )
  await type(page, 'Остановок', '12')
  await line(page, 'hum').click()
  // Temperature and pressure are typed without clicking their lines, because the prompt moves on
  // to the next empty field by itself.
  await type(page, 'Влажность', '45,5')
  await type(page, 'Температура', '18,5')
  await type(page, 'Давление', '101')
  await expect(line(page, 'temp')).toHaveText('Температура: 18,5 °C')
  await expect(line(page, 'hum')).toHaveText('Влажность: 45,5 %')
  await expect(line(page, 'ex_date').locator('.is-missing')).toBeVisible()
  await line(page, 'ex_date').click()
  // The server answers with a time of day attached. The prompt opened afterwards must still hold
  // the bare date, so the page has to cut the rest off.
  await door.reply({ path: edit, body: { upd: { ex_date: '2040-01-01 00:00:00' } } })
  await type(page, 'Срок эксплуатации до', '2040-01-01')
  await expect(prompt(page)).toBeHidden()
  await line(page, 'ex_date').click()
  await expect(page.locator('#LabProtInpVal')).toHaveValue('2040-01-01')
  await page.keyboard.press('Enter')
  await expect(prompt(page)).toBeHidden()
  await step(page, 'Сохранить')
  await expect(line(page, 'pstat')).toHaveText('Черновик')
  await openTab(page, 'ТЗ')
  await expect(page.getByText('Недоступно в статусе "черновик"')).toBeVisible()
  await settled(page)
  expect((await saves(door)).at(-1)).not.toHaveProperty('techrec')

  await step(page)
  await expect(input(page, 1, 'grp')).toHaveValue('')
  await expect(page.locator('#savePData')).toBeHidden()
  await page.locator('#NextStatus').click()
  await told(page, 'Укажите силовой автомат!')
  // The step is refused until the first row names the circuit breaker; after that a failed visual
  // check is just a question that can be answered with yes.
  await input(page, 1, 'to').fill('АП50')
  await page.locator('#NextStatus').click()
  await expect(prompt(page)).toContainText('Визуальный контроль не пройден')
  await button(prompt(page), 'Да').click()
  await expect(line(page, 'pstat')).toHaveText('На утверждении')
  // The order counts: the tables are saved first and the status follows in a request of its own,
  // so the step cannot overtake the value just typed.
  const sent = (await door.requests(edit)).slice(-2).map(({ fields }) => fields)
  expect(sent).toMatchObject([{ pdata: expect.stringContaining('АП50') }, { status: '9' }])

  await page.locator('#NextStatus').click()
  const date = prompt(page).getByLabel('Дата утверждения протокола:')
  await date.fill('')
  await button(prompt(page), 'Да').click()
  await expect(prompt(page)).toContainText('Укажите дату')
  await date.fill(today())
  await button(prompt(page), 'Да').click()
  await openTab(page, 'Основное')
  // Once approved, the protocol has a number, and its registration number can no longer be
  // clicked.
  await expect(line(page, 'prnum')).toHaveText(/Протокол №: \d+\/\d\d/)
  await expect(line(page, 'idnum')).not.toHaveRole('button')
  await page.locator('#NextStatus').click()
  // The limit lies between these two: 10000 is refused, 10001 goes through and later appears in
  // the link.
  await prompt(page).getByLabel('ID во ФГИС').fill('10000')
  await button(prompt(page), 'Да').click()
  await expect(prompt(page)).toContainText('Не корректный ID во ФГИС')
  await prompt(page).getByLabel('ID во ФГИС').fill('10001')
  await button(prompt(page), 'Да').click()
  await expect(line(page, 'pstat')).toHaveText('Отправлен')
  await step(page)
  await expect(line(page, 'pstat')).toHaveText('Опубликован')
  await expect(page.locator('#FGISLink')).toHaveAttribute(
    'href',
    'https://accreditation.example/rpi/view/10001/requisites',
  )
  await expect(page.locator('#NextStatus')).toHaveCount(0)
})

test('header fields are chosen from lists, created where they are missing, and refused by the server', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', route(sample.draft))
  await settled(page)
  await line(page, 'maindrive_txt').click()
  await page.getByRole('option', { name: 'Гидравлический' }).click()
  await button(dialog(page), 'Сохранить').click()
  await expect(line(page, 'maindrive_txt')).toHaveText('Главный привод: Гидравлический')

  await line(page, 'owner_txt').click()
  await page.getByRole('option').nth(3).click()
  await button(dialog(page), 'Сохранить').click()
  await expect(dialog(page)).toContainText('Представитель Владельца')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Отменить').click()

  await line(page, 'uowner_txt').click()
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Нет в списке').click()
  await dialog(page).locator('[name=fname]').fill('Новикова')
  await dialog(page).locator('[type=submit]').click()
  await expect(line(page, 'uowner_txt')).toContainText('Новикова')

  await expect(page.locator('#savePData')).toBeHidden()
  // A refusal may name several fields. The page marks both and opens the dialog for the
  // manufacturer; mending that one clears its mark and leaves the other, hence the count of one at
  // the end.
  await door.reply({ path: edit, status: 400, body: { title: 'Ошибка', fields: ['factory', 'gp'] } })
  await step(page)
  await expect(dialog(page)).toContainText('Изготовитель')
  await expect(page.locator('.is-refused')).toHaveText([/Г\/П/, /Изготовитель/])
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Нет в списке').click()
  await dialog(page).getByLabel('Вн. название').fill('ООО «Подъём»')
  await button(dialog(page), 'Добавить').click()
  await choose(dialog(page).getByRole('combobox', { name: 'Изготовитель' }).last(), 'Подъём»', 'Подъём»')
  await button(dialog(page), 'Сохранить').click()
  await expect(line(page, 'factory_txt')).toContainText('Подъём»')
  await expect(page.locator('.is-refused')).toHaveCount(1)

  await expect(page.locator('#savePData')).toBeHidden()
  // An error can also come without a failing status, told by the error field in the body. The
  // typed 77 stays in the prompt, and as the reply is then used up, the empty value that follows
  // is accepted.
  await door.reply({ path: edit, body: { error: 1, title: 'Нельзя', mess: 'Номер занят' } })
  await line(page, 'idnum').click()
  await type(page, 'Рег/Зав №', '77')
  await expect(prompt(page).getByRole('alert')).toHaveText('Нельзя Номер занят')
  await expect(page.locator('#LabProtInpVal')).toHaveValue('77')
  await type(page, 'Рег/Зав №', '')
  await expect(line(page, 'idnum')).toHaveText('Рег/Зав № Не указано')
})

test('back steps and deletion follow the rights, and an unconfirmed step changes nothing', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.onApproval))
  await step(page)
  await told(page, 'Недостаточно прав')
  await expect(page.locator('#BackStatus')).toHaveCount(0)

  await open(page, route(sample.inWork))
  await expect(line(page, 'pstat')).toHaveText('В работе')
  await settled(page)
  // The server says ok but sends no new status, so the page has to report that nothing changed.
  await door.reply({ path: edit, body: { ok: true } })
  await step(page)
  await told(page, 'Статус не был изменен')
  // A gateway timeout leaves it open whether the change was written, which is why the message
  // differs from a plain refusal.
  await door.reply({ path: edit, status: 504, body: '' })
  await step(page)
  await told(page, 'Возможно, изменения уже записаны')
  await page.locator('#BackStatus').click()
  await button(question(page), 'Вернуть').click()
  await expect(line(page, 'pstat')).toHaveText('Черновик')

  await page.locator('#sysDelThisReq').click()
  // Three letters are too few for a reason, four are enough.
  await prompt(page).getByLabel('Причина отмены:').fill('нет')
  await button(prompt(page), 'Удалить').click()
  await expect(prompt(page)).toContainText('Укажите причину удаления протокола')
  await prompt(page).getByLabel('Причина отмены:').fill('снос')
  await button(prompt(page), 'Удалить').click()
  await told(page, 'Протокол удален')
  await expect(page).toHaveURL(new RegExp(`/${sample.onApproval}$`))
})

test('only an administrator resets the status of a protocol, and it stays until the server has done so', async ({
  page,
  door,
}) => {
  const path = `${protocols}/isnull`
  // A locator is looked up anew at each use, so this one serves for both roles although it is made
  // before anyone signs in.
  const reset = button(page, 'Обнулить статус')
  await signIn(page, 'engineer', route(sample.sent))
  await expect(line(page, 'pstat')).toHaveText('Отправлен')
  await expect(reset).toHaveCount(0)

  await signIn(page, 'admin', route(sample.sent))
  await reset.click()
  await button(question(page), 'Отмена').click()
  // Cancelling sends nothing, so the two requests counted at the end are the failed try and the
  // successful one.
  expect(await door.requests(path)).toEqual([])
  await door.reply({ path, status: 500, body: { title: 'База занята' } })
  await reset.click()
  await button(question(page), 'Да').click()
  await told(page, 'База занята')
  await expect(line(page, 'pstat')).toHaveText('Отправлен')
  await reset.click()
  await button(question(page), 'Да').click()
  await expect(line(page, 'pstat')).toHaveText('Черновик')
  await expect(reset).toHaveCount(0)
  expect((await door.requests(path)).map(({ fields }) => fields)).toEqual(
    Array(2).fill({ id: String(sample.sent) }),
  )
})

test('the way to work does not wait for a save that fails, and a step sends nothing but itself', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', route(sample.draft))
  await settled(page)
  // Fails just the edits whose body contains pdata; the status step and requests without a body
  // fall through to the other handlers.
  await page.route(`**/${edit}`, (request) =>
    request.request().postData()?.includes('pdata')
      ? request.fulfill({ json: { error: 1, mess: 'Нет места' } })
      : request.fallback(),
  )
  await openTab(page, 'Таб.5')
  await input(page, 1, 'z').fill('0,07')
  await step(page)
  await expect(line(page, 'pstat')).toHaveText('В работе')
  await expect(question(page)).toHaveCount(0)
  await expect(page.locator('.save-failure')).toContainText('Нет места')

  await open(page, route(sample.sent))
  // The reading 0,07 was never stored, so leaving asks first and has to be confirmed.
  await button(question(page), 'Покинуть станицу').click()
  await settled(page)
  const asked = async () => (await door.requests(`${protocols}/info`)).length
  // Counted before the step to show that the new status is taken over without loading the protocol
  // again.
  const before = await asked()
  await step(page)
  await expect(line(page, 'pstat')).toHaveText('Опубликован')
  expect(await asked()).toBe(before)
})

test('in work the lift stays as it is, but not the conditions and the parties', async ({ page }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  // An editable line has the role of a button. The name is also the message of the check, so a
  // failure inside the loop tells which line it was.
  for (const name of ['temp', 'hum', 'scid_txt', 'uowner_txt'])
    await expect(line(page, name), name).toHaveRole('button')
  for (const name of ['gp', 'ystart', 'maindrive_txt'])
    await expect(line(page, name), name).not.toHaveRole('button')
  await line(page, 'hum').click()
  await type(page, 'Влажность', '51,5')
  await expect(line(page, 'hum')).toHaveText('Влажность: 51,5 %')
})

test('a protocol whose tables are not there opens, says so and goes no further', async ({ page, door }) => {
  await signIn(page)
  // Applied before the protocol opens. No module arrives under this name, and without tables the
  // step stops before sending an edit.
  await withRecord(page, { mname: 'per2' })
  await open(page, route(sample.draft))
  await told(page, 'Не удалось загрузить модуль per2')
  await expect(page.getByText('Таблицы и акт этого протокола недоступны')).toBeVisible()
  await page.locator('#NextStatus').click()
  await told(page, 'Таблицы протокола недоступны')
  expect(await door.requests(edit)).toEqual([])
})

test('an approved protocol keeps its signatures, scans and notes in the record', async ({ page, door }) => {
  await signIn(page, 'admin', route(sample.approved))
  const tester = page.locator('[fn=Checked_1]')
  await expect(tester).toContainText('Ожидает подписания')
  const to = [{ fn: 'Checked_1' }]
  // This message belongs to another protocol and must not touch the signature here; the one after
  // it does, and its markup has to show as text.
  await door.push({ cmd: 'ProtForSignCheckSuccess', id: sample.sent, to })
  await door.push({
    cmd: 'ProtForSignErrorCheck',
    id: sample.approved,
    to,
    mess: 'Сертификат <b>отозван</b>',
  })
  await expect(tester).toContainText('Сертификат <b>отозван</b>')

  const chooser = page.waitForEvent('filechooser')
  await page.locator('#ProtocolFileScan button').click()
  await (await chooser).setFiles({ name: 'скан.zip', mimeType: 'application/zip', buffer: Buffer.from('PK') })
  const scan = page.locator('#ProtocolFileScanD')
  await expect(scan).toBeVisible()
  const download = page.waitForEvent('download')
  await button(scan, 'Скачать').click()
  expect((await download).suggestedFilename()).toMatch(/^Протокол .*\.zip$/)
  await door.reply({ path: `${protocols}/removefile`, body: { error: 1, title: 'Нельзя удалить' } })
  // The queued refusal serves the first round and leaves the scan in place; the second round goes
  // through and removes it.
  for (const isRefused of [true, false]) {
    await button(scan, 'Удалить').click()
    await button(question(page), 'Да, Удалить').click()
    if (isRefused) await told(page, 'Нельзя удалить')
    await expect(scan).toBeVisible({ visible: isRefused })
  }

  // A successful signature brings a file back into the place that was just emptied.
  await door.push({ cmd: 'ProtForSignCheckSuccess', id: sample.approved, to })
  await expect(scan).toBeVisible()
  await expect(page.locator('#ProtNotes')).toHaveText('заметок нет')
  await button(page, 'Добавить заметку').click()
  await prompt(page).getByRole('textbox').fill('<i>Ключ</i> у консьержа')
  await page.keyboard.press('Enter')
  await expect(page.locator('#ProtNotes')).toContainText('<i>Ключ</i> у консьержа')
  await expect(tester).toContainText('Подписано ЭЦП')
})

test('another standard or another date of the tests opens the protocol anew, without its readings', async ({
  page,
}) => {
  await signIn(page, 'engineer', route(sample.draft))
  await openTab(page, 'Таб.5')
  // A value to lose: the warning speaks of cleared entries, and the same cell must be empty once
  // the standard has changed.
  await input(page, 1, 'z').fill('0,03')
  await openTab(page, 'Основное')
  await line(page, 'gost').click()
  await expect(dialog(page)).toContainText('После смены ГОСТа, записи будут обнулены!')
  await page.getByRole('option', { name: '33984' }).click()
  await button(dialog(page), 'Сохранить').click()
  await expect(line(page, 'gost')).toContainText('ГОСТ 33984.1-2016')
  await openTab(page, 'Таб.5')
  await expect(input(page, 1, 'z')).toHaveValue('')

  await openTab(page, 'Основное')
  // Changing the test date goes further than changing the standard: after the creation prompt the
  // protocol is new again and has no table 5.
  await line(page, 'tdate').click()
  await button(question(page), 'Да, сменить!').click()
  await button(prompt(page), 'Создать').click()
  await expect(line(page, 'pstat')).toHaveText('Новый')
  await expect(page.getByRole('heading', { level: 2 })).toContainText('Протокол')
  await expect(page.locator('#list-tab-5')).toHaveCount(0)
})

test('the page sends the position and shows what the maintenance desk knows', async ({
  page,
  door,
  context,
}) => {
  // Granted before the page loads, so the browser does not stop to ask for permission.
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 55.7, longitude: 37.6 })
  await signIn(page, 'admin', route(sample.inWork))
  await page.locator('#mrBtn button').click()
  await page.getByRole('menuitem', { name: 'Заявки' }).click()
  await expect(dialog(page)).toContainText('За последние 30 дней')
  await page.keyboard.press('Escape')

  // Switches the setting on in the running page before the act is opened. With no laboratory
  // settings present, the value would go into a throwaway object and have no effect.
  await page.evaluate(() => Object.assign(window.ZURizi.sets.laboratory ?? {}, { prot_ctrl_gps: 1 }))
  await openTab(page, 'Акт')
  await page.locator('#GPS_Tracker').click()
  await told(page, 'Геолокация отправлена')
  expect(await lastFields(door, `${protocols}/setGPS`)).toMatchObject({
    latitude: '55.7',
    pid: '4',
    uid: '1',
  })
  await expect(page.locator('#GPS_Tracker')).toHaveText('Изменить')
})
