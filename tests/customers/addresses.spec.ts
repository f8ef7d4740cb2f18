/*
 * Drives the address register in a browser as the admin: adding addresses, with and without
 * register data, and opening address cards. Each test signs in first, acts through the page, then
 * checks what it shows; the adding tests also compare the fields that door recorded for the
 * server. door.reply prepares an answer for a path, and the last argument of lastFields is a count
 * of requests to that path.
 */
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, dialog, lastFields, open, question, row } from '../locators.ts'
import { input, menuItem, pick, submit } from './steps.ts'

test('an address counts once it names a house, and may get a unique text', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/kladr')
  await button(page, 'Добавить адрес').click()
  await pick(input(page, 'fulladdress'), 'Химки Молодёжная', /Молодёжная$/)
  await submit(page)
  // A street without a house leaves address empty in what is sent, and the question has to be
  // closed before the next try.
  expect(await lastFields(door, 'system/kladr/add')).toMatchObject({ address: '' })
  await button(question(page), 'ОК').click()
  await door.reply({ path: 'system/kladr/add', body: { ok: true } })
  await pick(input(page, 'fulladdress'), 'Химки Молодёжная д', ', д ')
  await submit(page)
  expect(await lastFields(door, 'system/kladr/add', 2)).toMatchObject({ 'address[qc_house]': '2' })
  // The second list request is the reload after the save. Without the wait the right click could
  // hit a row of the old list.
  await lastFields(door, 'system/kladr/list', 2)

  await cell(page, 0, 'full').click({ button: 'right' })
  await menuItem(page, 'Уникальный адрес').click()
  await input(page, 'uni_address').fill('Участок 7')
  await submit(page)
  await expect(cell(page, 0, 'uni_address_h').getByRole('img')).toHaveAccessibleName('Уникальный')
  expect(Object.keys(await lastFields(door, 'system/kladr/edit'))).toEqual(['id', 'uni_address'])
})

test('a house that the register lacks is typed part by part, each within the one before', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/kladr')
  await button(page, 'Добавить не зарегистрированный в ФИАС адрес').click()
  await pick(input(page, 'fulladdress'), 'Химки Молодёжная', /Молодёжная$/)
  await expect(input(page, 'region')).toHaveValue('Московская обл')
  await pick(input(page, 'city'), 'Подольск')
  await input(page, 'street').fill('ул')
  // An exact list of one: the typed prefix finds streets of Подольск, not of the Химки picked
  // before it.
  await expect(page.getByRole('option').filter({ visible: true })).toHaveText(['ул Кирова'])
  await input(page, 'street').press('Enter')
  await input(page, 'house').fill('200')
  await submit(page)
  await expect(dialog(page)).toBeHidden()
  await expect(cell(page, 0, 'full')).toHaveText('Московская обл, г Подольск, ул Кирова, д 200')

  // The record of a house in the same street has the street's codes.
  await button(page, 'Добавить не зарегистрированный в ФИАС адрес').click()
  await pick(input(page, 'fulladdress'), 'Химки Молодёжная д', ', д ')
  await input(page, 'house').fill('д 201')
  await submit(page)
  await expect(dialog(page)).toBeHidden()
  expect(await lastFields(door, 'system/kladr/add', 2)).toMatchObject({
    house: 'д 201',
    'address[region_with_type]': 'Московская обл',
  })
})

test('the card has a map only with both coordinates', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/kladr/1')
  await expect(page.locator('#MapKLADR .leaflet-marker-icon')).toHaveCount(1)
  await expect(row(page, 0)).toBeVisible()
  // Latitude alone, with no longitude, so the card must say that it has no coordinates and draw no
  // map.
  await door.reply({
    path: 'system/kladr/info',
    body: { res: { id: 2, full_address_street: 'ул Новая', geo_lat: '55.7' } },
  })
  await open(page, '/system/kladr/2')
  await expect(page.getByText('У адреса нет координат')).toBeVisible()
  await expect(page.locator('#MapKLADR')).toHaveCount(0)
  await open(page, '/system/kladr/99999')
  await expect(question(page)).toContainText('Адрес не найден')
})
