import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { sheet } from '#server/authoring.ts'
import { partyNamed } from '../customers/steps.ts'
import { type Door, expect, foreignVersion, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, cell, choose, connected, lastFields, open, question, row, toast } from '../locators.ts'
import { chooseFile, tab, upload } from './wizard.ts'

const path = 'laboratory/requests/import'
const sample = readFileSync('server/samples/lifts-to-import.xlsx')

const small = sheet([
  ['Адрес', 'Зав. №', 'Цена'],
  ['<i>ул Мира</i>, д 1', 1, '<b>дорого</b>'],
  ['', 2, 100],
])

const field = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const check = (page: Page) => button(page, 'Продолжить').first().click()

async function reachPreview(page: Page, door: Door) {
  await signIn(page, 'admin', '/laboratory/list/import/1')
  await upload(page, small)
  await door.reply({ path: `${path}/pre`, body: { rid: 1, count: 2 } })
  await check(page)
  await expect(button(page, 'Начать импорт')).toBeVisible()
}

async function dropOnLifts(page: Page) {
  await expect(row(page, 0)).toBeVisible()
  const dataTransfer = await page.evaluateHandle(
    (bytes) => {
      const transfer = new DataTransfer()
      transfer.items.add(new File([new Uint8Array(bytes)], 'Лифты.xlsx'))
      return transfer
    },
    [...sample],
  )
  await page.locator('#LeftRequests').dispatchEvent('drop', { dataTransfer })
}

test('a workbook dropped on the request becomes its lifts', async ({ page, door }) => {
  await signIn(page, 'admin', '/laboratory/list/id/1')
  const drop = () => dropOnLifts(page)
  await door.reply({ path: `${path}/upload`, body: {} })
  const arrive = await holdReplies(page, `${path}/upload`)
  await drop()
  await door.reply({ path: 'system/like', status: 401, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await unlock(page)
  await arrive()
  await expect(question(page)).toContainText('Лифты.xlsx: сеанс прервался')
  await button(question(page), 'ОК').click()
  await drop()
  await expect(page.getByLabel('Строка с заголовком')).toHaveValue('3')
  await expect(page.getByRole('heading', { name: 'Иморт заявки №1' })).toBeVisible()
  await expect(field(page, 'Плановая дата')).toContainText('10.03.2027')

  await choose(field(page, 'Доп.поле 1').getByRole('combobox'), 'ОДС')
  await expect(field(page, 'Доп.поле 1')).toContainText('ОДС-11')
  await field(page, 'Представитель владельца').getByLabel('Выбрать из списка').click()
  await expect(question(page)).toContainText('Сначала нужно указать владельца')
  await button(question(page), 'ОК').click()
  for (const name of ['Владелец', 'Представитель владельца']) {
    await field(page, name).getByLabel('Выбрать из списка').check()
    await choose(page.getByRole('combobox', { name: `${name} из списка` }), /./)
  }
  const owner = 'Бизнес-парк Север'
  await choose(page.getByRole('combobox', { name: 'Владелец из списка' }), owner, owner)
  const representative = page.getByRole('combobox', { name: 'Представитель владельца из списка' })
  await expect(representative).toHaveValue('')
  await choose(representative, /./)
  await check(page)
  expect(await lastFields(door, `${path}/pre`)).toMatchObject({
    ...{ elist: '1', indx: '3', address: '1', dop1: '15', dop2: '' },
    uowner_id: expect.stringMatching(/^\d+$/),
    ...{ owner: '-', owner_set: '1', owner_id: String(partyNamed(owner).id) },
    ...{ address_city_man: '1', address_city: 'г. Москва' },
  })
  await expect(page.getByRole('row').last()).toContainText(new RegExp(`12\\..*${owner}`, 's'))

  await button(page, 'Начать импорт').dblclick()
  await expect(question(page)).toContainText('Готово')
  await expect(page).toHaveURL(/list\/id\/1$/)
  await expect(row(page, 0)).toContainText(/ул Перерва, д 41.*905401/)
  expect(await door.requests(`${path}/go`)).toHaveLength(1)
  expect(await door.requests(`${path}/upload`)).toHaveLength(2)
})

test('problems ask, and rejected rows come as a report', async ({ page }) => {
  await signIn(page, 'admin', '/laboratory/list/import/1')
  await upload(page, small)
  await expect(field(page, 'Адрес установки')).toContainText('<i>ул Мира</i>')
  await check(page)
  await expect(question(page)).toContainText(/Строка 2: .*<b>дорого<\/b>.*Строка 3: не указан адрес/s)
  await button(question(page), 'Отменить и исправить').click()
  await expect(tab(page, 'Проверка результатов')).toBeDisabled()
  await check(page)
  await button(question(page), 'Продолжить с ошибками').click()
  await button(page, 'Начать импорт').click()
  await expect(question(page)).toContainText('Есть проблемы')
  await expect(page).toHaveURL(/list\/id\/1$/)
  const saving = page.waitForEvent('download')
  await button(question(page), 'Скачать отчет').click()
  expect((await saving).suggestedFilename()).toBe('Ошибки.xlsx')
})

test('a workbook and its mapping wait behind the lock screen, and are left without a question', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/list/import/1')
  await upload(page, small)
  await button(field(page, 'Цена'), 'Убрать столбец').click()
  await door.reply({ path: `${path}/pre`, status: 401, body: {} })
  await check(page)
  await unlock(page)
  await expect(field(page, 'Цена').getByRole('combobox')).toHaveValue('-')
  await page.getByTitle('Вернуться к заявку').click()
  await expect(row(page, 0)).toBeVisible()
})

test('a dropped workbook that has arrived behind the lock screen is there for its import', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/list/id/1')
  for (const place of [0, 1]) await cell(page, place, 'front').click({ modifiers: ['Control'] })
  const body = { rid: 1, list: { 1: { name: 'Лист', row: [['Адрес'], ['ул Мира, д 1']] } } }
  await door.reply({ path: `${path}/upload`, body })
  const arrive = await holdReplies(page, `${path}/upload`)
  await dropOnLifts(page)
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await arrive()
  await unlock(page)
  await expect(field(page, 'Адрес установки')).toContainText('ул Мира, д 1')
})

test('a new workbook, a changed mapping, a critical problem and a failed upload each close the preview', async ({
  page,
  door,
}) => {
  test.slow()
  const preview = tab(page, 'Проверка результатов')
  await reachPreview(page, door)
  await upload(page, small)
  await expect(tab(page, 'Назначение столбцов')).toHaveAttribute('aria-selected', 'true')
  await expect(preview).toBeDisabled()

  await door.reply({ path: `${path}/pre`, body: { rid: 2, count: 2 } })
  await check(page)
  await expect(preview).toBeEnabled()
  await tab(page, 'Назначение столбцов').click()
  await expect(preview).toBeEnabled()
  await button(field(page, 'Цена'), 'Убрать столбец').click()
  await expect(preview).toBeDisabled()
  await door.reply({ path: `${path}/pre`, body: { title: 'Проверено', crit: ['Нет адреса'] } })
  await check(page)
  await expect(question(page)).toContainText(/КРИТИЧЕСКИЕ.*- Нет адреса/s)
  await expect(toast(page, 'Проверено')).toHaveCount(0)
  await button(question(page), 'ОК').click()
  await expect(preview).toBeDisabled()

  for (const [file, told] of [
    [Buffer.alloc(31 * 2 ** 20), /Что-то сломалось!.*30 МБ/s],
    [Buffer.from('no workbook'), /Файл не прочитан/],
  ] as const) {
    await upload(page, small)
    await expect(button(page, 'Продолжить').first()).toBeVisible()
    await upload(page, file)
    await expect(question(page)).toContainText(told)
    await button(question(page), 'ОК').click()
    await expect(page.getByText('Файл не загружен')).toBeVisible()
    await expect(tab(page, 'Назначение столбцов')).toBeDisabled()
  }
})

test('the job shows its highest row, and ends at its own request wherever the user is', async ({
  page,
  door,
}) => {
  const push = (message: object) => door.push({ cmd: 'lab_request_import', id: 8, ...message })
  const start = async (body: object) => {
    await door.reply({ path: `${path}/go`, body })
    await button(page, 'Начать импорт').click()
  }
  await reachPreview(page, door)
  await page.route(`**/${path}/go`, (route) => route.abort(), { times: 1 })
  await button(page, 'Начать импорт').click()
  await expect(question(page)).toContainText('Возможно, изменения уже записаны')
  await button(question(page), 'ОК').click()
  await start({ ok: true })
  await expect(question(page)).toContainText('Что-то пошло не так...')
  await button(question(page), 'ОК').click()

  const arrive = await holdReplies(page, `${path}/go`)
  await start({ ok: true, statusID: 7 })
  await push({ id: 7, status: 'error', mess: 'Обогнал ответ' })
  await arrive()
  await expect(question(page)).toContainText('Обогнал ответ')
  await button(question(page), 'ОК').click()

  await start({ ok: true, statusID: 8 })
  const line = page.locator('.wait-progress')
  await push({ status: 'processing', count: 5 })
  await expect(line).toHaveText('Обработка строки 5')
  await push({ mess: 'Адреса' })
  await push({ status: 'processing', count: 3 })
  await push({ id: 9, status: 'finish' })
  await expect(line).toHaveText('Адреса')
  await push({ status: 'processing', count: 7 })
  await expect(line).toHaveText('Обработка строки 7')

  await open(page, '/laboratory/list/id/2')
  await expect(page.getByRole('heading', { name: 'Заявка №2' })).toBeVisible()
  await push({ status: 'finish' })
  await expect(question(page)).toContainText('Готово')
  await expect(page).toHaveURL(/list\/id\/1$/)
})

test('the merge waits for running uploads and gives one file', async ({ page, door }) => {
  const merge = 'laboratory/requests/KarventCompress'
  await signIn(page, 'admin', '/laboratory/KarventCompress')
  await chooseFile(page, 'добавить файл', small, 'Первый.xlsx')
  await page.route(`**/${merge}/upload*`, async (route) => {
    await page.getByText('Загрузка данных').waitFor()
    await route.continue()
  })
  await chooseFile(page, 'добавить файл', sample, 'Второй.xlsx')
  const saving = page.waitForEvent('download')
  await button(page, 'Старт').click()
  expect((await saving).suggestedFilename()).toBe('Единая заявка.xlsx')
  const { idKarventCompress, ...files } = await lastFields(door, `${merge}/gen`)
  expect(Object.values(files)).toEqual(expect.arrayContaining(['Первый.xlsx', 'Второй.xlsx']))
  expect((await door.requests(`${merge}/upload`))[0]?.query).toEqual({ id: idKarventCompress })
  expect(idKarventCompress).toHaveLength(25)
})

test('a new version of the client waits for the import', async ({ page, door }) => {
  await page.route(`**/${foreignVersion}`, (route) => route.fulfill({ body: '' }))
  await reachPreview(page, door)
  await connected(page)
  await door.push({ cmd: 'auth', version: foreignVersion })
  await expect(page.getByText('страница обновится сама')).toBeVisible()
  await expect(button(page, 'Начать импорт')).toBeVisible()
})
