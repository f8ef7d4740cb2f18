/*
 * Opens forms of the gallery and checks their searching selects and the address field: what is
 * asked of the server, what the list shows and what the form finally sends. A reply with times: 0
 * keeps answering for as long as the test runs, and a single reply set later comes before it.
 * Counting the requests is as much a part of the checks as reading the options, since a
 * superfluous search would not show on the page.
 */
import { visitGallery } from '../gallery.ts'
import { expect, test } from '../korvim.ts'
import { typeQuickly } from '../locators.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

test('a select shows what the server finds, page by page', async ({ page, door }) => {
  // Titles and hints come with markup and entities. The list has to render them, while the field
  // must show the chosen title as plain text, "ООО «Лифт 7»".
  const items = Array.from({ length: 25 }, (_, place) => ({
    id: place + 1,
    title: `ООО <b>&laquo;Лифт ${place + 1}&raquo;</b>`,
    hint: '<i>ИНН</i>',
  }))
  await door.reply({ path: 'samples/records/helper', body: { items, total_count: 60 }, times: 0 })
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const asked = async () =>
    (await door.requests('samples/records/helper')).map(({ headers, fields }) => ({
      ...fields,
      out: headers.out,
    }))

  await page.getByLabel('Ответственный').click()
  await expect(page.getByRole('option')).toHaveCount(25)
  await typeQuickly(page.getByLabel('Ответственный'), '7701')
  // Opening the list made the first request, so four quick keystrokes may add just one more.
  await expect.poll(asked).toHaveLength(2)
  expect((await asked())[1]).toEqual({ q: '7701', page: '1', lim: '25', 'd[input]': 'respon', out: 'sel2' })
  await expect(page.getByRole('option')).toHaveCount(25)

  // Each page brings the same 25 items, so the list grows to 50 and then 75. With a total of 60
  // the third page is the last.
  for (const count of [50, 75]) {
    await page.getByRole('option').last().scrollIntoViewIfNeeded()
    await expect(page.getByRole('option')).toHaveCount(count)
  }
  // Scrolling to the end once more must ask for nothing: one opening, one search and two further
  // pages make the four requests counted below. The same title is now listed three times, hence
  // first().
  await page.getByRole('option').last().scrollIntoViewIfNeeded()
  const option = page.getByRole('option').filter({ hasText: 'ООО «Лифт 7»' }).first()
  await expect(option.locator('small i')).toHaveText('ИНН')
  await option.click()
  await expect(page.getByLabel('Ответственный')).toHaveValue('ООО «Лифт 7»')
  await page.getByLabel('Наименование документа').press('Enter')
  await expect(page.locator('#MWindow')).toBeHidden()
  expect(await asked()).toHaveLength(4)
  const [saved] = await door.requests('samples/records/add')
  expect([saved?.headers.out, saved?.fields.respon]).toEqual(['json', '7'])
})

test('a choice empties what depends on it and opens the next list; a refused list is not an empty one', async ({
  page,
  door,
}) => {
  const path = 'gallery/requests/helper'
  await door.reply({ path, body: { items: [{ id: 4, title: 'Четвёртый' }], total_count: 1 }, times: 0 })
  await page.getByRole('button', { name: 'Заявка' }).click()
  const [kind, client, contract] = ['Тип', 'Заказчик', 'Договор'].map((name) => page.getByLabel(name))
  const pick = (name: string) => page.getByRole('option', { name }).click()

  await kind!.click()
  // Nothing is clicked between the picks, because each choice opens the list of the next field.
  // The requests carry the choice before them: the type as 2 for the clients, then client 4 for
  // the contracts.
  await pick('Частичка')
  await pick('Четвёртый')
  await pick('Четвёртый')
  await expect(contract!).toHaveValue('Четвёртый')
  const asked = (await door.requests(path)).map(({ fields }) => fields)
  expect(asked[0]).toMatchObject({ 'd[input]': 'cidlist', 'd[tp]': '2' })
  expect(asked[1]).toMatchObject({ 'd[input]': 'aidlist', 'd[client]': '4' })

  // Another type makes the chosen client and contract void. The client's list opens again and is
  // closed with Escape, so that both fields can be seen empty.
  await kind!.click()
  await pick('Полное')
  await expect(page.getByRole('option', { name: 'Четвёртый' })).toBeVisible()
  await page.keyboard.press('Escape')
  for (const field of [client!, contract!]) await expect(field).toHaveValue('')

  await door.reply({ path, body: { ok: false, mess: 'Сбой поиска' } })
  await client!.click()
  await expect(page.getByText('Не удалось загрузить список')).toBeVisible()
})

test('a picked address is sent with the form until its text is changed', async ({ page, door }) => {
  await door.reply({ path: 'gallery/requests/add', body: { ok: true }, times: 0 })
  const address = page.getByLabel('Адрес установки')
  const send = async () => {
    await page.getByLabel('Подъезд').press('Enter')
    // The window closes once the form is accepted, so after this wait the last request is the one
    // just sent.
    await expect(page.locator('#MWindow')).toBeHidden()
    return (await door.requests('gallery/requests/add')).at(-1)?.fields ?? {}
  }
  const choose = async () => {
    await page.getByRole('button', { name: 'Заявка' }).click()
    await address.pressSequentially('Химки д')
    await page.getByRole('option').filter({ hasText: ', д ' }).first().click()
    await expect(page.getByLabel('Подъезд')).toBeFocused()
  }

  await choose()
  expect(await send()).toMatchObject({ 'dd-address[city]': 'Химки', 'dd-address[qc_house]': '2' })
  await choose()
  // The text no longer matches the picked address after this, so its parts must not go along.
  // Their absence is checked by key, as toMatchObject can't tell that a field is missing.
  await address.press('End')
  await address.pressSequentially(' корпус')
  expect(Object.keys(await send())).not.toContain('dd-address[city]')
})
