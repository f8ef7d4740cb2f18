/*
 * Walks one sale through the browser: an offer is filled in and saved, downloaded as a PDF, turned
 * into a contract, and found again from the list of offers. Each stage starts from what the one
 * before left on screen, so the order is fixed. Values typed early are checked later: the price
 * must turn up in the contract, and the contract's number and date make the text of the link that
 * closes the circle.
 */
import { readFileSync } from 'node:fs'
import { pagesOf, textOfPage } from '#server/documents/pdf.ts'
import { parties } from '#server/outside/suggestions/parties.ts'
import { input, pick, submit } from '../customers/steps.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { roadTime } from './steps.ts'

test('a proposal becomes a document, a counterparty and a contract', async ({ page, door }) => {
  test.setTimeout(roadTime)
  // The first party has to carry `management`: the `!` silences the types only, and without it the
  // next line throws.
  const { value: name, data: party } = parties()[0]!
  const head = party.management!.name

  await signIn(page, 'admin', '/registers')
  await page.locator('.page-content').getByRole('link', { name: 'КП' }).click()
  await page.getByTitle('Добавить КП').click()
  await pick(page.locator('#OfferForm').getByLabel('Кому'), party.inn, name)
  await expect(page.locator('.CustInf')).toContainText(party.ogrn)
  await expect(page.getByLabel('ФИО')).toHaveValue(head)
  await expect(page.getByRole('option', { name: head }).first()).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByLabel('Фамилия')).toHaveValue(head.split(' ')[0]!)
  await choose(page.getByLabel('Услуга'), 'Обследование лифтов')
  await page.getByLabel('Количество').fill('3')
  await page.getByLabel('Цена').fill('1500.5')
  // 3 × 1500.5 = 4501.5, written here with a grouping space and a comma, while the PDF further
  // down has it plain, with a dot.
  await expect(page.locator('#OfferSum')).toHaveText('4 501,5')
  await expect(button(page, 'Добавить договор')).toHaveCount(0)
  // The double click stands for an impatient user; the request count below proves that only one
  // offer was added.
  await button(page, 'Сохранить').dblclick()
  await expect(page).toHaveURL(/registers\/offers\/[1-9]\d*$/)
  // `page.url()` reads once without waiting, so the id can be taken only after the address has
  // been seen to end in a number above zero.
  const id = page.url().split('/').at(-1)!
  expect(await door.requests('registers/offers/add')).toHaveLength(1)
  expect(await lastFields(door, 'registers/offers/add')).toMatchObject({
    'dd-compinf[inn]': party.inn,
    'dd-fio[surname]': head.split(' ')[0],
  })

  // Not awaited yet: the listener must exist before the click, or a quick download could go by
  // unnoticed.
  const downloading = page.waitForEvent('download')
  await button(page, 'PDF').click()
  const document = await downloading
  expect(document.suggestedFilename()).toBe(`КП ${id}.pdf`)
  expect(
    pagesOf(readFileSync(await document.path()))
      .map(textOfPage)
      .join(),
  ).toContain('4501.5 руб.')

  await button(page, 'Добавить договор').dblclick()
  await expect(question(page)).toContainText('Добавляем договор?')
  await button(question(page), 'Да').click()
  await expect(page).toHaveURL(/customers\/info\/\d+$/)
  await expect(page.locator('.header-title')).toContainText(name)
  await expect(input(page, 'price_sur')).toHaveValue('1500.5')
  await input(page, 'cnum').fill('77-КП')
  await input(page, 'dsing').fill('2025-03-01')
  await submit(page)
  await expect(page).toHaveURL(/customers\/contract\/\d+$/)
  const contract = page.url()
  // Going back must show the customer without opening a dialog again, and the address kept above
  // is compared once more at the end.
  await page.goBack()
  await expect(page.locator('.header-title')).toContainText(name)
  await expect(dialog(page)).toHaveCount(0)
  await page.goForward()

  await open(page, '/registers/offers')
  await row(page, 0).getByText(name).click()
  await page.getByRole('link', { name: '77-КП от 01.03.2025' }).click()
  await expect(page).toHaveURL(contract)
})
