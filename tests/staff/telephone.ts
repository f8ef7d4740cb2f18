/*
 * Prepares a browser and a page for telephone tests. The launch settings supply a fake microphone
 * and let sound start without a click; `connect` gives the administrator a number through the user
 * list, and `dial` places a call from a second page of the same context.
 */
import type { Page } from '@playwright/test'
import config from '../../playwright.config.ts'
import { expect, signIn } from '../korvim.ts'
import { button, cell, dialog, row } from '../locators.ts'

/**
 * A spec's `launchOptions` replace those of the config as a whole, so the usual ones are spread in
 * again, and `args` separately, because the new array would otherwise overwrite the old.
 */
const usual = config.use?.launchOptions

export const withMicrophone = {
  permissions: ['microphone'],
  launchOptions: {
    ...usual,
    args: [
      ...(usual?.args ?? []),
      '--use-fake-device-for-media-stream',
      '--allow-loopback-in-peer-connection',
      '--autoplay-policy=no-user-gesture-required',
    ],
  },
}

export const secret = 'tajna-101'
/**
 * A notice that is already closing does not match.
 */
export const card = (page: Page) => page.locator('.call-notice:not(.notice-closing)')

/** Gives the signed-in administrator the number 100 and waits until it is registered. */
export async function connect(page: Page) {
  await signIn(page, 'admin', '/system/users')
  await expect(row(page, 0)).toBeVisible()
  await expect(page.locator('#ipPhone')).toHaveCount(0)
  await page.locator('.list').getByRole('searchbox').fill('orlova@')
  await cell(page, 'orlova@', 'phone').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Виртуальная АТС' }).click()
  await expect(dialog(page).getByLabel('Внутренний номер')).toHaveValue('100')
  await dialog(page).getByLabel('Принимать звонки').check()
  await dialog(page).getByLabel('Пароль SIP').fill(secret)
  await button(dialog(page), 'Сохранить').click()
  await expect(dialog(page)).toHaveCount(0)
  await page.reload()
  await expect(button(page, 'Телефон на связи')).toBeVisible()
}

export async function dial(page: Page, { trunk = 'Диспетчерская', announced = true } = {}) {
  // Microphone permission belongs to the context, so the new page has it too. It stays open and is
  // handed to the test.
  const caller = await page.context().newPage()
  await caller.goto('/outside/telephone.html')
  await caller.getByLabel('Линия').fill(trunk)
  await caller.getByLabel('Сервер тоже').setChecked(announced)
  await button(caller, 'Позвонить').click()
  await page.bringToFront()
  return caller
}
