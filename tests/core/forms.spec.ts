/*
 * Checks in a browser how forms are filled, what they send, and how they show the server's
 * verdict. Most tests put a small form into the gallery page or open one of its own, queue a reply
 * through `door`, submit, and then read both the page and the recorded fields. Replies are queued
 * before the submission that uses them, and several cases build on the values that the previous
 * one left in the form.
 */
import { addGalleryPage, place, visitGallery } from '../gallery.ts'
import { expect, holdReplies, test } from '../korvim.ts'
import { button, lastFields, open, question, typeQuickly } from '../locators.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

test('a form tells how its sending went and stays filled when it was refused', async ({ page, door }) => {
  await place(
    page,
    `<form class="api" id="Place" action="gallery/save">
      <div class="form-group"><label for="title">Название</label><input name="title" id="place-title"></div>
      <button>Сохранить</button>
    </form>`,
  )
  const title = page.locator('[name=title]')
  await title.fill('Лифт')
  // An empty `title` gives way to the default 'Выполнено', and the tags in `mess` must not show up
  // as text.
  await door.reply({ path: 'gallery/save', body: { ok: true, title: '', mess: 'Записан <b>лифт</b>' } })
  await title.press('Enter')
  await expect(page.locator('.notices-bottomRight')).toContainText('Записан лифт')
  await expect(page.locator('.notices-bottomRight')).toContainText('Выполнено')

  // Here the faulty field is given by the `id` of its input, inside `item`; the later 400 reply
  // gives its `name`, in `field`. Both have to lead to the same input.
  await door.reply({ path: 'gallery/save', body: { error: 1, item: { id: 'place-title', mess: 'Занято' } } })
  await title.press('Enter')
  await expect(question(page).getByRole('heading')).toHaveText('Ошибка')
  await expect(page.locator('.tmp-error')).toHaveText('Занято')
  await page.keyboard.press('Escape')
  await expect(title).toHaveValue('Лифт')

  await door.reply({ path: 'gallery/save', body: { ok: false } })
  await title.press('Enter')
  await expect(question(page)).toContainText('Сервер не принял данные')
  await page.keyboard.press('Escape')

  const body = { title: 'Проверьте поля', mess: 'Слишком коротко', field: 'title' }
  await door.reply({ path: 'gallery/save', status: 400, body })
  await title.press('Enter')
  await expect(question(page)).toContainText('Проверьте поля')
  await expect(page.locator('.tmp-error')).toHaveText('Слишком коротко')
  await expect(title).toHaveClass(/has-error/)
  // The label is matched by the field's name: its `for` is `title`, while the input's `id` is
  // `place-title`.
  await expect(page.locator('label[for=title]')).toHaveClass(/has-error/)
  await page.keyboard.press('Escape')
  await title.fill('Лифт ЛБ-1107')
  await expect(page.locator('.tmp-error, .has-error')).toHaveCount(0)
})

test('a rejected choice loses its mark once another one is made', async ({ page, door }) => {
  await door.reply({ path: 'gallery/instruments/info', body: { res: { tags: ['щуп', 'цех'] } } })
  // The last entry is a function, so that its locator acts after the form has been opened and
  // refused.
  const cases = [
    ['Добавить', 'samples/records/add', 'state', () => page.getByLabel('Частичка').check()],
    ['Прибор', 'gallery/instruments/edit', 'tags', () => page.getByLabel('Убрать щуп').click()],
  ] as const
  for (const [opener, path, field, choose] of cases) {
    await page.getByRole('button', { name: opener, exact: true }).click()
    await door.reply({ path, status: 400, body: { mess: 'Занято', field } })
    await page.getByRole('dialog').locator('.form-answers [type=submit]').click()
    await question(page).getByRole('button', { name: 'ОК' }).click()
    await expect(page.locator('.tmp-error')).toHaveText('Занято')
    await choose()
    await expect(page.locator('.tmp-error, .has-error')).toHaveCount(0)
    await page.getByRole('button', { name: 'Отменить' }).click()
  }
})

test('what a form sends', async ({ page, door }) => {
  await place(
    page,
    `<form class="api" action="gallery/save" data-clear="1" send-var="CustData">
      <input name="title" value="Лифт"><input type="hidden" name="id" value="5">
      <input type="checkbox" name="noTimeLimit" value="1" checked>
      <select class="select-picker" name="kinds" multiple><option selected>а</option><option selected>б</option></select>
    </form>
    <form class="api disabled" action="gallery/save"><input name="other"></form>`,
  )
  await door.reply({ path: 'gallery/save', body: { ok: true }, times: 0 })
  const save = await holdReplies(page, 'gallery/save')
  const title = page.locator('[name=title]')
  await page.locator('[name=other]').press('Enter')
  await title.press('Enter')
  await title.press('Enter')
  await save()
  // This is more than a native form reset, which would bring back 'Лифт' and leave the hidden `id`
  // at 5.
  await expect(title).toHaveValue('')
  await expect(page.locator('[name=id]')).toHaveValue('')
  await title.press('Enter')
  // Four presses of Enter make two requests: the disabled form sends nothing, and the second press
  // on the title falls while the first save is still held.
  await expect.poll(() => door.requests('gallery/save')).toHaveLength(2)

  const [first, second] = await door.requests('gallery/save')
  expect(first?.fields).toEqual({ title: 'Лифт', id: '5', noTimeLimit: '1', 'kinds[]': ['а', 'б'] })
  // The cleared checkbox and list drop out, as unchecked controls do. The checkbox must keep its
  // `value` of 1, or a later tick would send an empty string.
  expect(second?.fields).toEqual({ title: '', id: '' })
  await expect(page.locator('[name=noTimeLimit]')).toHaveValue('1')
})

test('what a deployment’s script names, calls and draws works before the first click', async ({
  page,
  door,
}) => {
  await addGalleryPage(page, 'script-drawn')
  // An init script runs from the next navigation on, ahead of the page's own scripts, hence the
  // reload after it.
  await page.addInitScript(() => {
    const replies: object[] = []
    Object.assign(window, {
      Basket: { place: { city: 'Химки' } },
      Shop: { replies, take: (reply: object) => replies.push(reply) },
    })
  })
  await page.reload()
  await expect(page.getByRole('button', { name: 'Добавить', exact: true })).toBeVisible()
  const values = await page.evaluate(() => {
    const { DaDataAdd, phone } = window.ZURizi.funcs
    return [DaDataAdd('г Химки'), phone.format('79161112233'), phone.link('79161112233')]
  })
  expect(values).toEqual(['г. Химки', '+7 916 111 2233', expect.stringContaining('href="tel:+79161112233"')])

  await open(page, '/gallery/script-drawn')
  await expect(page.locator('[name=country] option').first()).toHaveText('Россия')
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('Загрузить').click()
  await chooser
  await door.reply({ path: 'gallery/save', body: { ok: true } })
  await button(page, 'Отправить').click()
  await expect.poll(() => page.evaluate('Shop.replies')).toEqual([{ ok: true }])
  expect(await lastFields(door, 'gallery/save')).toEqual({
    'place[city]': 'Химки',
    country: '1',
    title: 'Лифт',
  })
})

test('a record fills a form by the kinds of its fields', async ({ page }) => {
  await place(
    page,
    `<form id="Card">
      <input name="title" value="прежнее"><input type="number" name="floors"><input type="date" name="day">
      <input type="time" name="time"><input type="month" name="month"><input type="checkbox" name="works" checked>
      <input type="radio" name="state" value="0"><input type="radio" name="state" value="1" checked>
      <select name="kind" class="select-picker"><option value="1">Первый</option></select>
      <select name="owner" class="select-picker"><option value="1">Первый</option></select>
      <select name="house" class="select-picker"></select><select name="lift" class="select-picker"></select>
      <select name="staff" class="select-picker" multiple></select>
      <b data-name="author"></b>
    </form>`,
  )
  const moment = '2024-03-05 10:15:00'
  const changes = await page.evaluate(async (moment) => {
    let changes = 0
    document.getElementById('Card')!.addEventListener('change', () => changes++)
    const { setForm } = window.ZURizi as unknown as { setForm: (id: string, record: object) => unknown }
    // Zero is treated by kind: the text field keeps its old value, the number field takes 0, the
    // checkbox is cleared and the radio with value 0 is chosen. `kind` and `house` get values
    // outside their options, so an option is added, labelled by `kind_txt` for 7 and by the value
    // itself for 12.
    await setForm('#Card', {
      title: 0,
      floors: 0,
      day: moment,
      time: moment,
      month: moment,
      works: 0,
      state: 0,
      kind: 7,
      kind_txt: 'Седьмой',
      owner: null,
      house: 12,
      lift: 0,
      staff: { 4: { title: 'Иванов' }, 5: 'Петров' },
      author: '<i>Орлова</i>',
    })
    return changes
  }, moment)
  // Filling by script must not look like a user's edit, so no `change` event may reach the form.
  expect(changes).toBe(0)
  const held = await page.evaluate(() => [...new FormData(document.querySelector<HTMLFormElement>('#Card')!)])
  // `works` is missing because it is unchecked. The same moment is cut to fit its input: the date,
  // `10:15`, or `2024-03`. `staff` has 5 before 4 although integer keys are walked in ascending
  // order, so the added options stand in reverse.
  expect(held).toEqual([
    ['title', 'прежнее'],
    ['floors', '0'],
    ['day', '2024-03-05'],
    ['time', '10:15'],
    ['month', '2024-03'],
    ['state', '0'],
    ['kind', '7'],
    ['owner', ''],
    ['house', '12'],
    ['lift', '0'],
    ['staff', '5'],
    ['staff', '4'],
  ])
  for (const [name, text] of Object.entries({ kind: 'Седьмой', house: '12', lift: '' }))
    await expect(page.locator(`[name=${name}] option:checked`)).toHaveText(text)
  await expect(page.locator('[data-name=author] i')).toHaveText('Орлова')
})

test('an input offers what the server knows', async ({ page, door }) => {
  await door.reply({ path: 'gallery/hint', body: [{ value: 'Мультиметр' }, { value: 'Мегаомметр' }] })
  await place(page, '<form tipurl="gallery/hint" dt="si"><input class="tips" name="title" kv="ru"></form>')
  const title = page.locator('[name=title]')
  await typeQuickly(title, 'м&т')
  await page.getByRole('option', { name: 'Мегаомметр' }).click()
  await expect(title).toHaveValue('Мегаомметр')
  const [asked] = await door.requests('gallery/hint')
  // `dt` comes from the form's attribute and `lg` from the input's `kv`. The `&` has to be encoded
  // to stay part of `q`.
  expect(asked).toMatchObject({
    query: { q: 'м&т' },
    fields: { tp: 'tip', dt: 'si', name: 'title', lg: 'ru' },
  })
})

test('tags, repeating rows and a month without the browser’s input are filled, changed and sent', async ({
  page,
  door,
}) => {
  await page.evaluate(() => {
    // Browsers report an input type they do not support as `text`, and this getter imitates that
    // for `month`. Spreading `own` keeps the native setter. The change has to be in place before
    // the form is opened.
    const own = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'type')!
    Object.defineProperty(HTMLInputElement.prototype, 'type', {
      ...own,
      get() {
        return own.get!.call(this).replace('month', 'text')
      },
    })
  })
  const spec = [
    { name: 'Ток', limit: 10 },
    { name: 'Напряжение', limit: 0, uid: 101, uid_txt: 'Орлова' },
  ]
  await door.reply({
    path: 'gallery/instruments/info',
    body: { res: { due: '2027-03-01', tags: ['щуп', 'цех'], spec } },
  })
  await door.reply({ path: 'gallery/instruments/edit', body: { ok: true } })
  await page.getByRole('button', { name: 'Прибор' }).click()
  await expect(page.getByLabel('Год')).toHaveValue('2027')
  await page.getByRole('combobox', { name: 'Поверка до' }).selectOption('Май')

  await page.getByRole('button', { name: 'Убрать щуп' }).click()
  // A comma and a line break both end a tag. ' новый ' is trimmed, the second 'цех' is dropped as
  // a duplicate, and 'недописанный' is still picked up on sending although nothing ended it.
  await page.getByLabel('Теги').pressSequentially(' новый ,цех\nнедописанный')

  await page.getByRole('button', { name: 'Удалить строку' }).first().click()
  await expect(page.getByLabel('Проверил')).toHaveValue('Орлова')
  await page.getByRole('button', { name: 'Добавить строку' }).click()
  await page.getByRole('button', { name: 'Добавить строку' }).click()
  // Typed without a locator, so this relies on the new row having the focus; the line break acts
  // as Enter and submits the form.
  await page.keyboard.type('Частота\n')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Rows are numbered afresh once the first is removed, so 'Напряжение' moves from index 1 to 0.
  // Its limit of 0 is sent as '0', not as blank. Two presses of the add button yield a single new
  // row in the request.
  expect((await door.requests('gallery/instruments/edit'))[0]?.fields).toEqual({
    id: '3',
    due: '2027-05',
    tags: 'цех,новый,недописанный',
    'spec[0][name]': 'Напряжение',
    'spec[0][limit]': '0',
    'spec[0][uid]': '101',
    'spec[1][name]': 'Частота',
    'spec[1][limit]': '',
  })
})

test('a select offers nothing while the field that it needs is empty', async ({ page, door }) => {
  await page.getByRole('button', { name: 'Заявка' }).click()
  await page.getByLabel('Договор').click()
  await expect(page.getByRole('listbox')).toHaveText('Сначала нужно указать заказчика')
  // The hint has to appear without a request, since there is no customer yet to ask about.
  expect(await door.requests('gallery/requests/helper')).toHaveLength(0)
})
