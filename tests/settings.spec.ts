/*
 * Fills a settings form from a prepared reply, then changes it field by field and checks that each
 * change is sent alone. Loading and saving share one path, so replies are prepared just before the
 * action they answer, and requests are told apart by their order.
 */
import { visitGallery } from './gallery.ts'
import { expect, test } from './korvim.ts'

test('settings are filled silently and saved one by one', async ({ page, door }) => {
  const path = 'gallery/settings'
  const res = { openSI: { for: 10, name: 1 }, prefix: 'СИ-', weekdays: '10,30' }
  await door.reply({ path, body: { res } })
  await visitGallery(page, 'settings')
  await expect(page.getByLabel('Показывать приборы')).toBeChecked()
  await expect(page.getByLabel('10 дней')).toBeChecked()
  const member = page.getByLabel('С названием')
  await expect(member).toBeChecked()
  // Only the load itself: filling the fields must not be mistaken for changes and saved back.
  expect(await door.requests(path)).toHaveLength(1)

  await door.reply({ path, body: { ok: true } })
  await member.uncheck()
  await expect(page.getByTitle('Записано')).toBeVisible()
  await expect(page.getByTitle('Записано')).toBeHidden()

  await door.reply({ path, body: { ok: false, mess: 'Слишком длинно' } })
  const prefix = page.getByLabel('Приставка номера')
  await prefix.fill('Лаборатория-')
  await prefix.press('Tab')
  await expect(page.getByTitle('Слишком длинно')).toBeVisible()
  // A refused value stays in the field with the reason as its title, so the user can correct it.
  await expect(prefix).toHaveValue('Лаборатория-')

  // The first removal is answered late, so the second is made while it may still be under way.
  // From `10,30` the saves must be `30` and then nothing, in that order.
  await door.reply({ path, body: { ok: true }, delay: 300 })
  await door.reply({ path, body: { ok: true } })
  await page.getByRole('button', { name: 'Убрать 10 дней' }).click()
  await page.getByRole('button', { name: 'Убрать 30 дней' }).click()
  await expect.poll(() => door.requests(path)).toHaveLength(5)
  // Five requests are one load and four saves; `slice(1)` drops the load.
  const sent = (await door.requests(path)).slice(1).map(({ fields }) => fields)
  expect(sent).toEqual([
    { save: 'true', name: 'openSI[name]', val: 'false' },
    { save: 'true', name: 'prefix', val: 'Лаборатория-' },
    { save: 'true', name: 'weekdays', 'val[]': '30' },
    { save: 'true', name: 'weekdays', 'val[]': '' },
  ])
})
