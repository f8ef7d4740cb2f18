/*
 * Fills in the measurement tables of sample protocols and checks both what the fields show and
 * what is sent. Each test types through `input` and then polls the last entry of `saves`, because
 * the document is sent some time after the typing, without a click on a save button. The fields
 * show a decimal comma, while the sent document holds plain numbers.
 */
import { expect, signIn, test } from '../korvim.ts'
import { button, question, widthBeyond } from '../locators.ts'
import { input, openTab, route, sample, saves, settled } from './page-helpers.ts'

test('the phase-zero table computes from what was measured, and from nothing else', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', route(sample.draft))
  await openTab(page, 'Таб.6')
  const shown = (dt: string) => page.locator(`#list-tab-6 span[dt="${dt}"]`)
  await input(page, 1, 'az').fill('0,40')
  await expect(input(page, 1, 'av')).toHaveValue('')
  await expect(input(page, 1, 'ar')).toHaveValue('')
  await page.keyboard.press('Tab')
  await page.keyboard.type('220')
  // 220 / 0,40 = 550, worked out only once both fields are filled. With `az` alone, `av` and `ar`
  // stay empty.
  await expect(input(page, 1, 'ar')).toHaveValue('550')
  await expect(shown('tr')).toHaveText('--')
  await expect(page.locator('[data-verdict]')).toHaveCount(0)

  await input(page, 1, 'to').fill('ВА47-1')
  await page.getByRole('option', { name: 'ВА47-100' }).click()
  await expect(input(page, 1, 'tp')).toHaveValue('C')
  await expect(input(page, 1, 'nt')).toHaveValue('')
  await button(page, '50').click()
  await expect(shown('ar')).toHaveAttribute('data-verdict', 'failed')
  await input(page, 1, 'to').fill('3P')
  await page.getByRole('option', { name: 'C16' }).click()
  // 550 / 160 = 3.4375 is shown as 3,44, and 550 / 16 = 34.375 becomes the `tr` of 34.4 in the
  // save below. The same 550 failed while 50 was chosen.
  await expect(shown('emr')).toHaveText('3,44')
  await expect(shown('ar')).toHaveAttribute('data-verdict', 'passed')

  await input(page, 1, 'ar').selectText()
  await page.keyboard.type('50')
  // This empties the computed field by hand. `av` must keep its 220, and the save below still has
  // 550, worked out again from the other two.
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Tab')
  await expect(input(page, 1, 'av')).toHaveValue('220')
  await expect
    .poll(async () => (await saves(door)).at(-1)?.overcurrent[1])
    .toEqual({
      ...{ to: 'ВА47-29 3P C16', tp: 'C', nt: 16, min: 160, tr: 34.4, emr: 3.44, ch: 0 },
      ...{ az: 0.4, av: 220, ar: 550, bz: 0, bv: 0, br: 0, cz: 0, cv: 0, cr: 0 },
    })

  await page.locator('#ChangeOverCurrTP').click()
  await button(question(page), 'Сменить').click()
  await input(page, 1, 'az').pressSequentially('0,5 Ом')
  await expect(input(page, 1, 'az')).toHaveValue('0,5 ')
  await page.locator('#ChangeOverCurrTP').click()
  await expect(question(page)).toContainText('Здесь автомат?')
})

test('on a phone every table can be filled, and a typed 0 stands in nobody’s way', async ({ page, door }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await signIn(page, 'engineer', route(sample.inWork))
  await settled(page)
  const next = button(page, 'Следующая таблица')
  // Two clicks pass over two tables, and the loop then moves on by one before each fill.
  await next.click({ clickCount: 2 })
  for (const [did, dt] of [
    [1, 'np'],
    [17, 'c'],
    [1, 'cr'],
    [1, 'zms'],
  ] as const) {
    await next.click()
    await input(page, did, dt).fill('7')
    await expect(input(page, did, dt)).toHaveAttribute('inputmode', 'decimal')
    expect(await widthBeyond(page)).toBe(0)
  }

  await button(page, 'Тех.записи').click()
  await page.getByRole('menuitem', { name: 'Таб.5' }).click()
  await page.getByRole('searchbox', { name: 'Поиск требований' }).fill('ВВОДА провод')
  await expect(page.locator('#list-tab-5 tbody tr:visible')).toHaveCount(1)
  await input(page, 1, 'z').selectText()
  await page.keyboard.type('0')
  await page.keyboard.press('Tab')
  // The typed 0 is shown as an empty field but sent as `z: 0` with `ch: 1`, and the step still
  // gets as far as its question.
  await expect(input(page, 1, 'z')).toHaveValue('')
  await expect.poll(async () => (await saves(door)).at(-1)?.grounding[1]).toMatchObject({ z: 0, ch: 1 })
  await page.locator('#NextStatus').click()
  await expect(question(page)).toContainText('Протокол проверен?')
})
