/*
 * Tests the two inboxes beside the lift desk's requests: appeals, which become requests, join one
 * or are rejected, and replies of mechanics, which close a request or add a note to it. An entry
 * is opened from its row, settled in the dialog and then looked for in the lists again. Every test
 * starts at an opened desk, and the expected texts and ids come from the sample replies.
 */
import { sampleReplies } from '#server/modules/desks/requests/samples.ts'
import { numbered } from '#server/samples/records.ts'
import { expect, test } from '../korvim.ts'
import { button, dialog, lastFields, question, row } from '../locators.ts'
import { field, markup, nextNumber, openDesk, select, tab } from './desk.ts'

/** The mechanic's reply that begins like this. */
const sampleReply = (start: string) =>
  numbered(sampleReplies()).find(({ answer }) => answer.startsWith(start))!

test.beforeEach(({ page }) => openDesk(page))

test('an appeal becomes a request or joins one, and then leads to it', async ({ page, door }) => {
  const insert = 'maintenance/requests/us/insert'
  const form = dialog(page)
  await tab(page, 'Обращения').click()
  // Read before the appeal is accepted, as its row then leaves the list.
  const id = await row(page, 'Лифт дёргается').getAttribute('row-id')
  await row(page, 'Лифт дёргается').click()
  await button(form, 'Изменить').click()
  await field(form, 'complaint').fill('Рывки на 9 этаже')
  await button(form, 'Принять').click()
  await expect(form).toContainText(`Заявка № ${nextNumber}`)
  // `rid` '0' stands for a new request; the appeal accepted next joins an existing one and must
  // send another value.
  expect(await lastFields(door, insert)).toEqual({ id, rid: '0', complaint: 'Рывки на 9 этаже' })
  await page.keyboard.press('Escape')

  await row(page, 'повторно').click()
  await form.getByText('-в работе-').first().click()
  await button(form, 'Принять').click()
  await expect(row(page, 'повторно')).toHaveCount(0)
  await expect(form).toHaveCount(0)
  expect((await lastFields(door, insert, 2)).rid).not.toBe('0')

  await page.locator('#AllRequestsFromAPI').click()
  await row(page, 'Лифт дёргается').click()
  // Showing the history is remembered for the appeals alone. Read as a property, a missing key
  // gives undefined, where `getItem` would give null.
  expect(
    await page.evaluate(() => [localStorage['requests-us-history'], localStorage['requests-mc-history']]),
  ).toEqual(['1', undefined])
  await button(form, `Заявка №${nextNumber}`).click()
  await expect(field(form, 'complaint')).toHaveValue('Рывки на 9 этаже')
  await page.keyboard.press('Escape')
  await expect(form).toHaveCount(0)
})

test('a rejection needs four characters, and the appeal then shows as rejected', async ({ page, door }) => {
  const cancel = 'maintenance/requests/us/cancel'
  await tab(page, 'Обращения').click()
  await row(page, 'Лифт дёргается').click()
  await button(dialog(page), 'Отклонить').click()
  const reason = page.locator('#CancelRequest')
  // Three characters are one too few, so this reason is refused on the page; 'спам' has the four
  // that are needed.
  await reason.fill('нет')
  await reason.press('Enter')
  await expect(question(page)).toContainText('Укажите причину отмены')
  // An empty body does not confirm the rejection, so the dialog has to stay open with the reason
  // kept for another try.
  await door.reply({ path: cancel, body: {} })
  await reason.fill('спам')
  await reason.press('Enter')
  await expect(question(page)).toContainText('Обращение не отклонено')
  await reason.press('Enter')
  await expect(dialog(page)).toHaveCount(0)
  // Two requests for three attempts: the short reason was not sent.
  expect((await door.requests(cancel)).map(({ fields }) => fields.comment)).toEqual(['спам', 'спам'])

  await row(page, 'Лифт дёргается').click()
  await expect(dialog(page).locator('[data-request=num]')).toHaveText('Обращение отклонено')
  await expect(dialog(page).locator('.modal-body button, .modal-footer button')).toHaveText(['Закрыть'])
})

test('a finished job closes its request; any other reply keeps the note on the work', async ({
  page,
  door,
}) => {
  const edit = 'maintenance/requests/edit'
  const form = dialog(page)
  const replies = page.locator('.replies-count')
  const [finished, delayed] = [sampleReply('Неисправность устранена'), sampleReply('Нужна запчасть')]
  await tab(page, 'Ответы сотрудников').click()
  await expect(replies).toHaveText(/\d/)
  // `textContent` does not wait for a number to appear, hence the check before it.
  const count = Number(await replies.textContent())
  await row(page, finished.answer).click()
  await expect(select(form, 'stopcode')).toHaveValue('- Не указан -')
  // The server has saved it, but its answer is lost: the stored value is the user's own, not a colleague's.
  await page.route(`**/api/${edit}`, (route) => route.fetch().then(() => route.abort()), { times: 1 })
  await button(form, 'Сохранить').click()
  await button(question(page), 'ОК').click()
  await button(form, 'Сохранить').click()
  await expect(question(page)).toContainText('уже закрыта')
  await button(question(page), 'ОК').click()
  await button(form, 'Отменить').click()
  // This is the second attempt. It carries the same fields as the first, the mechanic's own words
  // being the answer of the closed request.
  expect(await lastFields(door, edit)).toMatchObject({
    id: String(finished.rid),
    mcid: String(finished.id),
    isClose: '1',
    answer: finished.answer,
  })
  await expect(replies).toHaveText(String(count - 1))
  for (const settled of [`#WorkingList [row-id="${finished.rid}"]`, `#fromStaff [row-id="${finished.id}"]`])
    await expect(page.locator(settled)).toHaveCount(0)

  // The reply is opened twice below, once to save it and once to ignore it, hence `times: 2`.
  await door.reply({
    path: 'maintenance/requests/mc/info',
    times: 2,
    body: {
      request: { id: delayed.rid, typecomplaint: 3, answer: 'Заказан контактор' },
      answer: { id: delayed.id, answer: markup },
    },
  })
  await door.reply({ path: edit, body: { id: delayed.rid } })
  await row(page, delayed.answer).click()
  await expect(form.locator('[data-answer=answer]')).toHaveText(markup)
  await button(form, 'Сохранить').click()
  // The third saving of this test, after the two for the finished job.
  const sent = await lastFields(door, edit, 3)
  // The request keeps its earlier answer, the mechanic's words go into `comments`, and without
  // `isClose` the request stays open.
  expect([sent.answer, sent.comments, sent.isClose]).toEqual(['Заказан контактор', markup, undefined])

  await row(page, delayed.answer).click()
  await expect(field(form, 'id')).toHaveValue(String(delayed.rid))
  await button(form, 'Игнорировать').click()
  await button(question(page), 'Да, игнорировать').click()
  await expect(row(page, delayed.answer)).toHaveCount(0)
  await expect(form).toHaveCount(0)
})
