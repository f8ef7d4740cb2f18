/*
 * Walks through news and tasks as a reader, an editor and an executor, checking both the page and
 * the fields it sends. Most steps run against the server's own samples, whose lengths are imported
 * so that the expected counts follow them. Where a test needs a particular record or page count,
 * it queues a reply before the action that asks for it.
 */
import { wallTexts } from '#server/modules/comments.ts'
import { sampleComments } from '#server/modules/tasks/samples.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { upload } from './upload.ts'

test('the feed pages, folds its pictures and keeps its tag; the wall grows', async ({ page, door }) => {
  await signIn(page, 'engineer', '/system/news')
  const first = page.locator('#NewsList .post').first()
  await expect(first.locator('.news-picture:visible img')).toHaveCount(6)
  await button(first, 'Показать все').click()
  await expect(first.locator('.news-picture:visible')).toHaveCount(8)
  await first.locator('.like').click()
  await expect(first.locator('.like')).toContainText('(1)')
  await expect(page.getByRole('link', { name: 'Редактировать' })).toHaveCount(0)

  await page.locator('#wallShowMore').click()
  await expect(page.locator('.wallDiv .post')).toHaveCount(wallTexts.length)
  await expect(page.locator('#wallShowMore')).toHaveCount(0)
  await page.locator('#addToWallBTN').click()
  await expect(page.locator('#addToWall [contenteditable=true]')).toBeVisible()
  await page.locator('#addToWall [contenteditable=true]').pressSequentially('Привет')
  await button(page, 'Опубликовать').click()
  await expect(page.locator('.wallDiv .post').first()).toContainText('Привет')

  // Null in place of an array has to read as an empty wall.
  await door.reply({ path: 'system/comments/list', body: { rows: null } })
  await page.reload()
  await expect(page.getByText('Записей пока нет')).toBeVisible()

  const rows = [{ id: 1, title: 'Чужая', text: '<b>Текст</b><img src=x onerror=alert(1)>' }]
  // Replies for one path are used in the order they were queued. With 5 rows a page, a count of 6
  // gives two pages for the click on the tag; the count of 5 then answers page 2, leaves a single
  // page, and the pager goes.
  await door.reply({ path: 'system/news/list', body: { rows, count: 6 } })
  await door.reply({ path: 'system/news/list', body: { rows, count: 5 } })
  await first.getByRole('link', { name: 'офис' }).click()
  await expect(page.locator('.pagination2 button')).toHaveText(['1', '2'])
  // The text keeps its markup, but the handler attribute from the reply must not reach the
  // document.
  await expect(page.locator('.post [onerror]')).toHaveCount(0)
  await button(page.locator('.pagination2'), '2').click()
  await expect(page.locator('.pagination2')).toHaveCount(0)
  // An exact comparison: the tag has to travel with the page number, or page 2 would come from the
  // unfiltered feed.
  expect(await lastFields(door, 'system/news/list')).toEqual({ page: '2', limit: '5', tag: 'офис' })
})

// Each case gives the end of the test's title, the label that must be visible, the stored fields
// and the fields expected on saving. In the first, an empty `pubdate` comes back as `whenpub` 0,
// `et` as both the mail and the telegram flag, and the keys of `accessUsers` as the list of ids.
// In the second, a filled `pubdate` gives `whenpub` 1, and without a notification date
// `notifications_time` is 0.
for (const [what, shown, stored, sent] of [
  [
    'its timed notification',
    'Дата уведомления',
    {
      pubdate: '',
      n_type: 'et',
      n_date: '2031-05-01 09:00:00',
      accesstype: 2,
      accessUsers: { 2: 'Соколов' },
    },
    {
      whenpub: '0',
      notifications_email: '1',
      notifications_telegram: '1',
      notifications_time: '1',
      notifications_date: expect.stringMatching(/^2031-05-01.09:00/),
      'accessUsers[]': '2',
    },
  ],
  [
    'its date, and a notification that goes out at once',
    'Дата публикации',
    { pubdate: '2031-05-01 09:00:00', n_type: 'e', n_date_t: null },
    { whenpub: '1', notifications_time: '0' },
  ],
] as const)
  test(`a stored news item keeps ${what}`, async ({ page, door }) => {
    const item = { id: 1, title: 'Праздники', text: '<p>Текст</p>', ...stored }
    await door.reply({ path: 'system/news/info', body: item, times: 2 })
    await signIn(page, 'admin', '/system/news/edit/1')
    // Saving before the record has arrived would send an empty form, so the text is awaited first.
    await expect(page.locator('[contenteditable=true]')).toHaveText('Текст')
    await expect(page.getByLabel(shown)).toBeVisible()
    await button(page, 'Сохранить').click()
    await expect(page).toHaveURL(/#\/system\/news$/)
    expect(await lastFields(door, 'system/news/edit')).toMatchObject(sent)
  })

test('an executor takes a task into work, discusses another and gives a new one', async ({ page, door }) => {
  await signIn(page, 'engineer', '/system/tasks/0')
  await row(page, 'Сдать приборы').click()
  // A list given to toContainText may skip buttons but must keep their order, so other buttons are
  // allowed here.
  await expect(page.locator('.header button')).toContainText(['Изменить', 'Взять в работу'])
  await expect(button(page, 'Приостановить')).toHaveCount(0)
  await button(page, 'Взять в работу').click()
  await button(question(page), 'Да').click()
  await expect(button(page, 'Задача выполнена')).toBeVisible()

  await open(page, '/system/tasks/2')
  const comments = page.locator('#comments_list .post')
  await page.locator('#show_more').click()
  // The locator is looked up anew at each use, so it also counts the comments that the button has
  // just added.
  await expect(comments).toHaveCount(sampleComments().length)
  await expect(page.locator('#show_more')).toHaveCount(0)
  await page.locator('#addTaskComment').click()
  await page.locator('#newComment [contenteditable=true]').pressSequentially('Готово')
  await button(page, 'Отправить').click()
  await expect(comments.first()).toContainText('Готово')

  await button(page, 'Изменить').click()
  // The stored title must be in the field before it is replaced, or the late record could
  // overwrite the new one.
  await expect(dialog(page).locator('[name=title]')).toHaveValue(/Оформить/)
  await dialog(page).locator('[name=title]').fill('Другое название')
  await button(dialog(page), 'Сохранить').click()
  await expect(page.locator('.header')).toContainText('Другое название')
  // Only the title was changed, yet the people of the task must go along with it. Repeated fields
  // are recorded as an array and a single one as a plain string, hence the two shapes.
  expect(await lastFields(door, 'system/tasks/edit')).toMatchObject({
    'executors[]': expect.arrayContaining(['3', '4']),
    'observed[]': '5',
  })

  await open(page, '/system/tasks')
  await page.getByTitle('Добавить задачу').click()
  await dialog(page).locator('[name=title]').fill('Позвонить заказчику')
  await dialog(page).locator('[name=deadline]').fill('2031-05-01T09:30')
  await choose(dialog(page).getByRole('combobox', { name: /^Исполнитель/ }), /Орлова/, 'Орлова')
  await button(dialog(page), 'Добавить').click()
  await expect(row(page, 0)).toContainText('Позвонить заказчику')
  await expect(row(page, 0)).toContainText('01.05.2031')
})

test('a new item is scheduled with its notification and brings its picture into the feed', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', '/system/news/edit/0')
  await page.getByLabel('Заголовок').fill('Субботник')
  await page.locator('[name=whenpub][value="1"]').check()
  await page.getByLabel('Дата публикации').fill('2031-05-01T09:00')
  await page.getByLabel('Уведомить по почте').check()
  // The notification takes over the publication date, so that date has to be filled in before the
  // box is ticked.
  await expect(page.getByLabel('Дата уведомления')).toHaveValue('2031-05-01T09:00')
  // A screenshot serves as the file because its bytes are a real PNG.
  await upload(page, page.locator('.dZonePreloadFiles button').first(), 'yard.png', await page.screenshot())
  expect(await lastFields(door, 'system/preloadfile')).toMatchObject({ miniMaxW: '200', thumbnail: 'true' })
  // The form refers to the uploaded file through this field; publishing before it exists would
  // lose the picture.
  await expect(page.locator('[name^=tmpFile]')).toBeAttached()
  await button(page, 'Опубликовать').click()
  await page.locator('.post', { hasText: 'Субботник' }).getByRole('img', { name: 'yard.png' }).click()
  await expect(dialog(page).getByRole('img', { name: 'yard.png' })).toBeVisible()
})
