/*
 * Tests the telephone built into the page with two real ends: connect brings the page's phone
 * online, and dial gives a second page that acts as the caller. What one side does on its call
 * card is checked on the other side, through the caller's status line and through sound picked up
 * by hears. The sound comes from a fake microphone that beeps, so silence at a single instant
 * proves nothing and the checks are polled.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../korvim.ts'
import { button, choose, open, question } from '../locators.ts'
import { card, connect, dial, secret, withMicrophone } from './telephone.ts'

test.use(withMicrophone)

// Each test loads the client several times and listens to real sound.
test.slow()

/** Whether the page plays a sound during one of the fake microphone's beeps. */
const hears = (page: Page) =>
  page.evaluate(async () => {
    // Only a playing element fed by a stream counts; a ringing tone loaded from a file has no
    // srcObject and is passed over.
    const voice = [...document.querySelectorAll('audio')].find((audio) => audio.srcObject && !audio.paused)
    // Before the call is joined there is no such stream. Returning false lets the caller poll
    // again.
    if (!(voice?.srcObject instanceof MediaStream)) return false
    const context = new AudioContext()
    // At 48 kHz this many samples hold about 0.68 seconds. The buffer is read roughly every 0.1
    // seconds, so a beep that falls between two readings is still in the next one.
    const analyser = new AnalyserNode(context, { fftSize: 32768 })
    context.createMediaStreamSource(voice.srcObject).connect(analyser)
    const samples = new Float32Array(analyser.fftSize)
    // Listens for up to two seconds of audio time and stops at the first sample above 0.01, so
    // silence is the slow answer.
    while (context.currentTime < 2 && !samples.some((sample) => Math.abs(sample) > 0.01)) {
      await new Promise((next) => setTimeout(next, 100))
      analyser.getFloatTimeDomainData(samples)
    }
    // Polling calls this function repeatedly, and each call opens a context of its own that would
    // otherwise stay open.
    await context.close()
    return samples.some((sample) => Math.abs(sample) > 0.01)
  })

test('a call has sound both ways, is muted, held and transferred', async ({ page }) => {
  await connect(page)
  // After another window was opened and closed, this one rings again.
  const passing = await page.context().newPage()
  await passing.goto('/')
  await expect(button(passing, 'Телефон на связи')).toBeVisible()
  await passing.close()
  const caller = await dial(page)
  await button(card(page), 'Ответить').click()
  await expect(card(page)).toContainText('Звонок на 100')
  // Seconds from 01 to 09 show that the timer is running and not resting at 00:00.
  await expect(card(page).locator('.call-time')).toHaveText(/00:0[1-9]/)
  await expect.poll(() => hears(page)).toBe(true)
  await expect.poll(() => hears(caller)).toBe(true)
  await expect(page.locator('#ipTerminate')).toBeVisible()

  await button(card(page), 'Отключить звук').click()
  await expect.poll(() => hears(caller)).toBe(false)
  await button(card(page), 'Поставить на удержание').click()
  await expect(caller.getByRole('status')).toHaveText('На удержании')
  await button(card(page), 'Снять с удержания').click()
  await expect(caller.getByRole('status')).toHaveText('Идёт разговор')

  await button(card(page), 'Перевести звонок').click()
  // A number with a dash is refused in the dialog, and the call must go on undisturbed.
  await page.locator('#InpPhoneTransNumber').fill('1-2')
  await button(page, 'Переадресовать').click()
  await expect(page.locator('.question-problem')).toHaveText('Номер телефона для переадресации')
  await expect(caller.getByRole('status')).toHaveText('Идёт разговор')
  // Spaces are taken out while star and hash are kept, so '*5 5#' reaches the other side as
  // '*55#'.
  await page.locator('#InpPhoneTransNumber').fill('*5 5#')
  await button(page, 'Переадресовать').click()
  await expect(caller.getByLabel('Кому')).toHaveValue('*55#')
  await expect(card(page).or(page.locator('#ipTerminate'))).toHaveCount(0)
})

test('a second call has its own card, and each takes the microphone that is chosen', async ({ page }) => {
  await connect(page)
  // The handle keeps the array alive in the page, so labels added by later calls can be read at
  // the end. A plain evaluate would return a copy made before any call.
  const microphones = await page.evaluateHandle(() => {
    const used: string[] = []
    // The original function is kept before it is replaced, and bound, because it fails when called
    // without its mediaDevices object.
    const ask = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      const stream = await ask(constraints)
      used.push(...stream.getAudioTracks().map(({ label }) => label))
      return stream
    }
    return used
  })
  const first = await dial(page)
  await button(card(page), 'Ответить').click()
  await expect(first.getByRole('status')).toHaveText('Идёт разговор')
  await button(page, 'Телефон на связи').click()
  // The microphone is changed while the first call is running. The choice must apply to the next
  // call and leave this one alone.
  await choose(page.getByRole('combobox', { name: 'Микрофон' }), 'Input 2')
  await button(page, 'Телефон на связи').click()

  const second = await dial(page, { trunk: 'Вторая линия' })
  await button(card(page), 'Ответить').click()
  await expect(card(page).locator('.call-time')).toHaveCount(2)
  // Two calls must ask for a microphone exactly twice: the default one first, then the chosen one.
  expect(await microphones.jsonValue()).toEqual(['Fake Default Audio Input', 'Fake Audio Input 2'])
  await page.locator('#ipTerminate').click()
  await expect(second.getByRole('status')).not.toHaveText('Идёт разговор')
  // Ending one call must remove one card and leave the other conversation with its sound.
  await expect(card(page)).toHaveCount(1)
  await expect(first.getByRole('status')).toHaveText('Идёт разговор')
  await expect.poll(() => hears(page)).toBe(true)
})

test('a late announcement joins the card; a closed card rings on; a disconnected phone stays so', async ({
  page,
  door,
}) => {
  await connect(page)
  // The line name holds a tag, quotes and a bracket, so it breaks anything that treats it as
  // markup or puts it unescaped into a selector. It must be shown letter for letter.
  const trunk = `<b>'Линия' ]`
  // The call arrives without the server's announcement, so the card first has only the line to
  // show.
  const caller = await dial(page, { trunk, announced: false })
  await expect(card(page).locator('h4')).toHaveText(`от ${trunk}`)
  await door.push({
    cmd: 'atsAction',
    action: 'incoming_call',
    id: 7,
    phone: '100',
    cid: '+7 916 123-45-67',
    trunk,
    name: 'Иванов',
  })
  // A list with one pattern also demands exactly one card: the announcement must add the name to
  // the existing card and not open a second.
  await expect(card(page)).toHaveText([/Иванов.*Ответить/s])
  await button(card(page), 'Отклонить').click()
  await expect(caller.getByRole('status')).toHaveText('Вызов отклонён')

  await button(caller, 'Позвонить').click()
  // Closing the card is not a refusal: the tone plays on and the caller still sees the call going
  // out, until the caller hangs up.
  await button(card(page), 'Закрыть').click()
  await expect(page.locator('audio[src$="ringing.ogg"]')).toHaveJSProperty('paused', false)
  await expect(caller.getByRole('status')).toHaveText('Вызов')
  await button(caller, 'Положить трубку').click()
  await expect(page.locator('audio[src$="ringing.ogg"]')).toHaveCount(0)

  await button(page, 'Телефон на связи').click()
  await choose(page.getByRole('combobox', { name: 'Микрофон' }), 'Input 2')
  await page.getByLabel('Громкость звонка').fill('40')
  await button(page, 'Отключиться').click()
  await button(question(page), 'Да').click()
  await page.setViewportSize({ width: 390, height: 800 })
  await page.request.post('/outside/chat/connect', { form: {} })
  await page.reload()
  await button(page, 'Телефон отключён').click()
  // On a screen 390 pixels wide the settings must fit completely, with the volume and microphone
  // chosen before the reload.
  await expect(page.locator('#ipSettings')).toBeInViewport({ ratio: 1 })
  await expect(page.getByLabel('Громкость звонка')).toHaveValue('40')
  await expect(page.locator('#ipSettings [name=mic] :checked')).toContainText('Input 2')
  // Settings may be kept in the browser, but the telephone's secret must be in neither storage.
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain(secret)
  await button(page, 'Подключиться').click()
  await expect(button(page, 'Телефон на связи')).toBeVisible()

  // On a phone the bar has room for the chat, the telephone and the desk together.
  await open(page, '/maintenance/dispatcher')
  await expect(page.locator('#danger-request')).toBeVisible()
  await expect(page.locator('#chatter-new')).toBeVisible()
  await expect(button(page, 'Вид этого окна')).toBeInViewport({ ratio: 1 })
  expect((await page.locator('.header-search').boundingBox())!.width).toBeGreaterThan(30)
  // What is wider than its place covers the next button.
  await expect(page.locator('.morphsearch-input')).toHaveCSS('width', /^3\d/)
})
