import type { Page } from '@playwright/test'
import { sampleKey } from '#server/outside/registry-relay/key.ts'
import { expect, gate, holdReplies, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import { tab } from './program.ts'

const route = '/laboratory/syncfgis'
const server = 'laboratory/requests/protocols/fgissync'
const list = 'laboratory/fgis/list/protocols'
const refused = { error: true, mess: 'Нет места' }

interface Relayed {
  type: string
  url: string
  data: Record<string, unknown>
}

type Answer = { status?: number; json: unknown } | undefined

/** Records the requests to the relay. `answer` may hold a request back or reply instead of the relay. */
async function watchRelay(page: Page, answer?: (request: Relayed) => Answer | Promise<Answer>) {
  const sent: Relayed[] = []
  await page.route('**/api.php', async (call) => {
    sent.push(call.request().postDataJSON())
    const own = await answer?.(call.request().postDataJSON())
    await (own ? call.fulfill({ ...own, headers: { 'Access-Control-Allow-Origin': '*' } }) : call.continue())
  })
  return sent
}

const connectButton = (page: Page) => page.locator('#FSAconnect')

async function enterKey(page: Page, key: string) {
  await connectButton(page).click()
  await page.locator('#QWindow').getByLabel('Ключ').fill(key)
  await button(page.locator('#QWindow'), 'Подключиться').click()
}

async function connect(page: Page) {
  await signIn(page, 'admin', route)
  await enterKey(page, sampleKey)
  await expect(page.locator('.description')).toContainText('RA.RU.21ЛЭ01')
}

async function tick(page: Page, ...places: number[]) {
  for (const place of places) await row(page, place).getByRole('checkbox').check()
}

const ticked = (page: Page) => page.locator('.ag-row-selected:visible')

async function answer(page: Page, text: string | RegExp, name = 'ОК') {
  await expect(question(page)).toContainText(text)
  await button(question(page), name).click()
}

const keyOf = (content: object) => Buffer.from(JSON.stringify(content)).toString('base64')

/** The sample engineer's approved protocols. */
const approved = (...changes: object[]) => ({
  path: list,
  times: 0,
  body: {
    records: changes.length,
    recordsFiltered: changes.length,
    rows: changes.map((change, place) => ({
      ...{ id: 6 + place * 10, status: '15', prnum: `П-${place}`, fgisadr: '5', hasScanProt: '0' },
      ...change,
    })),
  },
})

test('a key connects, is checked every minute and is offered again; a bad one changes nothing', async ({
  page,
}) => {
  await page.clock.install()
  let check: Answer = { json: false }
  const sent = await watchRelay(page, ({ type }) => (type === 'CHECK_KEY' ? check : undefined))
  const checks = () => sent.filter(({ type }) => type === 'CHECK_KEY').length
  await signIn(page, 'admin', route)
  await enterKey(page, 'не ключ')
  await answer(page, 'Не корректный ключ!')
  await expect(connectButton(page)).toHaveText('Подключиться')
  await enterKey(page, keyOf({ lk: { id: 1 }, key: 'token' }))
  await answer(page, 'не указана организация')
  await expect(connectButton(page)).toHaveText('Отключено')
  expect(sent).toEqual([])

  await enterKey(page, sampleKey)
  await expect.poll(checks).toBe(1)
  await enterKey(page, sampleKey)
  await expect.poll(checks).toBe(2)
  await expect(connectButton(page)).toHaveText('Подключение')
  await expect(page.locator('.fgisSuccOn')).toHaveCount(0)
  check = undefined
  await page.clock.fastForward(60_000)
  await expect(page.locator('.description')).toHaveText('ИЛ «Лифт-Эксперт»: RA.RU.21ЛЭ01')
  await expect(page.locator('#FgisTables.SyncOn .fgisSuccOn')).toHaveCount(2)
  expect(checks()).toBe(3)
  expect(sent[0]).toEqual({
    headers: [
      'Authorization: Bearer standin',
      'lkId: 1',
      'orgId: 1',
      'Accept: application/json, text/plain, */*',
      'Host: accreditation.example',
    ],
    ...{ url: '', data: {}, type: 'CHECK_KEY', key: 'standin', vers: 18 },
  })

  check = { status: 401, json: { mess: '<b>Ключ</b> отозван' } }
  await page.clock.fastForward(60_000)
  await answer(page, '<b>Ключ</b> отозван')
  await expect(connectButton(page)).toHaveText('Отключено')
  await page.clock.fastForward(60_000)
  await connectButton(page).click()
  await expect(page.locator('#QWindow').getByLabel('Ключ')).toHaveValue(sampleKey)
  expect(checks()).toBe(4)
})

test('a sample protocol goes from its address to the published list', async ({ page, door }) => {
  await connect(page)
  await button(page, 'Отправить').click()
  await answer(page, 'Не выбраны протоколы')
  await tick(page, 0)
  const number = await row(page, 0).locator('[col-id=prnum]').innerText()
  const protocol = row(page, new RegExp(`(?<!\\d)${number}`))
  await button(page, 'Обновить КЛАДР').click()
  await answer(page, 'получения КЛАДРа из ФГИС? (1 шт.)', 'Да')
  await answer(page, 'Информация была актуализирована')
  expect(await lastFields(door, `${server}/addresssave`)).toMatchObject({
    actual: '1',
    'id_code_oksm[id]': '643',
  })

  await button(page, 'Отправить').click()
  await answer(page, 'Нет скана протокола: 1 шт.', 'Продолжить')
  await answer(page, /Готово!\s*Успешно отправлено протоколов: 1 из 1/)
  expect(await lastFields(door, `${server}/protget`)).toMatchObject({ labid: '32' })
  await expect(protocol).toHaveCount(0)

  await tab(page, 'Черновики')
  await expect(row(page, 0)).toContainText(number)
  await tick(page, 0)
  await button(page, 'Отправить').click()
  await answer(page, 'Подписываем выбранные черновики во ФГИС? (1 шт.)', 'Да')
  await answer(page, 'Черновики отправлены')
  await expect(row(page, 0)).not.toContainText(number)
  await tab(page, 'Опубликованные')
  await expect(row(page, 0)).toContainText(number)
})

test('an address run counts addresses, runs once and tells a relay failure once', async ({ page, door }) => {
  const streets = gate()
  await door.reply(approved({ address: '1' }, { address: '1' }, { address: '2' }, { address: '3' }))
  let houseSearches = 0
  await watchRelay(page, async ({ url }) => {
    if (!url.includes('fiasHouse')) return undefined
    return (
      [{ status: 500, json: {} }, { status: 500, json: {} }, streets.passed][houseSearches++] ?? { json: {} }
    )
  })
  await connect(page)
  await tick(page, 0, 1, 2, 3)
  await button(page, 'Обновить КЛАДР').click()
  await expect(question(page)).toContainText('(3 шт.)')
  await page.keyboard.press('Escape')
  await button(page, 'Обновить КЛАДР').click()
  await answer(page, '(3 шт.)', 'Да')
  await answer(page, 'Внутренняя ошибка промежуточного сервера')
  await expect(toast(page, 'Обработка данных')).toContainText('Готово 2 из 3')
  expect(await lastFields(door, `${server}/addresssave`, 2)).toMatchObject({ id: '2', actual: '0' })

  await button(page, 'Обновить КЛАДР').click()
  await door.reply({ path: `${server}/addresssave`, body: refused })
  streets.release()
  await answer(page, /Обновлено адресов: 0 из 3.*Нет места/s)
  await expect(question(page)).toHaveCount(0)
  expect(await door.requests(`${server}/addressget`)).toHaveLength(3)

  await button(page, 'Обновить КЛАДР').click()
  await answer(page, '(3 шт.)', 'Да')
  await answer(page, /Обновлено адресов: 0 из 3.*не выдала список адресов/s)
})

test('publishing counts only stored protocols and unticks one that reached the registry', async ({
  page,
  door,
}) => {
  const last = gate()
  await door.reply(approved({ fgisadr: '0' }, { hasScanProt: '1' }, { hasScanProt: '1' }))
  const sent = await watchRelay(page, async ({ type, data }) => {
    if (type !== 'ScanProt') return undefined
    return data.id === 16 ? { json: { id: 'file' } } : last.passed
  })
  await connect(page)
  await tick(page, 0, 1, 2)
  await button(page, 'Отправить').click()
  await answer(page, /адресами:\s*Нет информации: 1 шт.\s*Нет скана протокола: 1 шт./, 'Отмена')
  await door.reply({ path: `${server}/saveid`, body: refused })
  await button(page, 'Отправить').click()
  await answer(page, 'Есть проблемы', 'Продолжить')
  await expect(toast(page, 'Выгрузка протоколов')).toContainText('Готово 2 из 3')
  await button(page, 'Отправить').click()
  await answer(page, 'Процедура публикации запущена')
  last.release()
  await expect(question(page).locator('.question-icon')).toHaveClass(/text-warning/)
  await answer(page, /протоколов: 1 из 3.*П-0: создан во ФГИС.*П-2: ФГИС не приняла скан/s)
  await expect(ticked(page)).toHaveText([/П-2/])

  const drafts = sent.filter(({ url }) => url.endsWith('/protocols'))
  expect(drafts).toHaveLength(2)
  expect(drafts[1]?.data.requisites).toMatchObject({ protocolScan: { id: 'file', link: null, name: ' ' } })
  const token = String((await door.requests(`${server}/saveid`))[0]?.headers.token)
  const withSession = sent.filter((request) => JSON.stringify(request).includes(token))
  expect(withSession.map(({ type }) => type)).toEqual(['ScanProt', 'ScanProt'])

  await tab(page, 'Черновики')
  const stored = await door.requests(`${server}/saveid`)
  const unrecorded = page.locator(`.ag-row[row-id="${stored[0]?.fields.fgisid}"] [col-id=addr]`)
  await row(page, 0).hover()
  await page.mouse.wheel(0, 100_000)
  await expect(unrecorded).toHaveText('-')
  await button(page, 'Связать протоколы с ФГИС по номеру и дате').click()
  await answer(page, 'по номеру и дате?', 'Да')
  // The registry's protocols go over page by page.
  await expect
    .poll(async () => (await door.requests(`${server}/getinfobyfid`)).length, { timeout: 30_000 })
    .toBe(2)
  await page.locator('.ag-row:visible').last().hover()
  await page.mouse.wheel(0, -100_000)
  await expect(unrecorded).toContainText(', д ')
})

test('a protocol whose post got no answer is unticked, named and not sent again unasked', async ({
  page,
  door,
}) => {
  await door.reply(approved({}, {}))
  const [last, statuses] = [gate(), [504, 400]]
  await watchRelay(page, ({ url }) => {
    if (!url.endsWith('/protocols')) return undefined
    const status = statuses.shift()
    return status ? { status, json: {} } : last.passed
  })
  await connect(page)
  await tick(page, 0, 1)
  await button(page, 'Отправить').click()
  await answer(page, 'Есть проблемы', 'Продолжить')
  await answer(page, 'Внутренняя ошибка')
  await answer(page, /0 из 2.*П-0: ответ не получен, отправка могла состояться.*П-1: ФГИС отклонила/s)
  await expect(ticked(page)).toHaveText([/П-1/])

  // This time the page is left before there is an answer.
  await button(page, 'Отправить').click()
  await answer(page, 'Есть проблемы', 'Продолжить')
  await expect.poll(async () => (await door.requests(`${server}/protget`)).length).toBe(3)
  await door.reply(approved({}, {}))
  page.once('dialog', (leaving) => leaving.accept())
  await page.reload()
  last.release()
  await enterKey(page, sampleKey)
  await expect(page.locator('.description')).toContainText('RA.RU.21ЛЭ01')
  await tick(page, 0, 1)
  await button(page, 'Отправить').click()
  await expect(question(page).getByRole('listitem')).toHaveText(['Протокол № П-0', 'Протокол № П-1'])
  await page.keyboard.press('Enter')
  await expect(question(page)).toHaveCount(0)
  expect(await door.requests(`${server}/protget`)).toHaveLength(3)
})

async function enter(page: Page, login: string) {
  const name = page.getByRole('textbox', { name: 'Логин' })
  await page.getByLabel('Пароль', { exact: true }).fill(login)
  if (await name.isVisible()) await name.fill(login)
  await button(page, 'Войти').click()
}

test('a run stops with the session, and the next user gets neither the connection nor the key', async ({
  page,
  door,
}) => {
  const sent = await watchRelay(page)
  await connect(page)
  await tab(page, 'Черновики')
  await tick(page, 0, 1, 2)
  await door.reply({ path: `${server}/waspublick`, status: 419, body: {} })
  await button(page, 'Отправить').click()
  await answer(page, '(3 шт.)', 'Да')
  await enter(page, 'admin')
  await answer(page, /0 из 3.*опубликован во ФГИС, но.*, Протокол № .*сеанс завершён/s)
  expect(sent.filter(({ url }) => url.endsWith('/send'))).toHaveLength(1)

  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => void window.ZURizi.post('system/like'))
  await enter(page, 'engineer')
  await answer(page, 'Нет доступа')
  await expect(connectButton(page)).toHaveText('Подключиться')
  await connectButton(page).click()
  await expect(page.locator('#QWindow').getByLabel('Ключ')).toHaveValue('')
})

test('after a lock no further draft is signed, for the server could not record it', async ({ page }) => {
  const first = gate()
  const sent = await watchRelay(page, async ({ url }) => {
    if (!url.endsWith('/send')) return undefined
    await first.passed
    return { json: {} }
  })
  await connect(page)
  await tab(page, 'Черновики')
  await tick(page, 0, 1)
  await button(page, 'Отправить').click()
  await answer(page, '(2 шт.)', 'Да')
  await page.evaluate(() => window.ZURizi.funcs.lock())
  first.release()
  await enter(page, 'admin')
  await answer(page, /не приняла черновик.*сеанс завершён/s)
  expect(sent.filter(({ url }) => url.endsWith('/send'))).toHaveLength(1)
})

test('without the laboratory or its address nothing is sent, and no run stays under way', async ({
  page,
  door,
}) => {
  let isKnown = false
  await watchRelay(page, ({ url }) => {
    if (url.includes('/companies/')) return { json: { addresses: [] } }
    return url.includes('/ral/') && !isKnown ? { json: { items: [] } } : undefined
  })
  await door.reply(approved({ hasScanProt: '1' }))
  await signIn(page, 'admin', route)
  await enterKey(page, sampleKey)
  await answer(page, 'во ФГИС не найдена')
  await expect(connectButton(page)).toHaveText('Отключено')
  isKnown = true
  await enterKey(page, sampleKey)
  await tick(page, 0)
  for (const _try of [1, 2]) {
    await button(page, 'Отправить').click()
    await answer(page, 'не указан адрес лаборатории')
  }
  expect(await door.requests(`${server}/protget`)).toEqual([])
})

test('a run goes on when its page is left, and a relay that is gone is told once', async ({ page, door }) => {
  await door.reply(approved({}, {}, {}))
  await door.reply({ path: `${server}/protget`, body: { res: {} }, times: 3 })
  const arrive = await holdReplies(page, `${server}/protget`)
  const company = page.waitForResponse((reply) => !!reply.request().postData()?.includes('/companies/'))
  await connect(page)
  await (await company).finished()
  await page.route('**/api.php', (call) => call.abort())
  await tick(page, 0, 1, 2)
  await button(page, 'Отправить').click()
  await answer(page, 'Есть проблемы', 'Продолжить')
  await open(page, '/registers/decree')
  await expect(connectButton(page)).toHaveCount(0)
  await arrive()
  await answer(page, /Ошибка\s*Промежуточный сервер недоступен/)
  await answer(page, 'Успешно отправлено протоколов: 0 из 3')
  await open(page, route)
  await expect(connectButton(page)).toHaveText('Отключено')
})

test('removing drafts: a refused one stays, an unrecorded one is named, sending waits', async ({
  page,
  door,
}) => {
  const last = gate()
  let deletions = 0
  await watchRelay(page, async ({ type }) => {
    if (type !== 'delete') return undefined
    return [undefined, { json: { ok: false } }, last.passed][deletions++]
  })
  await signIn(page, 'admin', route)
  await tab(page, 'Черновики')
  await expect(page.getByText('Черновики видны после подключения')).toBeVisible()
  await enterKey(page, sampleKey)
  await tick(page, 0, 1, 2)
  await expect(page.locator('#FGISdraftList')).toHaveClass(/grid-fitted/)
  const kept = await row(page, 1).locator('[col-id=prnum]').innerText()
  await door.reply({ path: `${server}/wasremove`, body: refused })
  await button(page, 'Удалить').click()
  await answer(page, 'Удалить выбранные черновики из ФГИС? (3 шт.)', 'Да')
  await expect(toast(page, 'Удаление черновиков')).toContainText(/Готово 2 из 3\.\s*100%/)
  await button(page, 'Отправить').click()
  last.release()
  await answer(page, /черновиков: 1 из 3.*на сервере это не записано.*ФГИС не удалила/s)
  await expect(question(page)).toHaveCount(0)
  await expect(ticked(page)).toHaveText([new RegExp(kept)])
  expect(await door.requests(`${server}/wasremove`)).toHaveLength(2)

  await door.reply({ path: `${server}/getinfobyfid`, body: refused })
  await button(page, 'Обновить данные').click()
  await answer(page, 'Нет места')
  await expect(row(page, 0)).toHaveCount(0)
  const loads = (await door.requests(list)).length
  await tab(page, 'К публикации')
  await lastFields(door, list, loads + 1)
})

test('staff and instruments are bound, and an import counts what the server took', async ({ page, door }) => {
  let lists: Answer = { json: [] }
  await watchRelay(page, ({ url }) => {
    if (url.includes('/companies/')) return { status: 500, json: { mess: 'Карточка недоступна' } }
    return url.startsWith('development/api') ? lists : undefined
  })
  await connect(page)
  await answer(page, 'Карточка недоступна')
  await tab(page, 'Настройки')
  const tile = (name: RegExp) => page.getByRole('button', { name }).click()
  await tile(/Сотрудники/)
  await answer(page, /Ошибка\s*Пользователи во ФГИС не найдены/)
  lists = { status: 404, json: {} }
  await tile(/Измерения синхронизация/)
  await answer(page, 'Не найден URL промежуточного сервера')
  await door.reply({ path: 'laboratory/fgis/staffinfo', status: 500, body: {} })
  await tile(/Сотрудники/)
  await answer(page, 'Повторите попытку позднее')
  await expect(dialog(page)).toHaveCount(0)

  lists = undefined
  await tile(/Сотрудники/)
  const select = dialog(page).locator('tr[data-id="2"]').getByRole('combobox')
  await expect(select).toBeVisible()
  expect(await door.requests('laboratory/fgis/staff')).toEqual([])
  await choose(select, 'Не указан')
  expect(await lastFields(door, 'laboratory/fgis/staff')).toMatchObject({
    user_2: '-1',
    'id_500002[id]': '500002',
  })
  await dialog(page).getByRole('button', { name: 'Закрыть' }).last().click()

  await tile(/Импорт из ФГИС/)
  await button(dialog(page), 'Импорт').click()
  await answer(page, 'Вы не выбрали ни одного СИ')
  await tile(/Импорт из ФГИС/)
  const box = (place: number) => dialog(page).locator('tbody tr').nth(place).getByRole('checkbox')
  for (const place of [0, 1, 3]) await box(place).check()
  await button(dialog(page), 'Импорт').click()
  await answer(page, /Импортировано СИ: 2 из 3.*уже есть в системе/s)
  await box(3).uncheck()
  await box(2).check()
  await button(dialog(page), 'Импорт').click()
  await answer(page, /Готово\s*Импорт завершен/)
  await expect(page.locator('#impsiprogbar')).toHaveText('Импорт завершен')
  expect(await lastFields(door, `${server}/importsi`, 4)).toMatchObject({
    alid: '21001',
    title: 'Дальномер лазерный ДЛ-60',
  })
})
