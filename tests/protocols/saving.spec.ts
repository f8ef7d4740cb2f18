/*
 * Checks that typed values reach the server in the end, and that they neither overwrite nor lose
 * what another page has stored meanwhile. The tests delay, drop or replace answers to `edit`, then
 * read the order and content of what arrived through `saves`. Several chain promises, so that one
 * request goes on only after another page's answer; such a wait has to be set up before the action
 * that triggers it, or the event is missed. Awaiting `settled` first keeps the saves that a
 * freshly opened protocol makes by itself out of the counts.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, dialog, open, question } from '../locators.ts'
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
  store,
  withRecord,
} from './page-helpers.ts'

test('typing is saved once, the newest text follows a slow save, and the caret stays', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.4')
  // The protocol may have been saved while it was opening, so the two saves of this test are
  // counted from here.
  const before = (await saves(door)).length
  // The first save stays unanswered until `save()` is called, which leaves time to type on while
  // it is under way.
  const save = await holdReplies(page, edit, { times: 1 })
  const cell = input(page, 14, 'ab')
  const sent = page.waitForRequest(`**/${edit}`)
  await cell.pressSequentially('15,')
  await sent
  await expect(page.locator('#savePData')).toHaveText('Запись...')
  const scrolled = await page.evaluate(() => scrollY)
  await page.keyboard.type('5')
  // The caret goes to the start, so that the field reads 215,5. If the end of the save redrew the
  // field or moved the caret, the 3 typed later would not land right behind the 2 to give 2315,5.
  await page.keyboard.press('Home')
  await page.keyboard.type('2')
  await save()
  await expect(page.locator('#savePData')).toBeHidden({ timeout: 15_000 })
  await page.keyboard.type('3')
  await expect(cell).toHaveValue('2315,5')
  expect(await page.evaluate(() => scrollY)).toBe(scrolled)
  // The first save has 15, from the unfinished "15,", and the second has everything typed during
  // the wait, 215.5. The slice ends there because the later 2315.5 may or may not have been sent
  // by now.
  expect((await saves(door)).slice(before, before + 2).map(({ caeit }) => caeit[14].ab)).toEqual([15, 215.5])
})

test('a save that fails stays in sight, stops a step and never reaches another protocol', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  // An empty body doesn't confirm anything. The three replies serve the automatic save, the save
  // that the step asks for and the first click on `#savePData`; the second click gets a real
  // answer.
  await door.reply({ path: edit, body: {}, times: 3 })
  await input(page, 1, 'z').fill('0,07')
  await expect(page.getByText('Изменения не записаны')).toBeVisible()
  // A failed automatic save only shows its message in the page. The question opens when the user
  // asks for a step or clicks `#savePData` himself.
  await expect(question(page)).toHaveCount(0)
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Сервер не подтвердил запись')
  await button(question(page), 'ОК').click()
  await expect(prompt(page)).toHaveCount(0)
  await page.locator('#savePData').click()
  await expect(question(page)).toContainText('Сервер не подтвердил запись')
  await button(question(page), 'ОК').click()
  await page.locator('#savePData').click()
  await expect(page.getByText('Изменения не записаны')).toBeHidden()

  const save = await holdReplies(page, edit, { times: 1 })
  await input(page, 1, 'z').fill('0,08')
  await expect(page.locator('#savePData')).toHaveText('Запись...')
  // 0,08 is under way and 0,09 has not been sent when the user leaves. Neither value may end up in
  // the draft that is opened next.
  await input(page, 1, 'z').fill('0,09')
  await open(page, route(sample.draft))
  await button(question(page), 'Покинуть станицу').click()
  await expect(line(page, 'pstat')).toHaveText('Черновик')
  // The old protocol's answer is let through only when the draft is already shown, which is when
  // it could be taken for an answer about the draft.
  await save()
  await settled(page)
  const ofDraft = (await saves(door)).filter(({ id }) => id === sample.draft)
  // A set of exactly one 0 also demands that the draft was saved at least once. Without such a
  // save the set would be empty and the test would fail.
  expect(new Set(ofDraft.map(({ grounding }) => grounding[1].z))).toEqual(new Set([0]))
})

test('a save goes on until the server has it', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  // From here on the page's timers move only with `runFor`, so long waits between attempts cost no
  // real time.
  await page.clock.install()
  const [json, body] = [{ error: 1 }, '<h1>Вход в сеть</h1>']
  // One entry is used up by each request: no answer at all, error statuses with JSON, and a login
  // page in HTML, once even with status 200. None of them may count as saved. When the list is
  // empty, requests go through to the server.
  const failures = [
    'no answer',
    { status: 408, json },
    { body },
    { status: 403, body },
    { status: 503, json },
  ]
  await page.route(`**/${edit}`, async (request) => {
    const failure = failures.shift()
    if (failure !== 'no answer') await (failure ? request.fulfill(Object(failure)) : request.continue())
  })
  const secondsPassUntil = (left: number) =>
    expect(async () => {
      // `toPass` repeats this block, so the clock moves on second by second until the page has
      // made its next attempt. The length must be met exactly, so an attempt too many fails the
      // test as well.
      await page.clock.runFor(1000)
      expect(failures).toHaveLength(left)
    }).toPass()
  await input(page, 1, 'z').fill('0,07')
  await secondsPassUntil(4)
  // The last value is again the 0,07 of the request that was never answered. The page must not
  // conclude from the equal value that there is nothing left to send.
  for (const z of ['0,08', '0,09', '0,07']) {
    await input(page, 1, 'z').fill(z)
    await page.clock.runFor(2000)
  }
  // Together with the 6 seconds of the loop this makes 30 seconds without an answer, after which
  // the page has to report the failure and try again.
  await page.clock.runFor(24_000)
  await expect(page.getByText('Изменения не записаны')).toBeVisible()
  for (const left of [3, 2, 1, 0]) await secondsPassUntil(left)
  await page.clock.runFor(10_000)
  await expect.poll(async () => (await saves(door)).at(-1)?.grounding[1].z).toBe(0.07)
})

test('what was typed survives a lost connection and the lock screen', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'ТЗ')
  const lastSaved = async () => (await saves(door)).at(-1)?.techrec.zmo[2]
  await page.context().setOffline(true)
  await input(page, 2, 'zmo').fill('0')
  await expect(page.getByText('Нет связи с сервером: проверьте')).toBeVisible()
  await page.context().setOffline(false)
  // A typed 0 is stored as `z: 0`, while the field emptied further down is stored as `z: -1`. The
  // two must stay distinct, also when the save had to wait for the connection.
  await expect.poll(lastSaved).toEqual({ z: 0, c: 1 })

  await door.reply({ path: edit, status: 401, body: {} })
  await input(page, 2, 'zmo').fill('')
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  // Counted only after the password field has appeared, so the attempt refused with 401 is left
  // out. The list compared at the end has one element, which means that the login sends the
  // waiting change exactly once.
  const before = (await saves(door)).length
  await page.keyboard.press('Enter')
  await expect(input(page, 2, 'zmo')).toHaveValue('')
  await expect(page.locator('#savePData')).toBeHidden()
  expect((await saves(door)).slice(before)).toMatchObject([{ techrec: { zmo: { 2: { z: -1, c: 1 } } } }])
})

test('from approval on nothing is saved unasked; unknown and older keys survive a save', async ({
  page,
  door,
}) => {
  await signIn(page)
  await page.clock.install()
  // These fields replace the whole `pdata` of the protocol: one key that the page doesn't know,
  // and a table under its older name `tab6`.
  await withRecord(page, { pdata: { later: { a: '1' }, tab6: { 1: { to: 'АП50', nt: '16', tr: '--' } } } })
  await open(page, route(sample.onApproval))
  await settled(page)
  await openTab(page, 'Таб.6')
  await expect(input(page, 1, 'to')).toHaveValue('АП50')
  await page.locator('#ChangeOverCurrTP').click()
  await button(question(page), 'Сменить').click()
  // Five seconds would be enough for an automatic save, but none may have been sent when `saves`
  // is read below.
  await page.clock.runFor(5000)
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Есть не сохраненные изменения')
  expect(await saves(door)).toEqual([])
  await button(question(page), 'Сохранить').click()
  await expect(prompt(page)).toContainText('Утверждаем?')
  const [saved] = await saves(door)
  // The unknown `later` comes back unchanged, and the table is written under both names with the
  // same content. `tab4` was not in the record that was read, so it must not appear.
  expect(saved).toMatchObject({ later: { a: '1' }, overcurrent: { 3: { to: '' } }, tab6: saved.overcurrent })
  expect(saved).not.toHaveProperty('tab4')
})

test('nothing can be typed between the save and the step that follows it', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  const cell = input(page, 1, 'z')
  await page.route(`**/${edit}`, async (request) => {
    // Runs while the save is held in this handler. The 9 typed here has to be ignored, otherwise
    // the field would differ from what was saved and the step would confirm a value that the
    // server doesn't have.
    await expect(page.locator('.protocol')).toHaveAttribute('aria-busy', 'true')
    await cell.focus()
    await page.keyboard.type('9')
    await request.continue()
  })
  await cell.fill('0,07')
  await page.locator('#NextStatus').click()
  await expect(prompt(page)).toContainText('Протокол проверен?')
  await button(prompt(page), 'Да').click()
  await expect(line(page, 'pstat')).toHaveText('На утверждении')
  await expect(cell).toHaveValue('0,07')
  expect((await saves(door)).at(-1).grounding[1].z).toBe(0.07)
})

/** Makes the administrator the second tester of the engineer's protocol, and opens it for him. */
async function openForSecond(second: Page) {
  await signIn(second)
  const data = { id: sample.inWork, sip2: 1 }
  await second.evaluate(([path, data]) => window.ZURizi.post(path, { data }), [edit, data] as const)
  // Opened only after `sip2` was posted, so this page is meant to know from the start that the
  // protocol has two testers.
  await open(second, route(sample.inWork))
  await settled(second)
}

test('two testers fill one protocol, and nothing that either has typed gets lost unasked', async ({
  page,
  door,
  secondPage: second,
}) => {
  test.slow()
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openForSecond(second)

  await openTab(second, 'Таб.6')
  await input(second, 1, 'az').fill('0,77')
  await input(second, 1, 'to').fill('')
  await expect
    .poll(async () => (await saves(door)).at(-1)?.overcurrent[1])
    .toMatchObject({ az: 0.77, to: '' })
  await openTab(page, 'Таб.2')
  const mark = page.locator('#list-tab-2 tbody tr').nth(1).locator('input[value="3"]')
  await mark.click()
  await expect.poll(async () => Object.values((await saves(door)).at(-1).tab2)).toContain(3)
  // The first page was opened before these values were entered, yet its save has to carry them
  // along with its own mark.
  expect((await saves(door)).at(-1).overcurrent[1]).toMatchObject({ az: 0.77, to: '' })
  await expect(page.getByRole('tab')).toHaveText(['Основное', 'Таб.2', 'Таб.3', 'ТЗ', 'Акт'])

  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Укажите силовой автомат!')
  await button(question(page), 'ОК').click()
  // `input` looks only in the active pane, so this also shows that the refused step has moved the
  // page from Таб.2 to the table with the gap.
  await expect(input(page, 1, 'az')).toHaveValue('0,77')
  const isNamed = page.waitForResponse(`**/${edit}`)
  // The second page's next reading of the protocol waits until the first page's save is answered.
  // It therefore finds АП50 in the very field where its own user has typed ВА47, a real conflict.
  await second.route(`**/${protocols}/info`, (request) => isNamed.then(() => request.continue()), {
    times: 1,
  })
  await input(second, 1, 'to').fill('ВА47')
  await input(page, 1, 'to').fill('АП50')
  await expect(second.locator('.save-failure')).toContainText('Таб.6')
  // The conflict is only reported beside the table at first, so it doesn't interrupt typing. The
  // comparison of both values opens on a click.
  await expect(question(second)).toHaveCount(0)
  await second.locator('#savePData').click()
  await expect(question(second).getByRole('row', { name: 'Таб.6' })).toHaveText(/АП50\s*ВА47/)
  await button(question(second), 'Взять оттуда').click()
  await expect(input(second, 1, 'to')).toHaveValue('АП50')
  await openTab(second, 'Таб.2')
  // Taking the other value for one field must also have brought in the first tester's mark, which
  // was never in conflict.
  await expect(second.locator('#list-tab-2 tbody tr').nth(1).locator('input[value="3"]')).toBeChecked()
  expect((await saves(door)).at(-1).overcurrent[1].to).toBe('АП50')
})

test('a reading stays although the other tester sends what he had read before it', async ({
  page,
  door,
  secondPage: second,
}) => {
  await openForSecond(second)
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.2')
  await openTab(second, 'Таб.6')
  const first = await input(second, 1, 'az').inputValue()
  const fastSave = second.waitForResponse(`**/${edit}`)
  // The first page's save is composed before 0,77 is typed but reaches the server after it, and so
  // carries the old `az`.
  await page.route(`**/${edit}`, (request) => fastSave.then(() => request.continue()), { times: 1 })
  const slowSave = page.waitForRequest(`**/${edit}`)
  await page.locator('#list-tab-2 tbody tr').nth(1).locator('input[value="3"]').click()
  await slowSave
  await input(second, 1, 'az').fill('0,77')
  const isStored = async () => (await saves(door)).map(({ overcurrent }) => overcurrent[1].az === 0.77)
  // True is the second page's save, false the late one that puts the old value back, and the last
  // true the second page sending its reading again.
  await expect.poll(async () => (await isStored()).slice(-3)).toEqual([true, false, true])

  // The same for a first value that was typed and then restored.
  const { id, ...read } = (await saves(door)).at(-1)
  await input(second, 1, 'az').fill(first)
  await expect.poll(async () => (await isStored()).at(-1)).toBe(false)
  // The document stored next has the outdated `az` of 0.77 together with a new `bz`. The second
  // page has to accept the new reading and still insist on its restored `az`.
  Object.assign(read.overcurrent[1], { bz: 0.66 })
  await store(page, id, read)
  await expect(input(second, 1, 'bz')).toHaveValue('0,66')
  await expect.poll(async () => (await isStored()).slice(-2)).toEqual([true, false])
  await expect(input(second, 1, 'az')).toHaveValue(first)
  await expect(question(second)).toHaveCount(0)
})

test("instruments that come ticked are nobody's choice beside that of another page", async ({
  page,
  door,
  secondPage: second,
}) => {
  await signIn(page, 'engineer')
  await store(page, sample.inWork, { tab2: {} })
  const isChosen = second.waitForResponse(`**/${edit}`)
  // The first page gets its list of instruments only after a save of the second page was answered,
  // so its own preselection comes too late and must give way to the choice made there.
  await page.route('**/siplace', (request) => isChosen.then(() => request.continue()), { times: 1 })
  await open(page, route(sample.inWork))
  await openTab(page, 'Таб.2')
  await page.locator('#list-tab-2 input[value="3"]').first().click()
  // One save is the `store` above, so more than one means that the page has saved its mark while
  // the instruments were still missing.
  await expect.poll(async () => (await saves(door)).length).toBeGreaterThan(1)
  await signIn(second, 'admin', route(sample.inWork))
  await second.locator('#UseListSI input').first().uncheck()
  await openTab(page, 'Основное')
  await expect(page.locator('#UseListSI input').nth(1)).toBeChecked()
  await expect(page.locator('#UseListSI input').first()).not.toBeChecked()
})

test('a finding is corrected while another page adds one before it', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Акт')
  await page.locator('[name="act_rec_more"]').fill('a')
  await expect.poll(async () => (await saves(door)).at(-1)?.act.recomend.txt).toBe('a')
  const defects = page.locator('#ProtActDef tbody tr')
  await defects.first().click()
  await dialog(page).locator('[name="text"]').fill('Таблички нет')
  const { id, ...last } = (await saves(door)).at(-1)
  const added = { text: 'Износ каната', gost: 'п. 1', rid: 1, val: 0, fixdays: '10' }
  // The added finding goes to the front, so the one open in the dialog moves from index 0 to 1.
  // Writing it back by its old index would overwrite the new finding and leave the uncorrected
  // text.
  await store(page, id, { ...last, act: { ...last.act, def: [added, ...last.act.def] } })
  // Waits until the page has taken over the addition while the dialog is still open; otherwise the
  // correction could be written before there is anything to mix up.
  await expect(defects.last()).toContainText(added.text)
  await button(dialog(page), 'Записать').click()
  await expect
    .poll(async () => (await saves(door)).at(-1).act.def.map(({ text }: typeof added) => text))
    .toEqual(['Таблички нет', added.text])
})

test('with a second tester nothing is sent over a protocol that cannot be read or has gone on', async ({
  page,
  door,
}) => {
  await signIn(page)
  // `withRecord` also lays `sip2` over the successful replies below, and passes the 503 on as it
  // is.
  await withRecord(page, { sip2: 1 })
  await open(page, route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  const [info, id] = [`${protocols}/info`, sample.inWork]
  for (const [reply, reason] of [
    [{ status: 503 }, 'Сервер сейчас недоступен'],
    [{ body: { res: { id, gost: 1 } } }, 'Протокол начат заново'],
    [{ body: { res: { id, status: 9 } } }, 'Протокол уже в статусе «На утверждении»'],
  ] as const) {
    await door.reply({ path: info, body: {}, ...reply })
    // Each key press makes another change to save. The page reads the protocol first, and each of
    // the three replies has to hold the save back with its own reason.
    await input(page, 1, 'z').press('5')
    await expect(page.locator('.save-failure')).toContainText(reason)
  }
  expect(await saves(door)).toEqual([])
})

test('a save without an answer that arrives after a newer one takes nothing back', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  const lost = page.waitForRequest(`**/${edit}`)
  await page.route(`**/${edit}`, (request) => request.abort(), { times: 1 })
  await input(page, 1, 'z').fill('0,07')
  await expect(page.locator('.save-failure')).toBeVisible()
  await input(page, 1, 'z').fill('0,08')
  await expect(page.locator('#savePData')).toBeHidden()
  const late = new URLSearchParams((await lost).postData()!).get('pdata')!
  // Delivers the aborted save after all, as a slow network might. The server then has 0.07 again,
  // and the page must send its newer 0.08 once more.
  await store(page, sample.inWork, JSON.parse(late))
  await expect
    .poll(async () => (await saves(door)).slice(-3).map(({ grounding }) => grounding[1].z))
    .toEqual([0.08, 0.07, 0.08])

  // The lost save had this value too, but this one comes from another page.
  const { id, ...last } = (await saves(door)).at(-1)
  for (const [mark, z] of [
    [3, 0.05],
    [last.tab2[1], 0.06],
  ]) {
    // The current `grounding` is copied in, so the mark is the only thing that the other page
    // changes. In the second round the mark returns to its former value and must be accepted like
    // the 3 before it.
    const { grounding } = (await saves(door)).at(-1)
    await store(page, id, { ...last, grounding, tab2: { ...last.tab2, 1: mark } })
    await input(page, 1, 'z').fill(String(z))
    await expect
      .poll(async () => (await saves(door)).at(-1))
      .toMatchObject({ grounding: { 1: { z } }, tab2: { 1: mark } })
  }
})

test('arrow keys walk the requirements without changing a mark, and a search shows its first matches', async ({
  page,
}) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.2')
  const mark = (row: number, value: number) =>
    page.locator('#list-tab-2 tbody tr').nth(row).locator(`input[value="${value}"]`)
  await mark(1, 1).click()
  await mark(0, 1).click()
  // From value 1 in row 0, one step down and two to the right lead to value 3 in row 1. Only the
  // space bar marks; the first row keeps its 1.
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowRight', 'Space']) await page.keyboard.press(key)
  await expect(mark(0, 1)).toBeChecked()
  await expect(mark(1, 3)).toBeChecked()
  await expect(dialog(page)).toHaveCount(0)

  const rows = page.locator('#list-tab-2 tbody tr:visible')
  await rows.last().scrollIntoViewIfNeeded()
  // Makes sure that the first row is really out of sight, or the check after the search would
  // prove nothing.
  await expect(rows.first()).not.toBeInViewport()
  await page.getByPlaceholder('Поиск требований').pressSequentially('и')
  await expect(rows.first()).toBeInViewport()
})

test('a protocol that the user has left during a save does not come back', async ({ page, door }) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  await page.clock.install()
  const failed = page.getByText('Изменения не записаны').waitFor()
  const saving = page.waitForRequest(`**/${edit}`)
  // The save fails while the next page's code is on its way.
  const leaving = page.waitForRequest(/journal-.*\.js$/)
  // Only one request is held and aborted. A later attempt would reach the server and show up in
  // the last check.
  await page.route(`**/${edit}`, (request) => leaving.then(() => request.abort()), { times: 1 })
  // The journal's code waits for the failure message, and the failure waits for the request for
  // that code. The save thus fails after the user has agreed to leave, but before the next page
  // can replace this one.
  await page.route(/journal-.*\.js$/, (request) => failed.then(() => request.continue()))
  await input(page, 1, 'z').fill('0,31')
  await saving
  await open(page, '/laboratory/protocols')
  await expect(question(page)).toBeVisible()
  // The next automatic save is due, and waits for this one.
  await page.clock.runFor(1500)
  await button(question(page), 'Покинуть станицу').click()
  await expect(page.locator('#ProtocolsList')).toBeVisible()
  await open(page, route(sample.draft))
  await expect(line(page, 'pstat')).toHaveText('Черновик')
  expect((await saves(door)).filter(({ grounding }) => grounding[1].z === 0.31)).toEqual([])
})
