/*
 * Tests the panels of a page: their control buttons, moving them by the header, floating and full
 * screen. Results are read from the document itself, as the ids in a column or the bounding box of
 * a panel. The positions are exact pixels and rest on a window of 1280 by 800.
 */
import type { Page } from '@playwright/test'
import { visitGallery } from '../gallery.ts'
import { expect, test } from '../korvim.ts'

const control = (page: Page, panel: string, name: string) =>
  page.locator(`#${panel} .control-btn`).getByRole('button', { name })

/**
 * Reads only direct children, in document order, so a panel counts for a column once it has really
 * been moved into it.
 */
const panelsOf = (page: Page, column: string) =>
  page.locator(`#${column} > .panel`).evaluateAll((panels) => panels.map(({ id }) => id))

async function drag(page: Page, from: string, to: string) {
  await page.locator(from).hover({ position: { x: 40, y: 20 } })
  // Waits until no column lacks the sortable class. A button pressed before that would start no
  // drag.
  await expect(page.locator('.portlets:not(.is-sortable)')).toHaveCount(0)
  await page.mouse.down()
  const target = (await page.locator(to).boundingBox())!
  // The move is split into steps because dragging follows the mouse events on the way. The short
  // second move stays over the target before the button is released.
  await page.mouse.move(target.x + 40, target.y + 10, { steps: 8 })
  await page.mouse.move(target.x + 44, target.y + 14, { steps: 4 })
  await page.mouse.up()
}

test('every marked panel gets its controls once, its own ones first', async ({ page }) => {
  await visitGallery(page, 'shell-panels')
  // A second initialisation must not add the controls again; the exact list below would show
  // doubles.
  await page.evaluate(() => window.ZURizi.pageInit())
  const titles = await page
    .locator('#first .control-btn > *')
    .evaluateAll((controls) => controls.map((one) => one.getAttribute('title')))
  expect(titles).toEqual([
    'Обновить',
    'Открепить/Закрепить',
    'Во весь экран',
    'Свернуть/Развернуть',
    'Спрятать',
  ])

  await control(page, 'second', 'Свернуть/Развернуть').click()
  await expect(page.getByText('Содержимое панели second')).toBeHidden()
  await control(page, 'second', 'Свернуть/Развернуть').click()
  await expect(page.getByText('Содержимое панели second')).toBeVisible()

  await control(page, 'third', 'Спрятать').click()
  await expect(page.getByRole('alertdialog')).toContainText('Убрать эту панель?')
  await page.getByRole('button', { name: 'Да', exact: true }).click()
  // Hiding the only panel of a column removes the column as well. The left one stays, as it still
  // holds a panel.
  await expect(page.locator('#right')).toHaveCount(0)
  await control(page, 'second', 'Спрятать').click()
  await page.getByRole('button', { name: 'Да', exact: true }).click()
  await expect(page.locator('#second')).toHaveCount(0)
  await expect(page.locator('#first')).toBeVisible()
})

test('panels move between columns by their headers, and tell what they hold', async ({ page }) => {
  await visitGallery(page, 'shell-panels')
  await page.evaluate(() => {
    window.resizes = 0
    // Listens on the body rather than the window, so changes of the window size aren't counted.
    document.body.addEventListener('resize', () => {
      window.resizes = (window.resizes ?? 0) + 1
    })
  })
  // The drag is repeated until the panel has arrived. A failed try must not fire the event,
  // because the count below covers all tries and has to be 1.
  await expect(async () => {
    await drag(page, '#third .panel-header', '#first')
    expect(await panelsOf(page, 'left')).toContain('third')
  }).toPass()
  // A column emptied by dragging stays in the page, unlike one emptied by hiding, and can take the
  // next panel.
  expect(await panelsOf(page, 'right')).toEqual([])
  expect(await page.evaluate(() => window.resizes)).toBe(1)
  await drag(page, '#second .panel-header', '#right')
  expect(await panelsOf(page, 'right')).toEqual(['second'])
})

test('a panel floats over the page or fills the screen, and returns to its place', async ({ page }) => {
  await visitGallery(page, 'shell-panels')
  const panel = page.locator('#first')
  const place = (await panel.boundingBox())!
  await control(page, 'first', 'Открепить/Закрепить').click()
  await expect(panel).toHaveClass(/modal-panel/)
  await expect(control(page, 'first', 'Во весь экран')).toBeHidden()
  // Floating moves the panel 10 px to the left and 2 px down and leaves its size alone.
  expect(await panel.boundingBox()).toEqual({ ...place, x: place.x - 10, y: place.y + 2 })
  await control(page, 'first', 'Открепить/Закрепить').click()
  expect(await panel.boundingBox()).toEqual(place)

  await control(page, 'first', 'Во весь экран').click()
  await expect.poll(() => panel.boundingBox()).toEqual({ x: 0, y: 0, width: 1280, height: 800 })
  await control(page, 'first', 'Во весь экран').click()
  expect(await panel.boundingBox()).toEqual(place)
})

/**
 * Optional because only the dragging test sets the counter, which is why the listener starts from
 * 0 when it is undefined.
 */
declare global {
  interface Window {
    resizes?: number
  }
}
