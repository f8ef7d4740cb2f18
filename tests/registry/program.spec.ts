/*
 * Checks the page that passes protocols, staff and instruments to ФГИС through a separate program
 * reached over a WebSocket. `watchProgram` is called before the page is opened and gives the test
 * the program's side: `sent` lists the commands received, `say` pushes a message to the page and
 * `quit` ends the connection. Replies of the web server are steered separately through `door`. A
 * typical test ticks rows, presses a button, answers the question and then compares the rows, the
 * notices and the recorded commands.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, question, row, toast } from '../locators.ts'
import { barriersOf } from '../product/walk.ts'
import { icon, openConnected, tab, tick, watchProgram } from './program.ts'

const listPath = 'laboratory/fgis/list/protocols'
const protocols = 'laboratory/requests/protocols'
/**
 * `toHaveCSS` compares computed styles, which browsers report in the rgb form, so the colours are
 * written that way.
 */
const [red, green] = ['rgb(244, 67, 54)', 'rgb(76, 175, 80)']

const yes = (page: Page) => button(question(page), 'Да').click()
const ok = (page: Page) => button(question(page), 'ОК').click()

/** Four protocols at one address: three are approved, of which the last is signed, and one isn't. */
const waiting = {
  path: listPath,
  times: 0,
  body: {
    rows: ['15', '15', '15', '9'].map((status, place) => ({
      id: String([6, 16, 26, 5][place]),
      status,
      prnum: `${place + 1}/26`,
      address: '3',
      fgisadr: '0',
      has_prot: place === 2 ? '7' : '0',
    })),
    records: 4,
    recordsFiltered: 4,
    count: 4,
  },
}

test('two protocols become drafts; one is published, the other deleted and waits again', async ({ page }) => {
  const program = await watchProgram(page)
  await openConnected(page)
  await expect(icon(page)).toHaveCSS('color', green)
  await expect(page.locator('.header .description')).toContainText('RA.RU.21ЛЭ01')
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Не выбраны протоколы')
  await ok(page)

  // Ticks the row at a place and returns a locator bound to its protocol number. The row moves
  // between tabs and its place changes, but the locator is resolved anew at each use and keeps
  // finding the same protocol; `:visible` limits it to the list on show.
  const numbered = async (place: number) => {
    await tick(page, place)
    const number = await cell(page, place, 'prnum').innerText()
    return page.locator('.ag-row:visible', { has: page.getByText(number, { exact: true }) })
  }
  const [first, second] = [await numbered(0), await numbered(1)]
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Отправляем протоколы во ФГИС? (2 шт.)')
  await yes(page)
  await expect(toast(page, 'Готово 2 из 2.')).toBeVisible()
  await expect(first.or(second)).toHaveCount(0)

  await tab(page, 'Черновики')
  await first.getByRole('checkbox').check()
  // The link is kept from the draft so that the published row can be compared with it: the
  // protocol must lead to the same document after publication.
  const link = await first.getByRole('link', { name: 'Просмотр' }).getAttribute('href')
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Публикуем протоколы во ФГИС? (1 шт.)')
  await yes(page)
  await expect(first).toHaveCount(0)
  await second.getByRole('checkbox').check()
  // The double click checks that a second press doesn't repeat the command: exactly one
  // `removeProt` may reach the program.
  await button(page, 'Удалить').dblclick()
  await expect(second).toHaveCount(0)
  expect(program.sent('removeProt')).toHaveLength(1)

  await tab(page, 'Опубликованные')
  await expect(row(page, 0).getByRole('link', { name: 'Просмотр' })).toHaveAttribute('href', link!)
  await tab(page, 'К публикации')
  // After a refresh the deleted draft is waiting again, while the published protocol must not
  // return.
  await button(page, 'Обновить данные').click()
  await expect(second).toBeVisible()
  await expect(first).toHaveCount(0)
})

test('without the program the icon turns red and nothing can be sent', async ({ page }) => {
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  // Changes the configured address after sign-in and before the icon is clicked, so the connection
  // attempt finds no program there.
  await page.evaluate(() =>
    Object.assign(window.GConf?.outside ?? {}, { registryProgram: 'ws://127.0.0.1:2' }),
  )
  await icon(page).click()
  await expect(question(page)).toContainText('Не запущен сервер Korvim Sync v.2.0')
  await expect(icon(page)).toHaveCSS('color', red)
  await expect(row(page, 0)).toBeVisible()
  await expect(page.locator('.fgisSuccOn')).toHaveCount(0)
})

test('without the extension the key is asked for, again after a refusal, and kept encrypted', async ({
  page,
}) => {
  const program = await watchProgram(page)
  // An init script runs before the page's own scripts. Its capturing listener on the window stops
  // the event before other listeners get it, so the page behaves as if the extension had not
  // announced itself.
  await page.addInitScript(() =>
    addEventListener('KorvimExtension', (event) => event.stopImmediatePropagation(), true),
  )
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  // Dispatched clicks skip Playwright's checks, so the second one lands even if a dialog already
  // covers the icon. Together they must open a single socket, which is checked below.
  await icon(page).dispatchEvent('click')
  await icon(page).dispatchEvent('click')
  const key = page.locator('#fsaGenKey')
  await key.fill('wrong key')
  await key.press('Enter')
  await expect.poll(() => program.sent('connect')).toHaveLength(1)
  // A refused key stays in the field so that it can be corrected. The second attempt goes over the
  // same socket as another `connect`.
  await expect(key).toHaveValue('wrong key')
  await key.fill('good-key')
  await key.press('Enter')
  await expect(icon(page)).toHaveCSS('color', green)
  await expect(question(page)).toHaveCount(0)
  expect(program.sockets).toHaveLength(1)
  expect(program.sent('connect')[1]).toMatchObject({ code: 'good-key', head: { uid: 1 }, api: /\/api\/$/ })
  // The stored entry must exist as well as hide the key, since `toContain` raises an error when it
  // is given null.
  expect(await page.evaluate(() => sessionStorage.getItem('fgisKey'))).not.toContain('good-key')

  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  const copiedKey = btoa('{"lk":{"id":1}}')
  // Ordinary text in the clipboard is ignored and the remembered key is offered. Base64 text
  // holding JSON with an `lk` object is taken for a key and offered in its place.
  for (const [copied, offered] of [
    ['пароль', 'good-key'],
    [copiedKey, copiedKey],
  ] as const) {
    await page.evaluate((text) => navigator.clipboard.writeText(text), copied)
    await icon(page).click()
    await expect(key).toHaveValue(offered)
    expect(await barriersOf(page, '.modal.show')).toEqual([])
    // Repeated after the accessibility check, so that a clipboard read arriving late can't replace
    // the offered key unnoticed.
    await expect(key).toHaveValue(offered)
    await button(page, 'Отмена').click()
    await expect(icon(page)).toHaveCSS('color', red)
  }
  await expect(page.locator('.header .description')).toHaveText('отключен')
})

test('the program drives notices and rows, and a lost connection is told', async ({ page, door }) => {
  const program = await watchProgram(page, ['updateAddress'])
  await door.reply(waiting)
  await openConnected(page)
  // The fourth row has status 9, not 15, and so can't be selected.
  await expect(row(page, 3).getByRole('checkbox')).toBeHidden()
  for (const place of [0, 1, 2]) await tick(page, place)
  await button(page, 'Обновить КЛАДР').click()
  // The three ticked protocols share address '3', so one address is counted and sent, not three.
  await expect(question(page)).toContainText('(1 шт.)')
  await yes(page)
  await expect.poll(() => program.sent('updateAddress')).toMatchObject([{ list: ['3'] }])

  // The page chose this id when it sent the command. Progress messages must carry it to reach the
  // same notice.
  const { messID } = program.sent('updateAddress')[0]!
  const sent = { cmd: 'changeIco', tab: 'FGISProList', col: 'status', val: 20 }
  // The first two messages are unusable and must not stop those after them. In `updAddress` the
  // keys of `list` are addresses, so `{ 3: true }` marks the rows at address '3'. The last message
  // has null in each field, which must leave the title, text and percentage of the one before it.
  for (const message of [
    'not JSON',
    { cmd: 'updAddress' },
    { cmd: 'updAddress', list: { 3: true } },
    { ...sent, id: 6 },
    { ...sent, id: '16' },
    { cmd: 'setData', tab: 'FGISProList', id: 6, col: 'prnum', val: 'новый' },
    { cmd: 'error', mess: '<i>сбой</i>' },
    { cmd: 'editMessage', messID, title: '<u>Шаг</u>', mess: '<b onclick="1">один</b>', proc: 40 },
    { cmd: 'editMessage', messID, title: null, mess: null, proc: null },
  ])
    program.say(message)
  const notice = toast(page, '<u>Шаг</u>')
  // The message body may carry simple markup: the `b` element survives but loses its `onclick`.
  // The title and the error text are shown literally, tags included.
  await expect(notice.locator('b:not([onclick])')).toHaveText('один')
  await expect(notice).toContainText('40%')
  await expect(toast(page, 'Ошибка работы со ФГИС!')).toContainText('<i>сбой</i>')
  // Four rows minus one. Only the `changeIco` with the string id '16' removes its row; the one
  // with the number 6 doesn't, and that row is still there to be renamed to 'новый' by `setData`,
  // which does accept the number.
  await expect(page.locator('.ag-row [col-id=prnum]')).toHaveCount(3)
  await expect(row(page, 'новый').locator('[col-id=fgisadr] .fa-check')).toBeVisible()

  await button(page, 'Отправить').click()
  // Three protocols were ticked, and 16 has left the list and the selection with it.
  await expect(question(page)).toContainText('(2 шт.)')
  // The connection ends while the question is still open. Confirming it afterwards must report the
  // missing connection and start no progress notice.
  await program.quit()
  await expect(toast(page, 'Связь с Korvim Sync потеряна')).toBeVisible()
  await yes(page)
  await expect(question(page)).toContainText('Отсутствует подключение с Korvim Sync')
  await expect(toast(page, 'Обработка данных')).toHaveCount(0)
  // The protocol removed earlier is back because the list was loaded again, and nothing in it is
  // selected.
  await expect(page.locator('.ag-row [col-id=prnum]'), 'loaded again').toHaveCount(4)
  await expect(page.locator('.ag-row-selected')).toHaveCount(0)
})

test('a protocol that is sent leaves the selection, also while a search hides it', async ({ page, door }) => {
  const program = await watchProgram(page, ['sendProt'])
  await openConnected(page)
  const ids: string[] = []
  for (const place of [0, 1, 2, 3]) {
    await tick(page, place)
    ids.push(await cell(page, place, 'id').innerText())
  }
  // The search result leaves out the first two ticked protocols and shows the third with status
  // 20, already sent. The fourth, with status 15, is the only one still to be sent.
  const rows = [
    { id: ids[2], status: '20' },
    { id: ids[3], status: '15' },
  ]
  await door.reply({ path: listPath, body: { rows, records: 2, recordsFiltered: 2, count: 2 } })
  await page.getByPlaceholder('Быстрый поиск').first().fill('Митинская')
  await expect(page.locator('.ag-row [col-id=prnum]')).toHaveCount(2)
  const sent = { tab: 'FGISProList', col: 'status', val: 20 }
  // Both kinds of message report a status of 20 for a row that the search hides, and each must
  // take its protocol out of the selection.
  program.say({ ...sent, cmd: 'changeIco', id: ids[0] })
  program.say({ ...sent, cmd: 'setData', id: ids[1] })
  // Serves as a marker: messages arrive in order, so once this notice is visible the two before it
  // have been received.
  program.say({ cmd: 'error', mess: 'последнее' })
  await expect(toast(page, 'последнее')).toBeVisible()
  await button(page, 'Отправить').click()
  await yes(page)
  await expect.poll(() => program.sent('sendProt')).toMatchObject([{ list: [ids[3]] }])

  // Until its turn comes it is listed as unsent.
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Эти протоколы уже могут быть во ФГИС')
  await button(question(page), 'Отмена').click()
  await expect(question(page)).toHaveCount(0)
  // Cancelling the warning must send nothing, so the count stays at the one batch confirmed
  // before.
  expect(program.sent('sendProt')).toHaveLength(1)
})

test('a socket that is replaced while closing loses its batches and is heard no more', async ({ page }) => {
  await watchProgram(page, ['sendProt'])
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  const sockets = await page.evaluateHandle(() => {
    const made: WebSocket[] = []
    // Installed after sign-in but before the icon is clicked, so the page's next connection is
    // made through this class. Only sockets to the program's address are collected; both addresses
    // pass through `URL` so that spellings such as a missing final slash don't matter.
    window.WebSocket = class extends WebSocket {
      constructor(address: string | URL) {
        super(address)
        if (new URL(address).href === new URL(window.GConf!.outside!.registryProgram!).href) made.push(this)
      }
    }
    return made
  })
  await icon(page).click()
  await ok(page)
  await tick(page, 0)
  await button(page, 'Отправить').click()
  await yes(page)
  await sockets.evaluate(([old]) => {
    // An own property hides the inherited `readyState`, so the page sees a closing socket although
    // the real one is still open. The click happens in the same call, leaving no gap in which
    // another event could change the state.
    Object.defineProperty(old, 'readyState', { value: WebSocket.CLOSING })
    document.querySelector<HTMLElement>('.korvim-fgis-sync')!.click()
  })
  await expect(toast(page, 'Связь с Korvim Sync потеряна')).toBeVisible()
  await expect(question(page)).toContainText('Подключено!')
  await ok(page)
  // The first socket is made to deliver a message, an error and a close after its replacement has
  // connected. `dispatchEvent` runs listeners synchronously, so they have finished before the
  // checks below, where the icon must still be green.
  await sockets.evaluate(([old]) => {
    old!.dispatchEvent(new MessageEvent('message', { data: '{"cmd":"error"}' }))
    for (const type of ['error', 'close']) old!.dispatchEvent(new Event(type))
  })
  await expect(icon(page)).toHaveCSS('color', green)
  await expect(question(page).or(toast(page, 'Ошибка работы со ФГИС!'))).toHaveCount(0)
})

test('an ended session breaks a run off, and the program counts as connected only with the new one', async ({
  page,
  door,
}) => {
  const program = await watchProgram(page)
  await openConnected(page)
  for (const place of [0, 1]) await tick(page, place)
  // Answers the first download as if the session had ended. The run of two protocols must then
  // stop at 0 instead of carrying on after the new sign-in.
  await door.reply({ path: `${protocols}/download`, status: 401, body: {} })
  await prepareScans(page)
  await yes(page)
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await button(page, 'Войти').click()
  await expect(page.locator('.header .description')).toHaveText('отключен')
  await expect(toast(page, 'Прервано')).toContainText('Готово 0 из 2.')
  await expect(page.locator('.fgisSuccOn')).toHaveCount(0)
  await button(page, 'Подключить ФГИС').click()
  await expect(icon(page)).toHaveCSS('color', green)
  const [before, after] = program.sent('connect')
  // `head` is sent with each `connect`. A different value after signing in again shows that the
  // page doesn't reuse what it sent under the ended session.
  expect(after?.head).not.toEqual(before?.head)
})

test('the limit of drafts starts at 500 and is remembered', async ({ page }) => {
  const program = await watchProgram(page)
  await openConnected(page)
  await tab(page, 'Черновики')
  await button(page, 'Загружать строк: 500').click()
  await page.getByLabel('по:').fill('2')
  await button(page, 'ОК').click()
  await expect(page.locator('#FGISdraftList .ag-row [col-id=prnum]')).toHaveCount(2)
  // The program can ask for the drafts to be loaded again. The three limits are those of the first
  // load, the load after the change and this one, which must use the remembered 2 and not 500.
  program.say({ cmd: 'getDraft' })
  await expect.poll(() => program.sent('getDrafts').map(({ limit }) => limit)).toEqual([500, 2, 2])
  expect(await page.evaluate(() => localStorage.getItem('getDraftsCountFSA'))).toBe('2')
})

/**
 * Starts scans for the rows already ticked through the context menu of row 0. It stops at the
 * question that follows, so the caller can either confirm the run or check that it was refused.
 */
async function prepareScans(page: Page) {
  await cell(page, 0, 'prnum').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Протоколы' }).last().click()
  await page.getByRole('menuitem', { name: 'Подготовить выделенные' }).click()
}

test('a scan run counts its failures, and no second one starts before its last reply', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  for (const place of [0, 1, 2]) await tick(page, place)
  // One failed download out of three must not stop the run: the other two go on, giving 2 из 3.
  await door.reply({ path: `${protocols}/download`, status: 500, body: {} })
  await prepareScans(page)
  await yes(page)
  await expect(question(page)).toContainText(/Сканы частично сформированы\s*2 из 3 шт\./)
  await ok(page)
  await expect(cell(page, 1, 'has_prot').locator('.fa-print')).toBeVisible()
  await expect(toast(page)).toHaveCount(0)

  // From here replies to downloads are held back until `arrive` is called, which keeps the run at
  // its first request while it is interrupted.
  const arrive = await holdReplies(page, `${protocols}/download`)
  for (const place of [0, 1, 2]) await tick(page, place)
  await prepareScans(page)
  await yes(page)
  await button(page, 'Прервать').click()
  await expect(toast(page)).toContainText('Операция перывается...')
  // An interrupted run still counts as running while its last reply is due, so a new one is
  // refused.
  await prepareScans(page)
  await expect(question(page)).toContainText('Дождитесь завершения предыдущей операции')
  await ok(page)
  await arrive()
  // The download already under way when the run was interrupted still counts as done; the other
  // two are never finished.
  await expect(question(page)).toContainText('1 из 3 шт.')
})

test('the re-check skips signed protocols, goes from the end and tells of failures', async ({
  page,
  door,
}) => {
  await door.reply(waiting)
  // Fails the first check only. Going from the end, that is protocol 16, so 6 succeeds and the
  // notice says 1 из 2.
  await door.reply({ path: `${protocols}/info`, status: 500, body: {} })
  await signIn(page, 'admin', '/laboratory/SyncFSA')
  for (const place of [0, 1, 2]) await tick(page, place)
  await button(page, 'Проверить подписи у протоколов').click()
  await expect(question(page)).toContainText('Всего 3 шт.')
  await yes(page)
  await expect(toast(page, 'Проверено 1 из 2')).toBeVisible()
  // Three protocols are ticked, but 26 is signed and is skipped without a request. The order '16',
  // '6' shows the direction.
  expect((await door.requests(`${protocols}/info`)).map(({ fields }) => fields.id)).toEqual(['16', '6'])
  expect(await door.requests(listPath)).toHaveLength(1)
})

test('staff are bound by SNILS or by hand, and opening saves nothing', async ({ page, door }) => {
  const path = 'laboratory/fgis/staff'
  await openConnected(page)
  await tab(page, 'Настройки')
  const tile = page.getByRole('button', { name: 'Сотрудники синхронизация' })
  const engineer = dialog(page).locator('tr[data-id="2"]')
  await tile.click()
  await expect(engineer).toBeVisible()
  await button(dialog(page), 'Связать по СНИЛСу').click()
  // Waits until no row is still saving, so that the requests read next include the whole batch.
  await expect(dialog(page).locator('.valch.fa-spinner')).toHaveCount(0)
  const saves = await door.requests(path)
  expect(saves.find(({ fields }) => fields.user_2)?.fields).toMatchObject({
    user_2: '500002',
    '0[id]': '500002',
    'id_500002[func][]': ['Проведение испытаний', 'Оформление протоколов'],
  })
  // A trainee without a match by SNILS stays unbound.
  await expect(dialog(page).locator('tr', { hasText: 'Стажёр' }).first().locator('select')).toHaveValue('')

  await button(dialog(page), 'Закрыть').last().click()
  await tile.click()
  await expect(engineer.locator('select')).toHaveValue('500002')
  // The refusal comes in the body of a reply without an error status, and its `mess` becomes the
  // title of the mark beside the row. The same choice made again must then be saved.
  await door.reply({ path, body: { error: true, mess: 'Запись занята' } })
  await choose(engineer.getByRole('combobox').filter({ visible: true }).last(), 'Не указан')
  await expect(engineer.getByTitle('Запись занята')).toBeVisible()
  expect(await barriersOf(page, '.modal.show')).toEqual([])
  await choose(engineer.getByRole('combobox').filter({ visible: true }).last(), 'Не указан')
  await expect(engineer.getByTitle('Записано')).toBeVisible()
  // Drops the requests made before the dialog was opened again. Exactly two remain, one for each
  // choice of 'Не указан', sent as '-1', which proves that opening the dialog saved nothing.
  const later = (await door.requests(path)).slice(saves.length)
  expect(later.map(({ fields }) => fields.user_2)).toEqual(['-1', '-1'])
})

test('instruments are imported with a mark for each, and bound', async ({ page, door }) => {
  const program = await watchProgram(page, ['getStaff'])
  await openConnected(page)
  await tab(page, 'Настройки')
  await page.getByRole('button', { name: 'Импорт из ФГИС' }).click()
  await button(dialog(page), 'Импорт').click()
  await expect(question(page)).toContainText('Вы не выбрали ни одного СИ')
  await ok(page)
  const boxes = dialog(page).getByRole('checkbox')
  await boxes.first().check()
  await boxes.last().check()
  // Two instruments are ticked and the button is pressed twice in a row, yet a single `importSI`
  // command may go out.
  await button(dialog(page), 'Импорт').dblclick()
  await expect(dialog(page).getByTitle('Это СИ уже есть в системе')).toHaveCount(1)
  expect(program.sent('importSI')).toHaveLength(1)
  program.say({ cmd: 'SIErrorImportFSA', id: 701001 })
  // Enter on a checkbox starts the import as the button does. A second command shows that the
  // dialog can be used again after the reported failure.
  await boxes.last().press('Enter')
  await expect.poll(() => program.sent('importSI')).toHaveLength(2)
  expect(await barriersOf(page, '.modal.show')).toEqual([])
  await expect(dialog(page).getByTitle('Успешно импортировано')).toHaveCount(1)
  await button(dialog(page), 'Закрыть').last().click()

  await page.getByRole('button', { name: 'Средства Измерения синхронизация' }).click()
  const imported = dialog(page).locator('tr', { hasText: 'Зав.№ 310457' })
  await expect(imported.locator('select')).toHaveValue('701001')
  await choose(imported.getByRole('combobox').filter({ visible: true }).last(), /Шумомер/, 'шумомер')
  const saved = await lastFields(door, 'laboratory/fgis/si')
  // Binding sends the chosen instrument's own data along, with its id in the field names.
  expect(saved).toMatchObject({ 'id_701002[factory_number]': '88213' })
  await expect(imported.getByTitle('Записано')).toBeVisible()
  await choose(imported.getByRole('combobox').filter({ visible: true }).last(), 'Не указан')
  await expect(imported.getByRole('img', { name: 'Не указан' })).toBeVisible()
  await button(dialog(page), 'Закрыть').last().click()

  await page.getByRole('button', { name: 'Сотрудники синхронизация' }).click()
  await expect.poll(() => program.sent('getStaff')).toHaveLength(1)
  // The program quits after the staff list was requested. The page must report the missing
  // connection and leave no dialog open.
  await program.quit()
  await expect(question(page)).toContainText('Отсутствует подключение с Korvim Sync')
  await expect(dialog(page)).toHaveCount(0)
})

test('other data leaves its list once it is sent, in a list that was built after connecting', async ({
  page,
}) => {
  await openConnected(page)
  await tab(page, 'Прочее')
  // The number is read from the row itself, so the later check looks for this very entry and not
  // for whatever has moved into row 0.
  const number = await cell(page, 0, 'description').locator('b').innerText()
  await tick(page, number)
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Отправляем информацию во ФГИС? (1 шт.)')
  await yes(page)
  await expect(row(page, number)).toHaveCount(0)
})
