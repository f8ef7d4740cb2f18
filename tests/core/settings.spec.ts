/*
 * Checks fields that save themselves as soon as they are changed, on two pages of settings and in
 * a form drawn by hand. On both pages loading and saving use the same path, so the first recorded
 * request is the load and the saves follow it. The tests play through the awkward moments of a
 * save: a refusal, an answer that is late or never comes, and a page that is left before its value
 * is sent. The last test does the same for a select whose value list arrives after its value.
 */
import { place, visitGallery } from '../gallery.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, lastFields, open } from '../locators.ts'

test('settings are filled silently and saved one by one', async ({ page, door }) => {
  const path = 'gallery/settings'
  const res = { openSI: { for: 10, name: 1 }, prefix: 'СИ-', weekdays: '10,30' }
  await door.reply({ path, body: { res } })
  await visitGallery(page, 'settings')
  await expect(page.getByLabel('Показывать приборы')).toBeChecked()
  await expect(page.getByRole('radio', { name: '10 дней' })).toBeChecked()
  const member = page.getByLabel('С названием')
  await expect(member).toBeChecked()
  // The one request is the load. Filling in the fields must not look like a change by the user, or
  // the settings would be saved back at once.
  expect(await door.requests(path)).toHaveLength(1)

  // A saved setting may bring hints, which are put into the elements with those ids as HTML. This
  // paragraph takes "sum"; "nowhere" has no element and must do no harm.
  await page.evaluate(() =>
    document.querySelector('.page')!.insertAdjacentHTML('beforeend', '<p id="sum"></p>'),
  )
  await door.reply({ path, body: { ok: true, hint: { sum: 'Приборов: <b>15</b>', nowhere: '' } } })
  await member.uncheck()
  await expect(page.getByTitle('Записано')).toBeVisible()
  await expect(page.locator('#sum b')).toHaveText('15')
  await expect(page.getByTitle('Записано')).toBeHidden()

  await door.reply({ path, body: { ok: false, mess: 'Слишком длинно' } })
  const prefix = page.getByLabel('Приставка номера')
  await prefix.fill('Лаборатория-')
  await prefix.press('Tab')
  await page.getByTitle('Слишком длинно').hover()
  await expect(page.getByRole('tooltip')).toHaveText('Слишком длинно')
  // A refused value stays in the field, so the user can correct it instead of typing it again.
  await expect(prefix).toHaveValue('Лаборатория-')

  await door.reply({ path, body: { ok: true }, times: 2 })
  // Both days are removed before any answer arrives. The first click leaves 30, sent as val[]; the
  // second leaves nothing, and that goes as an empty val, since an empty array would put no field
  // into the request. With the load, the checkbox and the prefix this makes five requests.
  const save = await holdReplies(page, path)
  await page.getByRole('button', { name: 'Убрать 10 дней' }).click()
  await page.getByRole('button', { name: 'Убрать 30 дней' }).click()
  await save()
  await expect.poll(() => door.requests(path)).toHaveLength(5)
  const sent = (await door.requests(path)).slice(1).map(({ fields }) => fields)
  expect(sent).toEqual([
    { save: 'true', name: 'openSI[name]', val: 'false' },
    { save: 'true', name: 'prefix', val: 'Лаборатория-' },
    { save: 'true', name: 'weekdays', 'val[]': '30' },
    { save: 'true', name: 'weekdays', val: '' },
  ])

  // The field isn't left before the page is, so the value has to be sent on the way out.
  await prefix.fill('И')
  await page.evaluate(() => {
    location.hash = '#/dashboard'
  })
  await expect.poll(async () => (await door.requests(path)).at(-1)?.fields.val).toBe('И')
})

test('a value that waits for a lost answer is sent in the end, also without its page', async ({
  page,
  door,
}) => {
  const path = 'gallery/settings'
  await door.reply({ path, body: { res: { prefix: 'СИ-' } } })
  // The clock is replaced before the page loads, so that its timers run on the fake time from the
  // start.
  await page.clock.install()
  await visitGallery(page, 'settings')
  const prefix = page.getByLabel('Приставка номера')
  await expect(prefix).toHaveValue('СИ-')
  // A handler that does nothing leaves the request without any answer, and it does so once. "А" is
  // lost this way, and "Б" has to wait behind it.
  await page.route(`**/${path}`, () => {}, { times: 1 })
  await door.reply({ path, body: { ok: true } })
  for (const value of ['А', 'Б']) {
    await prefix.fill(value)
    await prefix.press('Tab')
  }
  await open(page, '/dashboard')
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  // A minute is enough for the page to give up on "А". "Б" must then go out although its page has
  // been left.
  await page.clock.fastForward(60_000)
  expect((await lastFields(door, path, 2)).val).toBe('Б')
})

test('a refused choice of several holds the page', async ({ page, door }) => {
  const path = 'gallery/settings'
  await door.reply({ path, body: { res: { weekdays: '10,30' } } })
  await visitGallery(page, 'settings')
  // The choice without the 10 is refused, so it exists only on the page; leaving has to ask first.
  await door.reply({ path, body: { ok: false, mess: 'Нужны оба дня' } })
  await button(page, 'Убрать 10 дней').click()
  await expect(page.getByTitle('Нужны оба дня')).toBeVisible()
  await open(page, '/dashboard')
  await expect(button(page, 'Остаться')).toBeVisible()
})

test('settings that did not arrive can’t be changed, and a number out of bounds is not sent', async ({
  page,
  door,
}) => {
  const path = 'registers/risks/settings'
  await door.reply({ path, status: 500, body: { title: 'База занята' } })
  await signIn(page)
  await page.evaluate(() => {
    location.hash = '#/registers/risks'
  })
  await page.getByRole('tab', { name: 'Настройки' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('База занята')
  await page.keyboard.press('Escape')
  // Without the stored values the fields would show something that isn't set, so they can't be
  // used until a load succeeds.
  await expect(page.locator('.saved-fields')).toHaveAttribute('inert')

  await page.getByRole('button', { name: 'Повторить' }).click()
  const months = page.getByLabel('Пересматривать риски')
  // No reply is scripted for the second try, so the test just waits for some value to arrive.
  await expect(months).not.toHaveValue('')
  await months.fill('99')
  await months.press('Tab')
  await expect(page.getByTitle('Не больше 36')).toBeVisible()
  // The failed load and the repeated one; 99 is over the limit of 36 and never leaves the page.
  expect(await door.requests(path)).toHaveLength(2)
})

test('a select that was drawn and filled before the value lists came keeps its value', async ({
  page,
  door,
}) => {
  // The list called "units" has number 3, under which its values 5 and 6 are kept.
  const lists = { cat: { 3: { latname: 'units' } }, list: { 3: { 5: { pname: 'шт.' }, 6: { pname: 'кг' } } } }
  await door.reply({ path: 'system/crmlist', body: { ...lists, sets: {} }, times: 0 })
  const arrive = await holdReplies(page, 'system/crmlist')
  await visitGallery(page, 'forms')
  await place(
    page,
    `<form id="Card">
      <label>Единица <select name="unit" data-list-name="units"></select></label>
      <label>Тара <select name="box" data-list-name="units"></select></label>
      <label>Мера <select name="size" data-list-name="units"></select></label>
    </form>`,
  )
  const unit = page.getByLabel('Единица')
  // Three cases before the list is there: 6 is in it under another name, 9 isn't in it, and null
  // is no value. When the list arrives, 6 takes the name "кг" from it, 9 keeps the text it came
  // with and null stays empty.
  await page.evaluate(
    `ZURizi.setForm('Card', { unit: 6, unit_txt: 'килограмм', box: 9, box_txt: 'бухта', size: null })`,
  )
  await expect(unit).toHaveValue('килограмм')
  await arrive()
  await expect(unit).toHaveValue('кг')
  await expect(page.getByLabel('Тара')).toHaveValue('бухта')
  await expect(page.locator('[name=size]')).toHaveValue('')
  await unit.click()
  // The value 9 that another select holds on to must not turn up among the choices here.
  await expect(page.getByRole('option')).toHaveText(['шт.', 'кг'])
})
