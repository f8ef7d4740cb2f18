import { expect, signIn, test } from '../korvim.ts'
import { button, open, question } from '../locators.ts'
import {
  edit,
  input,
  line,
  openTab,
  prompt,
  route,
  sample,
  saves,
  settled,
  withRecord,
} from './page-helpers.ts'

test('typing is saved once, the newest text follows a slow save, and the caret stays', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.4')
  const before = (await saves(door)).length
  await door.reply({ path: edit, body: { ok: true }, delay: 2500 })
  const cell = input(page, 14, 'ab')
  await cell.pressSequentially('15,')
  await expect(page.locator('#savePData')).toHaveText('Запись...')
  const scrolled = await page.evaluate(() => scrollY)
  await page.keyboard.type('5')
  await page.keyboard.press('Home')
  await page.keyboard.type('2')
  await expect(page.locator('#savePData')).toBeHidden({ timeout: 15_000 })
  await page.keyboard.type('3')
  await expect(cell).toHaveValue('2315,5')
  expect(await page.evaluate(() => scrollY)).toBe(scrolled)
  expect((await saves(door)).slice(before, before + 2).map(({ caeit }) => caeit[14].ab)).toEqual([15, 215.5])
})

test('a save that fails stays in sight, stops a step and never reaches another protocol', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  await openTab(page, 'Таб.5')
  await door.reply({ path: edit, body: {}, times: 2 })
  await input(page, 1, 'z').fill('0,07')
  await expect(page.getByText('Изменения не записаны')).toBeVisible()
  await expect(question(page)).toHaveCount(0)
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Сервер не подтвердил запись')
  await button(question(page), 'ОК').click()
  await expect(prompt(page)).toHaveCount(0)
  await page.locator('#savePData').click()
  await expect(page.getByText('Изменения не записаны')).toBeHidden()

  await door.reply({ path: edit, body: { ok: true }, delay: 1500 })
  await input(page, 1, 'z').fill('0,08')
  await expect(page.locator('#savePData')).toHaveText('Запись...')
  await input(page, 1, 'z').fill('0,09')
  await open(page, route(sample.draft))
  await button(question(page), 'Покинуть станицу').click()
  await expect(line(page, 'pstat')).toHaveText('Черновик')
  await settled(page)
  const ofDraft = (await saves(door)).filter(({ id }) => id === sample.draft)
  expect(new Set(ofDraft.map(({ grounding }) => grounding[1].z))).toEqual(new Set([0]))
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
  await expect.poll(lastSaved).toEqual({ z: 0, c: 1 })

  await door.reply({ path: edit, status: 401, body: {} })
  await input(page, 2, 'zmo').fill('')
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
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
  await withRecord(page, { pdata: { later: { a: '1' }, tab6: { 1: { to: 'АП50', nt: '16', tr: '--' } } } })
  await open(page, route(sample.onApproval))
  await settled(page)
  await openTab(page, 'Таб.6')
  await expect(input(page, 1, 'to')).toHaveValue('АП50')
  await page.locator('#ChangeOverCurrTP').click()
  await page.clock.runFor(5000)
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Есть не сохраненные изменения')
  expect(await saves(door)).toEqual([])
  await button(question(page), 'Сохранить').click()
  await expect(prompt(page)).toContainText('Утверждаем?')
  const [saved] = await saves(door)
  expect(saved).toMatchObject({ later: { a: '1' }, overcurrent: { 3: { to: '' } }, tab6: saved.overcurrent })
  expect(saved).not.toHaveProperty('tab4')
})
