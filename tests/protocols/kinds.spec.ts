/*
 * Drives the protocol page in a browser and compares what it shows and saves with small, known
 * lists of requirements and finding templates. A test sets up the server's answers on the door,
 * opens a protocol, works through tabs and dialogs, and then looks at the stored pdata or at the
 * requests that were sent. Answers for the lists have to be in place before the page opens,
 * because it asks for them while it loads. The expected marks and findings follow from the ids in
 * the shared fixtures, so changing one of those changes the results of several tests.
 */
import type { Page } from '@playwright/test'
import { today } from '#server/authoring.ts'
import { type Door, expect, holdReplies, type SampleUser, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question } from '../locators.ts'
import { told } from './journal-helpers.ts'
import {
  edit,
  protocols,
  removeFinding,
  route,
  sample,
  saved,
  settled,
  store,
  withRecord,
} from './page-helpers.ts'

const ndlist = `${protocols}/mods/ndlist`
const siplace = 'dashboard/data/siplace'
const [periodic, partial] = [sample.draft, sample.draft + 10]

/**
 * The array order is not the display order: a periodic inspection shows 5, 12, 30 and leaves out
 * 20, which carries a status, while a partial one counts all four. The markup in title 5 has to
 * appear as plain text.
 */
const req = [
  { id: 30, title: 'Буфер закреплён' },
  { id: 5, title: 'Шахта <b>освещена</b>', n_rdoor: 1 },
  { id: 12, title: 'Двери шахты исправны' },
  { id: 20, title: 'Снятое требование', status: 1 },
]

/**
 * The rid of a template names the requirement it belongs to, and its id ends up as val in the act.
 * The value of crit picks the place: in the periodic test 5 lands in act.def, 9 in act.crit, and
 * the template with 0 is offered as a recommendation. The braces in the first text become an input
 * labelled with the part before the first colon.
 */
const non = {
  1: {
    id: 1,
    title: 'Лампы',
    txt: 'Не горят лампы: {Сколько:1:5} шт.',
    nlink: 'п.5.5',
    rid: 5,
    crit: 5,
    days: 30,
    visualelka: 4,
  },
  2: { id: 2, title: 'Замок', txt: 'Не работает замок', nlink: 'п.5.1', rid: 12, crit: 9 },
  3: { id: 3, title: 'Уборка', txt: 'Убрать мусор.', crit: 0 },
}

/**
 * Laid under the record of a test, so a field given there wins: status 9 replaces the 3. The date
 * matters to the instruments, since a dend of 2026-05-20 still counts as valid on that day and
 * 2026-05-19 does not.
 */
const header = {
  status: 3,
  rksid: 1,
  gost: 0,
  sip: 2,
  tdate: '2026-05-20',
  maindrive: 0,
  door: 1,
  temp: 20,
  hum: 50,
  pressure: 100,
}

interface Opening {
  who?: SampleUser
  /** Laid over a small periodic draft; without it the sample protocol opens. */
  record?: object
}

/**
 * Builds the record from three layers, the later ones winning: id and kind, then header, then the
 * test's own fields. The stub is registered before signIn, which already navigates to the
 * protocol. Even an empty record object switches from the sample to this draft.
 */
async function openProtocol(page: Page, id: number, { who = 'engineer', record }: Opening = {}) {
  const res = { id, ptp: 1, mname: 'per1', ...header, ...record }
  if (record) await withRecord(page, res, true)
  await signIn(page, who, route(id))
}

/**
 * With times at 0 the answer stays for repeated requests, such as a reload followed by another
 * choice of elements; a reply queued later for the same path is served ahead of it. Leaving out
 * nid gives a list whose document is unknown, and then nothing can be added to its templates.
 */
const smallLists = (door: Door, nid?: number) =>
  door.reply({ path: ndlist, body: { res: { req, non, nid } }, times: 0 })

const tab = (page: Page, id: string) => page.locator(`.prttabs [data-id="list-${id}"]`)

const mark = (page: Page, id: number, value: number) => page.locator(`[name="tab-2-${id}"][value="${value}"]`)

test('a periodic inspection: marks, a defect from a hint, the visual check and the act', async ({
  page,
  door,
}) => {
  await smallLists(door)
  // Entry 4 starts as true so that the lamp finding, whose visualelka is 4, can turn it to false
  // later. The key future is not touched by the steps here and has to come back in the save
  // unchanged.
  await openProtocol(page, periodic, { record: { pdata: { tab3: { 4: true }, future: [1] } } })
  await tab(page, 'tab-2').click()
  const rows = page.locator('.requirement-table tbody tr:visible')
  await expect(rows).toHaveText([/1.*Шахта <b>освещена<\/b>/s, /2.*Двери шахты/s, /3.*Буфер/s])
  // The search ignores case, extra spaces and word order: both words occur together just in
  // requirement 12, so one of the three rows is left.
  await page.getByPlaceholder('Поиск требований').fill(' ШАХТ  двери')
  await expect(rows).toHaveCount(1)
  await mark(page, 12, 1).click()
  await saved(door).toMatchObject({ tab2: { 5: null, 12: 1, 30: null }, future: [1] })
  await expect(mark(page, 12, 1)).toBeFocused()
  await page.getByPlaceholder('Поиск требований').clear()

  await mark(page, 30, 2).click()
  await button(dialog(page), 'Отменить').click()
  await expect(mark(page, 30, 2)).toBeChecked()

  await mark(page, 5, 2).click()
  await expect(page.getByRole('listbox').getByRole('option')).toHaveText(['Свой вариант', 'Лампы (п.5.5)'])
  await page.getByRole('listbox').getByText('Лампы').click()
  // Cancelling the question for the number leaves the template text unfinished, and the dialog
  // then refuses to save it.
  await button(page, 'Отмена').click()
  await button(dialog(page), 'Записать').click()
  await told(page, 'нужно заменить ХХХ')
  await choose(page.getByLabel('Шаблон:'), 'Свой вариант')
  await choose(page.getByLabel('Шаблон:'), 'Лампы')
  await page.getByRole('textbox', { name: 'Сколько' }).fill('7')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Несоответствие:')).toHaveValue('Не горят лампы: 7 шт.')
  await button(dialog(page), 'Записать').click()
  // Traced from template 1: the placeholder became 7, nlink became gost, days 30 became the string
  // 30, and val is the template's id.
  const defect = { text: 'Не горят лампы: 7 шт.', gost: 'п.5.5', fixdays: '30', rid: 5, val: 1 }
  await saved(door).toMatchObject({ act: { def: [defect] }, tab3: { 4: false }, visualelka: { 4: false } })

  await tab(page, 'tab-3').click()
  await page.locator('[name="tab-3-1"]').check()
  await tab(page, 'act').click()
  await button(page, 'Добавить нарушение').click()
  await page.getByRole('listbox').getByText('Замок').click()
  await button(dialog(page), 'Записать').click()
  await expect(page.locator('input[actres="1"]')).not.toBeChecked()
  // Removing the lamp finding sets the mark of requirement 5 to 1 and visual entry 4 back to true.
  // Result 1 of the act stays false, because the lock finding is still there.
  await removeFinding(page, 'Не горят лампы')
  await page.locator('button[actres="7"]').click()
  await button(page, 'Добавить заметку в акт').click()
  await page.getByLabel('Несоответствие:').fill('  Нет   схемы ')
  await button(dialog(page), 'Записать').click()
  await page.getByPlaceholder('Дополнительные рекомендации').pressSequentially('Срочно: ')
  await button(page, 'Добавить рекомендацию').click()
  await page.getByRole('listbox').getByText('Уборка').click()
  await button(dialog(page), 'Записать').click()
  await saved(door).toMatchObject({
    tab2: { 5: 1, 12: 2, 30: 2 },
    visualelka: { 1: true, 4: true },
    zmt: { 1: { text: 'Нет схемы', val: 0 } },
    act: {
      res: { 1: false, 6: null, 7: false },
      def: [],
      crit: [{ rid: 12, val: 2 }],
      recomend: { txt: 'Срочно: Убрать мусор.' },
    },
  })
})

test('a typed finding outlives refusals and the lock screen', async ({ page, door }) => {
  await smallLists(door)
  await openProtocol(page, periodic, { record: { status: 9 } })
  await tab(page, 'act').click()
  await expect(page.locator('#savePData')).toBeHidden()
  await button(page, 'Добавить дефект').click()
  const save = () => button(dialog(page), 'Записать').click()
  await page.getByLabel('Несоответствие:').fill('Трещина в буфере')
  await save()
  await told(page, 'Поле "Нормативный документ" не может быть пустым')
  // Typing goes to whatever has the focus, so this works because the refusal moved it to the empty
  // document field.
  await page.keyboard.type('п.4.2')
  await page.getByLabel('Дней на устранение:').fill('0')
  await save()
  await told(page, 'Не указано количество дней на устранение')
  await page.getByLabel('Дней на устранение:').fill('3')

  // Locking leaves the page for another address and the password brings it back. The following
  // save complains about the next missing value, so the text, the document and the days have
  // survived.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page).toHaveURL(/lock/)
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  await button(page, 'Войти').click()
  await save()
  await told(page, 'Не выбрано нарушение в таблице №2')
  await page.getByRole('listbox').getByText('п.3. Буфер закреплён').click()
  await save()
  await page.locator('#savePData').click()
  await saved(door).toMatchObject({
    tab2: { 30: 2 },
    act: { def: [{ text: 'Трещина в буфере', gost: 'п.4.2', fixdays: '3', rid: 30, val: 0 }] },
  })
})

test('an own text goes into the template once, and only into a known document', async ({ page, door }) => {
  // A val of 0 means the text comes from no template, and such a finding is the flagged one.
  const finding = { text: 'Свой текст', gost: 'п.1.1', fixdays: '5', rid: 12, val: 0 }
  const pdata = { tab2: { 12: 2 }, act: { def: [finding] } }
  const added = 'laboratory/nd/non/add'
  async function addChanged() {
    await tab(page, 'act').click()
    await page.locator('.is-flagged').click()
    await page.getByLabel('Несоответствие:').fill('Уточнённый текст')
    await button(dialog(page), 'В шаблон').click()
  }
  await door.reply({ path: ndlist, body: { res: { req, non } } })
  await openProtocol(page, periodic, { who: 'admin', record: { pdata, gost: 1 } })
  await settled(page)
  // Keeps the next save unanswered, so the finding is edited while a save is under way. The record
  // is replaced after the answer has been let through.
  const finishSave = await holdReplies(page, edit, { times: 1 })
  await tab(page, 'act').click()
  await page.locator('[name="act_rec_more"]').fill('Смазать')
  await addChanged()
  await told(page, 'неизвестен')
  await expect(page.getByLabel('Несоответствие:')).toHaveValue('Уточнённый текст')
  expect(await door.requests(added)).toEqual([])
  // Another finding has taken its place.
  await saved(door).toMatchObject({ act: { recomend: { txt: 'Смазать' } } })
  await finishSave()
  await store(page, periodic, { ...pdata, act: { def: [{ ...finding, text: 'Люфт' }] } })
  await expect(page.locator('.is-flagged')).toContainText('Люфт')
  // The open dialog still belongs to the old finding at this position, so its text must not be
  // written over the new one.
  await button(dialog(page), 'В шаблон').click()
  await told(page, 'Эта запись тем временем изменена')
  await button(dialog(page), 'Отменить').click()

  // The other family of the same set has lists of its own.
  await smallLists(door, 1)
  await expect(page.locator('#savePData')).toBeHidden()
  await withRecord(page, { ...header, id: sample.onApproval, mname: 'per1', status: 9, pdata }, true)
  // The template is added, but writing it into the act fails once. The second press has to repeat
  // just the failed half, which the single request to the add path proves.
  await door.reply({ path: `${protocols}/editactafteradd`, status: 500, body: {} })
  await open(page, route(sample.onApproval))
  await expect(page.locator('[nm=pstat]')).toHaveText('На утверждении')
  await addChanged()
  await told(page, 'Добавлено')
  await button(question(page), 'ОК').click()
  await button(dialog(page), 'В шаблон').click()
  await expect(page.getByLabel('Несоответствие:')).toBeHidden()
  const text = 'Уточнённый текст'
  expect((await door.requests(added)).map(({ fields }) => fields)).toEqual([
    { nid: '1', title: text, txt: text, nlink: 'п.1.1', crit: '5', rid: '12' },
  ])
  const { act } = JSON.parse(String((await lastFields(door, `${protocols}/editactafteradd`, 2)).pdata))
  expect(act.def[0].val).toBeGreaterThan(0)
  await expect(page.locator('.is-flagged')).toHaveCount(0)
})

test('a saved drive re-marks the requirements and changes the test in the act', async ({ page, door }) => {
  await door.reply({ path: ndlist, body: { res: { req: [{ id: 1, title: 'Тормоз', n_gid: 1 }] } } })
  await openProtocol(page, periodic)
  await page.locator('[nm=maindrive_txt]').click()
  await page.getByRole('listbox').getByText('Гидравлический').click()
  await button(dialog(page), 'Сохранить').click()
  await saved(door).toMatchObject({ tab2: { 1: 3 }, act: { res: { 6: null, 7: true } } })
  expect(await door.requests(ndlist)).toHaveLength(1)
})

test('only another value changes the marks, and it does so unasked', async ({ page, door }) => {
  await door.reply({
    path: ndlist,
    body: {
      res: {
        req: [
          { id: 1, title: 'Тормоз', n_gid: 1 },
          { id: 2, title: 'Канат' },
        ],
      },
    },
    times: 0,
  })
  // Chosen to differ from what a change of drive would set: a recalculation would show as marks 3
  // and 0 in place of 1 and 3.
  const pdata = { tab2: { 1: 1, 2: 3 }, act: { res: { 1: true, 6: true, 7: null } } }
  await openProtocol(page, periodic, { record: { ystart: 2010, pdata } })
  await saved(door).toHaveProperty('zmt')
  const sent = async (name: string) => (await door.requests(edit)).filter(({ fields }) => name in fields)
  await page.locator('[nm=ystart]').click()
  await page.locator('#LabProtInpVal').fill('2010')
  // The server answers with a string where the record holds a number. Both mean 2010, so the marks
  // have to stay as they are.
  await door.reply({ path: edit, body: { ok: true, upd: { ystart: '2010' } } })
  await page.keyboard.press('Enter')
  // The next empty field opens by itself.
  await expect(page.locator('#QWindow.show')).not.toContainText('Год установки')
  await page.keyboard.press('Escape')
  expect(await sent('ystart')).toHaveLength(1)
  await saved(door).toMatchObject(pdata)

  await page.locator('[nm=maindrive_txt]').click()
  await page.getByRole('listbox').getByText('Гидравлический').click()
  await button(dialog(page), 'Сохранить').click()
  await saved(door).toMatchObject({ tab2: { 1: 3, 2: 0 }, act: { res: { 6: null, 7: true } } })
})

test('a drive that changes while the tables are on their way reaches the document', async ({
  page,
  door,
}) => {
  await smallLists(door)
  // Holds back the script of the tables, so the drive changes while the page has nothing yet that
  // could react to it.
  const arrive = await holdReplies(page, /per1.*js/)
  const pdata = { act: { res: { 1: true, 6: true, 7: null } } }
  await openProtocol(page, periodic, { record: { pdata } })
  await page.locator('[nm=maindrive_txt]').click()
  await page.getByRole('listbox').getByText('Гидравлический').click()
  await button(dialog(page), 'Сохранить').click()
  await expect(page.locator('[nm=maindrive_txt]')).toContainText('Гидравлический')
  await arrive()
  await saved(door).toMatchObject({ act: { res: { 1: true, 6: null, 7: true } } })
})

test('without its requirements a protocol goes no further; an empty list keeps what is stored', async ({
  page,
  door,
}) => {
  const pdata = {
    tab2: { 12: 2 },
    act: { crit: { 1: { text: 'Трещина', gost: 'п.1.1', rid: '12', val: '0' } } },
  }
  const record = { status: 6, ptp: 2, mname: 'chast1', rksid: 2, wparams: ['1'], pdata }
  await door.reply({ path: ndlist, body: { res: { req } } })
  const list = await holdReplies(page, ndlist)
  await openProtocol(page, partial, { record })
  const next = () => page.locator('#NextStatus').click()
  await next()
  await told(page, 'Требования ещё загружаются')
  await list()
  await tab(page, 'act').click()
  const addFinding = async () => {
    await button(page, 'Добавить дефект').click()
    await expect(dialog(page).locator('[name=badFact2] option')).toHaveCount(1 + req.length)
    await button(dialog(page), 'Отменить').click()
  }
  await addFinding()

  await door.reply({ path: ndlist, status: 500 })
  await page.reload()
  await button(question(page), 'ОК').click()
  await next()
  await told(page, 'Не удалось загрузить требования')
  await door.reply({ path: ndlist, body: { res: { req } } })
  await tab(page, 'act').click()
  await addFinding()

  // An answer without req is an empty list, not a failure: the step goes on to its question, and
  // mark 12 and the stored finding are kept although no requirement backs them.
  await door.reply({ path: ndlist, body: { res: { non } } })
  await page.reload()
  await next()
  await expect(page.locator('#QWindow.show')).toContainText('Протокол проверен?')
  await button(page, 'Нет').click()
  await tab(page, 'tab-2').click()
  await expect(page.getByText('Список требований пуст')).toBeVisible()
  await saved(door).toMatchObject({ ...pdata, act: { ...pdata.act, recomend: { 1: true, 2: false } } })
})

test('instruments and missing fields stop the step to in work', async ({ page, door }) => {
  const instrument = (id: number, more = {}) => ({
    id,
    tp: id,
    invn: id,
    title: 'Омметр',
    dend: '2026-05-20',
    ...more,
  })
  const res = [
    instrument(1),
    instrument(2, { usetempmin: 5 }),
    instrument(3, { dend: '2026-05-19' }),
    instrument(5),
  ]
  await door.reply({ path: siplace, body: { count: 4, res } })
  // The temperature of 0 serves twice: it is below the limit of instrument 2, and the final check
  // lists it as not given. The 3 in rk_si is the number of instruments required.
  await openProtocol(page, periodic, { record: { temp: 0, rk_si: 3 } })
  async function step(text: string | RegExp) {
    await page.locator('#NextStatus').click()
    await button(page, 'Да').click()
    await told(page, text)
  }
  const box = (id: number) => page.locator(`[name=pribors][value="${id}"]`)
  await saved(door).toMatchObject({ pribors: { 1: true, 2: true, 3: false, 5: false } })
  await expect(page.locator('#UseListSI li')).toContainText([
    '1: Омметр',
    'Температура от 5 °С',
    'СРОК ПОВЕРКИ!',
    '5: Омметр',
  ])
  // Two are chosen in advance, one short of three. Adding 5 meets the number and brings up the ban
  // tied to instrument 2; swapping 2 for 3 keeps three and gets as far as the header fields.
  await step('Минимальное количество средств измерения: 3')
  await box(5).check()
  await step('ЗАПРЕЩЕНО')
  await box(2).uncheck()
  await box(3).check()
  await step(/Не указаны параметры:\s+Рег\/Зав №ТемператураТип лифта/)
})

test('an instrument that is placed elsewhere now stays chosen; the readings belong to the second tester', async ({
  page,
  door,
}) => {
  // The choice is stored as tab1 and has to survive the failed request and the repeat: ids 1 and
  // 20 are both checked at the end.
  await door.reply({ path: siplace, status: 500, body: {} })
  await openProtocol(page, periodic, {
    record: { status: 6, sip2: 7, tdate: today(), pdata: { tab1: { 1: true, 20: true } } },
  })
  await button(question(page), 'ОК').click()
  await button(page.locator('#UseListSI'), 'Повторить').click()
  await expect(page.locator('.instrument-separator + li input')).toBeChecked()
  await expect(page.locator('[name=pribors]:checked')).toHaveCount(2)
  await expect(tab(page, 'tab-3')).toBeVisible()
  await expect(tab(page, 'tab-4')).toHaveCount(0)
  await page.locator('#NextStatus').click()
  await told(page, 'Укажите силовой автомат!')
  await expect(tab(page, 'tab-6')).toHaveAttribute('aria-selected', 'true')
})

test('the draft of a partial inspection holds the requirements for its replaced elements alone', async ({
  page,
  door,
}) => {
  const finding = (rid: string) => ({ text: `Дефект ${rid}`, gost: 'п.1.1', rid, val: '0' })
  // No list here contains requirement 99. It shows when stored data is dropped: an empty list
  // keeps it, a filled one removes both the mark and the finding.
  const pdata = { tab2: { 12: 2, 99: 2 }, act: { crit: { 1: finding('12'), 2: finding('99') } } }
  await door.reply({ path: ndlist, body: { res: { req: [] } } })
  await openProtocol(page, partial, {
    record: { ptp: 2, mname: 'chast1', rksid: 2, wparams: ['1', '10'], pdata },
  })
  await tab(page, 'tab-2').click()
  await saved(door).toMatchObject({ ...pdata, act: { ...pdata.act, res: { 3: null, 4: null } } })
  expect(await lastFields(door, ndlist)).toEqual({ 'ndl[]': ['1', '10'], rksid: '2', gost: '0' })
  await expect(tab(page, 'tab-3')).toHaveCount(0)

  await smallLists(door)
  await page.reload()
  await mark(page, 30, 2).click()
  await saved(door).not.toHaveProperty(['tab2', '99'])
  await tab(page, 'act').click()
  await expect(page.locator('#ProtActList tbody tr')).toHaveText([/Дефект 12/])
  await removeFinding(page, 'Дефект 12')
  await expect(page.locator('[name=act_rec_2]')).toBeChecked()
  await button(page, 'Добавить дефект').click()
  await page.getByRole('listbox').getByText('Лампы').click()
  await button(dialog(page), 'Записать').click()
  await expect(page.locator('[name=act_rec_1]')).toBeChecked()

  await tab(page, 'main').click()
  await page.locator('[nm=wparams]').click()
  for (const name of ['КВШ', 'Буфер']) await button(dialog(page), `Убрать ${name}`).click()
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Сохранить').click()
  for (const name of ['КВШ', 'Буфер', 'Шкаф'])
    await choose(dialog(page).getByRole('combobox', { name: 'Что заменили' }), name)
  await button(dialog(page), 'Сохранить').click()
  await expect(tab(page, 'tab-3')).toBeVisible()
  expect((await lastFields(door, ndlist, 3))['ndl[]']).toEqual(['1', '7', '10'])
  // Mark 5 comes from the lamp finding, 12 fell back to 1 when its finding was removed, and 30 was
  // clicked by hand. The template text is stored with its braces here, unlike in the periodic
  // inspection.
  await saved(door).toMatchObject({
    tab2: { 5: 2, 12: 1, 20: 1, 30: 2 },
    act: { res: { 3: true, 4: null }, crit: { 1: { text: non[1].txt, rid: '5', val: '1' } } },
  })

  // Requirement 5 is gone from the new list, so its mark and its finding go with it and the
  // recommendation returns to 2.
  await door.reply({ path: ndlist, body: { res: { req: req.filter(({ id }) => id !== 5), non } } })
  await page.locator('[nm=wparams]').click()
  await page.getByRole('listbox').getByText('КВШ').click()
  await button(dialog(page), 'Сохранить').click()
  await saved(door).toMatchObject({ act: { crit: {}, recomend: { 1: false, 2: true } } })
  await saved(door).not.toHaveProperty(['tab2', '5'])
})

test('a table whose code does not arrive is named, and the others work', async ({ page }) => {
  await page.route(/visualelka/, (route) => route.abort())
  await openProtocol(page, periodic)
  await told(page, 'Не удалось загрузить модуль visualelka')
  await tab(page, 'tab-2').click()
  await expect(page.locator('.requirement-table tbody tr').first()).toBeVisible()
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Готовы к работе?')
})
