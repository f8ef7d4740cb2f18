/*
 * Works through the tabs of the settings page: titles, registers, telephone numbers, value lists,
 * backups, updates and mail servers. Tests queue replies through `door` before the action that
 * triggers the request, and hold replies back to check what a late or refused answer does to the
 * page. Besides the visible page they read the recorded requests and the lists that the page
 * shares in `ZURizi.sets`. Where a step reloads the page or starts a download, the wait for that
 * event is set up before the click.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { upload } from './upload.ts'

const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
/**
 * The name is pasted into an expression that runs in the page, so a path such as `orgs[1]` works
 * too. The result is a copy taken at that moment, which is why values that change later are
 * polled.
 */
const shared = (page: Page, name: string) => page.evaluate(`ZURizi.sets.${name}`)

test('titles show as they are typed, and an update is checked when the address asks', async ({
  page,
  door,
}) => {
  // The address makes the page ask for an update as it opens, so the reply has to be queued before
  // signing in.
  await door.reply({ path: 'system/sys/update', body: { new: true, v: '9.9' } })
  await signIn(page, 'admin', '/system/settings?core=update')
  await expect(question(page)).toContainText('Хотите обновиться до последней версии 9.9?')
  await button(question(page), 'Нет').click()
  await expect(page.locator('[name="personal[h1]"]')).toHaveValue('KOR')
  await page.locator('[name="personal[h2]"]').fill('лифт')
  await expect(page.locator('.logopanel span.smoke.sec')).toHaveText('лифт')
  await page.locator('[name="personal[title]"]').fill('Наша фирма')
  await expect(page).toHaveTitle('Наша фирма')
  // The comparison is exact: one field goes in a request, and the title typed after it has no part
  // in this one.
  expect(await lastFields(door, 'system/settings', 2)).toEqual({
    save: 'true',
    name: 'personal[h2]',
    val: 'лифт',
  })
  const directory = page.getByRole('combobox', { name: 'Организация почтового домена' })
  await choose(directory, /Лифтсервис/)
  expect(await lastFields(door, 'system/settings', 6)).toMatchObject({ name: 'ya_content[org]', val: '2' })
  await door.reply({ path: 'system/settings', body: { error: 'Домен занят' } })
  await choose(directory, /Лифт-Эксперт/)
  await expect(question(page)).toContainText('Домен занят')
  // The refused choice is taken back, and the field shows the last one that was accepted.
  await expect(directory).toHaveValue(/Лифтсервис/)
})

test('registers refill the shared lists, keep them on a refusal and never show a secret', async ({
  page,
  door,
}) => {
  // Two shapes of refusal, an `error` with a title and a bare `ok: false`. Neither may empty the
  // lists that were already there, which is what the checks after the dialog read.
  await door.reply({ path: 'system/sys/smtp/list', body: { error: 1, title: 'Нет связи' } })
  await door.reply({ path: 'system/sys/orgs/list', body: { ok: false } })
  await signIn(page, 'admin', '/system/settings')
  await button(question(page), 'ОК').click()
  expect(await shared(page, 'orgs')).toMatchObject({ 2: 'АО «Лифтсервис»' })
  expect(await shared(page, 'smtpList')).toMatchObject({ 1: 'Основной сервер' })

  await tab(page, 'Организации')
  await row(page, 'Лифт-Эксперт').click()
  // The tile is hovered before its delete button is used.
  await dialog(page).locator('.stamp-tile').first().hover()
  await button(dialog(page), 'Удалить').click()
  await button(page, 'Да, удалить!').click()
  await expect(dialog(page).locator('.stamp-tile')).toHaveCount(1)
  await button(dialog(page), 'Добавить штамп').click()
  // The clip yields a real square PNG of 460 by 460 pixels for the stamp.
  const square = await page.screenshot({ clip: { x: 0, y: 0, width: 460, height: 460 } })
  await upload(page, page.locator('#signImg button').first(), 'stamp.png', square)
  await expect(page.locator('#signImg img').first()).toBeAttached()
  await button(dialog(page), 'Добавить').click()
  await expect(page.locator('.stamp-tile img')).toHaveCount(1)
  await dialog(page).locator('[name=name]').fill('ООО «Новое имя»')
  await button(dialog(page), 'Сохранить').click()
  // The shared list catches up some time after the save, so it is polled instead of being read
  // once.
  await expect.poll(() => shared(page, 'orgs[1]')).toBe('ООО «Новое имя»')

  await tab(page, 'Почта и роботы')
  // The server's answer carries a token on purpose. The form must leave that field empty, and the
  // exact comparison at the end fails if the token gets into the shared list.
  await door.reply({
    path: 'system/sys/robots/info',
    body: { id: 1, name: 'Бот', type: 'tg', token: 'leaked' },
    times: 2,
  })
  await row(page, '@LiftExpertBot').click()
  await expect(dialog(page).locator('[name=name]')).toHaveValue('Бот')
  await expect(dialog(page).locator('[name=token]')).toHaveValue('')
  await button(dialog(page), 'Сохранить').click()
  await expect.poll(() => shared(page, 'robotsList[1]')).toEqual({ name: 'Бот', type: 'tg' })
})

test('a number shows the fields and the hint of its provider; a blocked number joins the list', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/settings?tab=list-ATSConf')
  // Groups arrive as an object keyed by id, and the save must send the keys: `{ 5: 'Склад' }`
  // becomes `groupList[]` 5.
  await door.reply({
    path: 'system/ats/info',
    body: {
      ...{ id: 2, name: 'Диспетчерская', phone: '74957654321', provider: 'asterisk' },
      groupList: { 5: 'Склад' },
    },
  })
  await row(page, 'Диспетчерская').click()
  await door.reply({ path: 'system/ats/edit', body: { ok: true } })
  await button(dialog(page), 'Сохранить').click()
  expect(await lastFields(door, 'system/ats/edit')).toMatchObject({ 'groupList[]': '5' })

  // The hint for the first provider is held while another provider is chosen. Once released, this
  // outdated answer must not replace the newer hint. Holding a single reply lets the hint for
  // Zadarma through at once.
  await door.reply({ path: 'system/ats/hint', body: { html: 'Запоздавшая' } })
  const arrive = await holdReplies(page, 'system/ats/hint', { times: 1 })
  await row(page, 'Диспетчерская').click()
  await expect(dialog(page).locator('[name=trunk]')).toHaveValue('dispatch')
  await expect(dialog(page).locator('[name=key]')).toBeHidden()
  await choose(dialog(page).getByRole('combobox', { name: 'Поставщик' }), 'Zadarma')
  await expect(dialog(page).locator('[name=trunk]')).toBeHidden()
  const hint = page.locator('#ATS_Hint')
  await expect(hint).toContainText('Ключ и секрет')
  await arrive()
  // The same check is repeated after the release, since the first one passed while the old answer
  // was still held.
  await expect(hint).toContainText('Ключ и секрет')
  await button(dialog(page), 'Сохранить').click()
  // The queued record was used up by the first opening, so group 3 comes from the record that the
  // server itself gave.
  expect(await lastFields(door, 'system/ats/edit', 2)).toMatchObject({
    'btn[]': ['newMRequest', 'newMComplaints'],
    'groupList[]': '3',
  })

  await page.getByTitle('Добавить номер в черный список').click()
  await question(page).getByLabel('Номер').fill('79001112233')
  await button(question(page), 'Заблокировать').click()
  await expect(row(page.locator('#MyATSBlackList'), 0)).toContainText('79001112233')
})

test('values are added one after another to the opened category', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/settings?tab=list-ListsConf')
  await row(page, 'Страны изготовления').click()
  // Waiting for the values of the first category ensures that the second click really switches
  // from one opened category to another.
  await expect(row(page, 'Беларусь')).toBeVisible()
  await row(page, 'Единицы измерения').click()
  await expect(row(page, 'МОм')).toBeVisible()
  await page.getByTitle('Добавить значение').click()
  // With this box ticked the form stays open after adding and empties its name field for the next
  // value.
  await dialog(page).locator('[name=more]').check()
  await dialog(page).locator('[name=pname]').fill('кН')
  await button(dialog(page), 'Добавить').click()
  await expect(dialog(page).locator('[name=pname]')).toHaveValue('')
  // The value has to go to the category opened last, not to the first one.
  expect(await lastFields(door, 'system/lists/addparam')).toMatchObject({ pid: '2', pname: 'кН' })
  // Cancelling closes the form but does not undo the value that was already added.
  await button(dialog(page), 'Отменить').click()
  await row(page, 'кН').click()
  await expect(dialog(page).locator('[name=pname]')).toHaveValue('кН')
  await button(dialog(page), 'Отменить').click()

  await row(page, 'Единицы измерения').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Редактировать список' }).click()
  await dialog(page).locator('[name=cname]').fill('Единицы')
  await button(dialog(page), 'Сохранить').click()
  await expect(page.locator('.plist-title .panel-title')).toHaveText('Список: Единицы')
})

test('a backup is tried with the settings that are being saved, or not at all', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/settings?tab=list-BackupConf')
  const password = page.locator('[name="sysftpbackup[pwd]"]')
  await expect(page.locator('#lastSyncFTP')).toContainText('Последняя копия')
  // The same address is also asked for the state of the backup, so only requests with a `test`
  // field count as tries.
  const tests = async () =>
    (await door.requests('system/backup_ftp')).filter(({ fields }) => fields.test).length
  await door.reply({ path: 'system/settings', status: 400, body: { mess: 'Нельзя' } })
  // The refusal is held so that the button is pressed while the save is still unanswered; the try
  // has to wait for that answer.
  const refuse = await holdReplies(page, 'system/settings')
  await password.fill('wrong')
  await page.locator('#TestBackUP_FTP').click()
  await refuse()
  await expect(question(page)).toContainText('Настройки не сохранены')
  await button(question(page), 'ОК').click()
  // A refused save means that no try was sent at all, not one with the old password.
  expect(await tests()).toBe(0)

  await password.fill('right')
  await page.locator('#TestBackUP_FTP').click()
  await expect(question(page)).toContainText('настроено корректно')
  expect(await tests()).toBe(1)
})

test('a backup that has ended behind the lock screen no longer runs there', async ({ page, door }) => {
  await door.reply({ path: 'system/backup', body: { status: 'Копируем', state: true } })
  await signIn(page)
  // The expression gives a promise, which evaluate awaits, so the setting is saved before the page
  // is opened.
  await page.evaluate(
    `ZURizi.post('system/settings', { data: { save: true, name: 'sysbackup[yandex]', val: 'токен' } })`,
  )
  await open(page, '/system/settings?tab=list-BackupConf')
  await expect(page.locator('#lastSync')).toHaveText('Копируем')
  await expect(page.locator('#StartBackUP')).toBeDisabled()
  await page.evaluate('GConf.ConfBack = true; ZURizi.funcs.lock()')
  await unlock(page)
  // The queued running state served one request. A state asked for after unlocking comes from the
  // server, so the button is free again and the old text is gone.
  await expect(page.locator('#StartBackUP')).toBeEnabled()
  await expect(page.locator('#lastSync')).not.toContainText('Копируем')
})

test('a restore asks first, and the backup poll ends with the page', async ({ page, door }) => {
  // The clock has to be installed before the page starts its timers, or the poll could not be run
  // forward at the end.
  await page.clock.install()
  await signIn(page, 'admin', '/system/settings?tab=list-BackupConf')
  await expect(page.locator('#lastSyncFTP')).toContainText('Последняя копия')
  await expect(page.locator('[name="sysbackup[yandex]"]')).toHaveAttribute('type', 'password')
  // The status may bring simple markup: the bold text stays, while the attribute with the handler
  // is dropped.
  await door.push({ cmd: 'backup', mod: 'yandex', status: '<b>Идёт</b><img src=x onerror=alert(1)>' })
  await expect(page.locator('#lastSync b')).toHaveText('Идёт')
  await expect(page.locator('#lastSync [onerror]')).toHaveCount(0)

  await button(page, 'Действия с базой').click()
  await page.getByRole('menuitem', { name: 'Восстановить из сохранённой копии' }).click()
  await dialog(page).getByRole('radio').first().check()
  await button(dialog(page), 'Восстановить').click()
  await expect(question(page)).toContainText('загрузить базу из копии?')
  // A second Enter must not replace the database.
  await page.keyboard.press('Enter')
  await expect(question(page)).toBeHidden()
  // The question has closed on Enter without anything being sent, and the dialog below it is still
  // open for a second attempt.
  expect(await door.requests('system/sys/bdimport')).toEqual([])
  await button(dialog(page), 'Восстановить').click()
  await button(question(page), 'Да').click()
  await expect(question(page)).toContainText('База данных восстановлена')
  // Confirming the result reloads the page, so the wait for `load` starts together with the click.
  await Promise.all([page.waitForEvent('load'), button(question(page), 'ОК').click()])
  await expect(page.locator('#lastSyncFTP')).toContainText('Последняя копия')

  // The page is left while one poll is unanswered. Its late reply must not start another round, so
  // the requests are counted after the release and again after six seconds of the page's clock.
  const arrive = await holdReplies(page, 'system/backup_ftp')
  await page.waitForRequest('**/backup_ftp')
  await open(page, '/system')
  await expect(page.locator('#lastSyncFTP')).toHaveCount(0)
  await arrive()
  const passes = (await door.requests('system/backup_ftp')).length
  await page.clock.runFor(6000)
  expect(await door.requests('system/backup_ftp')).toHaveLength(passes)
})

test('the backup token is given to its field only, and no session keeps it', async ({ page, door }) => {
  const token = page.locator('[name="sysbackup[yandex]"]')
  await signIn(page, 'admin', '/system/settings?tab=list-BackupConf')
  await expect(page.locator('#lastSyncFTP')).toContainText('Последняя копия')
  await token.fill('tajna')
  await token.blur()
  // The first request loads the settings and the second is the save. Reloading before it has been
  // sent could lose the token.
  await lastFields(door, 'system/settings', 2)
  const [tree] = await Promise.all([page.waitForResponse('**/crmlist'), page.reload()])
  // The tree loaded with the session must not contain the token, although the field itself shows
  // it after the reload.
  expect(await tree.text()).not.toContain('tajna')
  await expect(token).toHaveValue('tajna')

  // Here the server does put secrets into the tree. The page has to drop both backup sections and
  // keep the title, while the field still shows the token.
  const system = { title: 'Чужой сервер', sysbackup: { yandex: 'tajna' }, sysftpbackup: { pwd: 'tajna' } }
  await door.reply({ path: 'system/crmlist', body: { sets: { system } } })
  await page.reload()
  await expect(token).toHaveValue('tajna')
  await expect.poll(() => shared(page, 'system')).toEqual({ title: 'Чужой сервер' })
})

test('a city is stored only when picked; an update from a file fails aloud or counts down', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/settings')
  await expect(page.locator('#MyCity')).toHaveValue('г. Москва')
  await choose(page.locator('#MyCity'), /Химки/, 'Химки')
  await lastFields(door, 'system/settings', 4)
  // The first request is the load of the page and is skipped; the rest must be the city and its
  // two coordinates, in this order.
  const [, ...saves] = (await door.requests('system/settings')).map(({ fields }) => fields)
  expect(saves.map(({ name }) => name)).toEqual(['SystemCity', 'SystemCityLat', 'SystemCityLon'])
  // The value has to begin with something other than a digit and end with the name of the city.
  expect(saves[0]?.val).toMatch(/^\D.*Химки$/)
  await page.locator('#MyCity').fill('Нигде')
  await page.locator('#MyCity').blur()
  // Text that was typed but not picked from the list gives way to the last picked city when the
  // field loses focus.
  await expect(page.locator('#MyCity')).toHaveValue(/Химки$/)

  // The body is plain text and not JSON, so the page has to cope with an answer it cannot parse.
  await door.reply({ path: 'system/sys/update', status: 502, body: 'Bad gateway' })
  await page.locator('#KVUpdate').click()
  await upload(page, button(question(page), 'Да'), 'update.zip', Buffer.from('PK'))
  // The `s` flag lets the dot cross line breaks between the title and the warning.
  await expect(question(page)).toContainText(/Что-то сломалось!.*Возможно, изменения уже записаны/s)
  await button(question(page), 'ОК').click()
  await page.locator('#KVUpdate').click()
  await upload(page, button(question(page), 'Да'), 'update.zip', Buffer.from('PK'))
  // The range accepts whatever second the countdown has reached when the text is read.
  await expect(question(page)).toContainText(/Страница будет обновлена через [0-4] секунд/)
})

test('an exported database brings back what was changed since; a short file is not sent', async ({
  page,
  door,
}) => {
  // The menu is on the backup tab, so the helper goes there first and can be called from any other
  // tab.
  const tool = async (name: string) => {
    await tab(page, 'Резервные копии')
    await button(page, 'Действия с базой').click()
    await page.getByRole('menuitem', { name }).click()
  }
  await signIn(page, 'admin', '/system/settings')
  const [copy] = await Promise.all([page.waitForEvent('download'), tool('Скачать копию')])
  await tab(page, 'Заводы')
  await row(page, 'Могилёвлифтмаш').click()
  await expect(dialog(page).locator('[name=sname]')).toHaveValue(/Могилёв/)
  await dialog(page).locator('[name=sname]').fill('Опечатка')
  await button(dialog(page), 'Сохранить').click()
  // The typo must be in the list before the restore, or the last check would prove nothing.
  await expect(row(page, 'Опечатка')).toBeVisible()

  // The wait is set up before the loop because the reload follows the confirmation in the second
  // pass, inside it.
  const reloaded = page.waitForEvent('load')
  // The first file is 11,839 zero bytes and is turned down as empty; the second is the copy
  // downloaded above and is restored.
  for (const [bytes, answer] of [
    [Buffer.alloc(11_839), 'Документ пустой'],
    [await readFile(await copy.path()), 'успешно восстановлена'],
  ] as const) {
    await tool('Загрузить из файла')
    await upload(page, button(question(page), 'Да'), 'copy.json', bytes)
    await expect(question(page)).toContainText(answer)
    await button(question(page), 'ОК').click()
  }
  // Two files were chosen but one request was made, so the short one was stopped in the page.
  expect(await door.requests('system/sys/bdimport')).toHaveLength(1)
  await reloaded
  await tab(page, 'Заводы')
  await expect(row(page, 'Могилёвлифтмаш')).not.toContainText('Опечатка')
})

test('a letterhead goes up and comes down; a mail server is tried from its form', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/settings?tab=list-OrgsConf')
  await row(page, 'Лифтсервис').click()
  await upload(page, page.locator('#ABlankDownloadLink'), 'blank.docx', Buffer.from('бланк'))
  await button(question(page), 'ОК').click()
  const [blank] = await Promise.all([page.waitForEvent('download'), page.locator('#ABlankDownload').click()])
  // The download has a name of its own instead of the `blank.docx` that was uploaded, while the
  // bytes are the same.
  expect(blank.suggestedFilename()).toBe('Альбомный бланк компании.docx')
  expect(await readFile(await blank.path(), 'utf8')).toBe('бланк')
  await button(dialog(page), 'Отменить').click()

  await tab(page, 'Почта и роботы')
  await row(page, 'Основной сервер').click()
  await dialog(page).getByLabel('Пароль').fill('новый')
  await button(dialog(page), 'Проверить').click()
  // The unsaved password blocks the try, so the form is saved and opened again before the next
  // one.
  await expect(question(page)).toContainText('Сначала сохраните настройки')
  await button(question(page), 'ОК').click()
  await button(dialog(page), 'Сохранить').click()
  await expect(dialog(page)).toBeHidden()
  await row(page, 'Основной сервер').click()
  await button(dialog(page), 'Проверить').click()
  await question(page).getByLabel('Введите Email получателя:').fill('me@firm.example')
  await door.reply({ path: 'system/sys/smtp/test', body: { ok: false, mess: 'Неверный пароль' } })
  await button(question(page), 'Отправить').click()
  await expect(question(page)).toContainText('Неверный пароль')
  // After the failure the question stays open with the address still in it, so pressing the button
  // again is enough.
  await button(question(page), 'Отправить').click()
  await expect(page.getByText('Письмо успешно отправлено')).toBeVisible()
  expect(await lastFields(door, 'system/sys/smtp/test')).toEqual({ email: 'me@firm.example', id: '1' })
})
