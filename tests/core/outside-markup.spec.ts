/*
 * Checks what becomes of markup that a server reply brings into a message of the client. Each test
 * hands its markup to showMessage, which has the door answer a request with an error and returns
 * the text of the question that appears. The tests then look at the resulting elements, at the
 * requests sent and at what a click does.
 */
import type { Page } from '@playwright/test'
import { type Door, expect, signIn, test } from '../korvim.ts'

async function showMessage(page: Page, door: Door, mess: string) {
  await signIn(page)
  // The reply must be arranged before the post below asks for it. That post is itself one request
  // to system/like, which the last test counts.
  await door.reply({ path: 'system/like', status: 400, body: { title: 'Сообщение', mess } })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  return page.locator('.question-text')
}

test('a message keeps its formatting, tables, links, classes and the marks of an answer', async ({
  page,
  door,
}) => {
  // The result is compared character by character, so this is written as a browser gives it back,
  // with the tbody that a parser would otherwise insert.
  const kept =
    '<p class="answerList own" style="color: red;">Меры: <span id="answerOne"><b>одна</b></span></p>' +
    '<table class="table"><tbody><tr><td colspan="2"><a href="#/registers" target="_blank">Журналы</a></td></tr></tbody></table>'
  const message = await showMessage(page, door, kept)
  expect(await message.locator('.outside-markup').innerHTML()).toBe(kept)
})

test('a page that a message opens can’t reach the client', async ({ page, context, door }) => {
  const address = 'http://outside.example/'
  // The route is set on the context because the link opens a new page, which routes of the first
  // page would not cover.
  await context.route(address, (route) => route.fulfill({ contentType: 'text/html', body: 'Чужая страница' }))
  // A named target matters here: for _blank browsers already withhold the opener by themselves.
  const message = await showMessage(page, door, `<a href="${address}" target="w">Подробнее</a>`)
  // Waiting starts before the click, or the event could pass unnoticed.
  const opened = context.waitForEvent('page')
  await message.getByRole('link').click()
  expect(await (await opened).evaluate(() => [window.opener, document.referrer])).toEqual([null, ''])
})

test('a message can neither forge a screen nor load a picture from outside', async ({ page, door }) => {
  // Listening starts before the message is shown, so requests made while it is drawn are caught as
  // well.
  const requested: string[] = []
  page.on('request', (request) => requested.push(request.url()))
  const message = await showMessage(
    page,
    door,
    `<div style="position:fixed;inset:0;margin:-300px;scale:9;background:red url(//spy.example/1)">Войдите
      <input type="password"><textarea></textarea><select></select><button>Войти</button></div>
    <div class="position-fixed top-0 start-0 vw-100 vh-100">раз</div><div class="loader-overlay">два</div>
    <a class="stretched-link" href="#/">три</a><dialog open>четыре</dialog>
    <img src="//spy.example/2" alt="пять"><img src="/favicon.svg" srcset="//spy.example/3 1x">
    <table background="//spy.example/4"><tr><td>шесть</td></tr></table><svg><image href="//spy.example/5"/></svg>`,
  )
  // An alt text is not part of an element's text, so finding "пять" shows that the outside picture
  // was replaced by its description.
  await expect(message).toContainText('пять')
  await expect(message.locator('input, textarea, select, button')).toHaveCount(0)
  // Evaluating needs exactly one match, so only the local picture is left. Once it is complete,
  // its srcset has been dealt with and the list of requests can be judged.
  await expect.poll(() => message.locator('img').evaluate((img: HTMLImageElement) => img.complete)).toBe(true)
  expect(requested.filter((url) => url.includes('spy'))).toEqual([])
  // Takes a point 5 pixels inside the corner of the title and of the body and asks which element
  // lies on top there. If it belongs to the message, the message has spread beyond its own place.
  const reachesOut = await message.evaluate((text) =>
    [document.getElementById('question-title')!, document.body].some((beside) => {
      const { x, y } = beside.getBoundingClientRect()
      return text.contains(document.elementFromPoint(x + 5, y + 5))
    }),
  )
  expect(reachesOut).toBe(false)
})

test("a message triggers none of the client's marks", async ({ page, door }) => {
  const message = await showMessage(
    page,
    door,
    `<ul class="nav-tabs"><li><a data-func="ZURizi.post" data-val="system/like" data-id="x">вкладка</a></li></ul>
    <a class="like" data-id="1">нравится</a> <a class="FDownload" data-url="system/like">скачать</a>
    <a class="dz-upload-btn">загрузить</a> <a class="dZonePreloadFiles">файлы</a> <a class="NightMode">ночь</a>
    <a id="nightmodeCtrlBtn">тьма</a> <a data-toggle="sidebar-collapsed">меню</a> <a class="setToday">дата</a>`,
  )
  await expect(message).toBeVisible()
  const state = () =>
    page.evaluate(() => [document.body.className, document.querySelector('.question-text')?.innerHTML])
  // The state is taken before pageInit, so a change made by the setup itself would show too. A
  // closed message would also differ, as its markup would be gone.
  const before = await state()
  await page.evaluate(() => window.ZURizi.pageInit())
  for (const link of await message.locator('a').all()) {
    await link.click()
    expect(await state()).toEqual(before)
  }
  // The one request is the post that brought the message; a link that acted on its system/like
  // would have added another.
  expect(await door.requests('system/like')).toHaveLength(1)
})
