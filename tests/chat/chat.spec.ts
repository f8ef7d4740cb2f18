/*
 * Runs the operator's chat against a visitor who writes through the public endpoints or the public
 * page. Tests that must decide when a socket message arrives take over the sockets with
 * ownSockets, and they do so before signing in. Requests to the chat path are held, failed or read
 * back through the door fixture or a route, so that drafts, echoes and unread counts can be
 * checked at a chosen moment.
 */
import type { Page, Route, WebSocketRoute } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, lastFields, open, toast } from '../locators.ts'

const path = 'system/chatter'
const menu = (page: Page) => page.locator('#chatter-new')
const badge = (page: Page) => menu(page).locator('.badge')
const box = (page: Page, id: number) => page.locator(`.chatbox[data-uid="${id}"]`)
/**
 * Matches the messages of all open boxes, so the tests that use it keep one conversation on
 * screen.
 */
const texts = (page: Page) => page.locator('.message-box-holder p')

/**
 * Posts past the interface, so a message can arrive while the operator's page is locked or busy
 * with another box.
 */
const visitorWrites = (page: Page, id: number, text: string) =>
  page.request.post('/outside/chat/write', { form: { id, text } })

/**
 * Connecting comes before the sign-in, so the page finds a chat account when it loads. The badge
 * of 2 is the starting count that later numbers build on.
 */
async function startChat(page: Page, route = '/system') {
  await page.request.post('/outside/chat/connect', { form: {} })
  await signIn(page, 'admin', route)
  await expect(badge(page)).toHaveText('2')
}

async function openBox(page: Page, name: string) {
  // The child selector picks the button that opens the list, not the ones inside it. The name
  // matches by part and ignores case, so Тсж is enough.
  await menu(page).locator('> button').click()
  await menu(page).getByRole('button', { name }).click()
}

/** The test plays the chat server. */
async function ownSockets(page: Page) {
  const sockets: WebSocketRoute[] = []
  // Call this before the page connects, as sockets opened earlier are not routed. Nothing is
  // passed on to the real server, and the array keeps growing with each reconnection, so index 0
  // is the first socket.
  await page.routeWebSocket(/\/cable$/, (socket) => {
    sockets.push(socket)
    socket.send('{"type":"welcome"}')
  })
  return sockets
}

test('without a chat account there is no chat, and its page says so', async ({ page, door }) => {
  await signIn(page, 'engineer', '/system/chatter')
  await expect(page.getByText('Чат не подключён')).toBeVisible()
  await expect(menu(page)).toHaveCount(0)
  expect(await door.requests(path)).toEqual([])
})

test('a visitor writes and is answered', async ({ page, context, door }) => {
  await startChat(page)
  const site = await context.newPage()
  await site.goto('/outside/chat.html')
  await site.getByLabel('Моё имя').fill('<b>анна</b> ли-си')
  await site.getByLabel('Сообщение').fill('<img src=x> Есть кто?')
  await button(site, 'Отправить').click()

  await expect(badge(page)).toHaveText('3')
  await menu(page).hover()
  await expect(menu(page).getByText('У вас 3 новых сообщений')).toBeVisible()
  await openBox(page, '<b>анна</b> Ли Си')
  await expect(texts(page)).toHaveText(['<img src=x> Есть кто?'])
  // Filling without sending is what makes the operator see печатает; the send then clears it.
  await site.getByLabel('Сообщение').fill('Алло')
  await expect(page.locator('.chat-status')).toHaveText('печатает')
  await button(site, 'Отправить').click()
  await expect(page.locator('.chat-status')).toHaveText('')

  const input = box(page, 4).getByLabel('Сообщение')
  // The field is empty here, so this must send nothing; the exact list of messages below would
  // show a blank one.
  await input.press('Control+Enter')
  await input.fill('Да')
  await input.press('Enter')
  // Plain Enter breaks the line and Control+Enter sends. The second line is typed key by key
  // because fill would replace the first.
  await input.pressSequentially('слушаю')
  await input.press('Control+Enter')
  await expect(site.getByRole('listitem').last()).toContainText('слушаю')
  await expect(texts(page)).toHaveText(['<img src=x> Есть кто?', 'Алло', 'Да\nслушаю'])
  await expect(input).toHaveValue('')
  const echo = expect.stringMatching(/^[0-9a-f]{12}$/)
  expect(await lastFields(door, path)).toMatchObject({ api: 'send', id: '4', echo })

  await openBox(page, 'Гость 418')
  await button(box(page, 4), 'Свернуть').click()
  await expect(input).not.toBeInViewport()
  await openBox(page, 'Ли Си')
  // Choosing a minimised conversation from the menu restores its box and places it last, after the
  // one opened in between.
  await expect(page.locator('.chatbox').last()).toHaveAttribute('data-uid', '4')
  await expect(input).toBeInViewport()
  await button(box(page, 4), 'Закрыть').click()
  await expect(page.locator('.chatbox')).toHaveCount(1)
})

test('a failed send is marked and gives its text back beside newer typing', async ({ page, door }) => {
  await startChat(page)
  await openBox(page, 'Гость 418')
  await expect(texts(page)).toHaveCount(1)
  await door.reply({ path, status: 500, body: {} })
  // The failure is held back until newer text has been typed; the returned text must then go above
  // it, not over it.
  const refuse = await holdReplies(page, path)
  const input = box(page, 3).getByLabel('Сообщение')
  await input.fill('Работаем')
  await input.press('Control+Enter')
  await input.fill('Какой адрес?')
  await refuse()
  await expect(box(page, 3).getByText('Не отправлено')).toBeVisible()
  await expect(input).toHaveValue('Работаем\nКакой адрес?')
})

test('an answer that fails behind a closed box is told, and taken back if it has arrived', async ({
  page,
  door,
}) => {
  const sockets = await ownSockets(page)
  await startChat(page)
  await openBox(page, 'Гость 418')
  await expect(texts(page)).toHaveCount(1)
  const held: Route[] = []
  // The first request from now on is the send, and it is left hanging; later ones pass.
  // Registering this after the first message is drawn keeps the loading of the box from being
  // caught instead.
  await page.route(`**/${path}`, (route) => void (held.length ? route.continue() : held.push(route)))
  const input = box(page, 3).getByLabel('Сообщение')
  await input.fill('Работаем')
  await input.press('Control+Enter')
  // Taken from the message while it is still being sent, since the socket event below must carry
  // the same echo to be recognised.
  const echo_id = await page.locator('[data-delivery="sending"]').getAttribute('data-echo')
  await input.fill('Какой адрес?')
  await button(box(page, 3), 'Закрыть').click()
  await expect(box(page, 3)).toHaveCount(0)
  await held[0]!.abort()
  await expect(toast(page, 'не отправлено')).toContainText('Гость 418')
  await openBox(page, 'Не отправлено')
  await expect(input).toHaveValue('Работаем\nКакой адрес?')
  expect(await lastFields(door, path, 3)).toEqual({ api: 'messages', id: '3', mess: '5' })

  const data = { id: 8, conversation_id: 3, content: 'Работаем', message_type: 1, echo_id }
  // The send looked failed to the page, yet the message turns up with its echo. Its text therefore
  // leaves the draft, and the newer line stays.
  sockets[0]!.send(JSON.stringify({ message: { event: 'message.created', data } }))
  await expect(input).toHaveValue('Какой адрес?')
  await expect(texts(page)).toHaveText(['Вы работаете в Химках?', 'Работаем'])
})

test('a box without room waits as a button, and its messages are counted', async ({ page }) => {
  await startChat(page)
  for (const name of ['Тсж', 'Ольга', 'Гость']) await openBox(page, name)
  for (const id of [1, 2, 3]) await expect(box(page, id).getByLabel('Сообщение')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 390, height: 800 })
  await expect(page.locator('.chatbox:visible')).toHaveCount(1)
  // On the narrow screen one box is left, and this message is for a conversation without room. It
  // has to count as unread until its button is pressed.
  await visitorWrites(page, 2, 'Акты готовы?')
  await expect(badge(page)).toHaveText('1')
  await page
    .locator('#chatter-mini')
    .getByRole('button', { name: /Тсж.*Не прочитано/ })
    .click()
  await expect(box(page, 2).getByText('Акты готовы?')).toBeInViewport({ ratio: 1 })
})

test('the lock screen hides the chat and keeps an unsent answer', async ({ page }) => {
  await startChat(page)
  await openBox(page, 'Гость 418')
  await box(page, 3).getByLabel('Сообщение').fill('Черновик')
  await page.locator('.sidebar .fa-lock').click()
  await expect(page.locator('.chatbox')).toHaveCount(0)
  // Arrives while the boxes are gone, so after the unlock both the draft and this message must be
  // there.
  await visitorWrites(page, 3, 'Вы здесь?')
  await page.locator('[type=password]').fill('admin')
  await page.keyboard.press('Enter')
  await expect(box(page, 3).getByLabel('Сообщение')).toHaveValue('Черновик')
  await expect(texts(page)).toHaveText(['Вы работаете в Химках?', 'Вы здесь?'])
})

test('a late echo is not drawn again, and a lost socket is caught up with', async ({ page, door }) => {
  const sockets = await ownSockets(page)
  await startChat(page)
  await openBox(page, 'Гость 418')
  await expect(texts(page)).toHaveCount(1)
  await box(page, 3).getByLabel('Сообщение').fill('Работаем')
  await button(box(page, 3), 'Отправить').click()
  await expect(page.locator('[data-delivery="sent"]')).toBeVisible()
  const { echo } = await lastFields(door, path)
  const sender = { name: 'Оператор', thumbnail: 'data:image/svg+xml,x' }
  // The message is already marked as sent when its own echo comes. One name in the list proves
  // that it was matched and not added twice, though the sender's name is taken over.
  const data = { id: 8, conversation_id: 3, content: 'Работаем', message_type: 1, echo_id: echo, sender }
  sockets[0]!.send(JSON.stringify({ message: { event: 'message.created', data } }))
  await expect(page.locator('.staff b')).toHaveText(['Оператор'])
  await expect(page.locator('.staff img')).toHaveAttribute('src', /ava\.png$/)

  await sockets[0]!.close()
  // The played socket sends nothing but a welcome, so this text can reach the page only if it asks
  // for what it missed. The longer timeout leaves time for the reconnection.
  await visitorWrites(page, 3, 'Отлично')
  await expect(texts(page)).toHaveText(['Вы работаете в Химках?', 'Работаем', 'Отлично'], { timeout: 10_000 })
})

test('the full page shows the same conversations, and follows a long one', async ({ page }) => {
  await startChat(page)
  await openBox(page, 'Тсж Берёзовая Роща')
  await box(page, 2).getByLabel('Сообщение').fill('Черновик')
  await open(page, '/system/chatter')
  await page.getByRole('navigation', { name: 'Диалоги' }).getByText('Тсж Берёзовая Роща').click()
  await expect(page.locator('.chatbox')).toHaveCount(0)
  await expect(page.locator('.system')).toContainText('системное')
  await expect(page.getByLabel('Сообщение')).toHaveValue('Черновик')
  // Each message is awaited before the next, which keeps their order; together they outgrow the
  // view, so the last is visible only if the page scrolls along.
  for (let count = 1; count <= 15; count++) await visitorWrites(page, 2, `Вопрос ${count}`)
  await expect(page.locator('.chat-messages').getByText('Вопрос 15')).toBeInViewport()

  await open(page, '/system')
  await expect(box(page, 2).getByText('Вопрос 15')).toBeInViewport()
  await expect(page.locator('.page-content')).not.toHaveCSS('padding-left', '0px')
})
