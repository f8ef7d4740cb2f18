/*
 * Pins down how `relayFailure` turns a status and the relay's own message into a text, a decision
 * to disconnect and a mark for requests of unknown outcome.
 */
import { expect, test } from '@playwright/test'
import { relayFailure } from './failure.ts'

test('the status of a failed request says what is told and whether the connection ends', () => {
  // The text is a pattern that may match a part of the message; `^$` demands an empty one.
  const cases: [status: number, mess: string | undefined, text: string, disconnects: boolean][] = [
    [502, undefined, 'Внутренняя ошибка', false],
    [500, 'Реестр занят', 'Реестр занят', false],
    [401, undefined, 'Обновите ключ', true],
    [401, 'Ключ отозван', 'Ключ отозван', true],
    [403, undefined, 'к промежуточному серверу запрещен', true],
    [404, undefined, 'Не найден URL', false],
    [400, undefined, '^$', false],
    [200, undefined, 'Нет соединения', true],
    [0, undefined, 'не запустили', true],
  ]
  for (const [status, mess, text, disconnects] of cases)
    expect(relayFailure(status, mess), String(status)).toMatchObject({
      message: expect.stringMatching(text),
      disconnects,
    })
})

test('only a refusal says that the registry has done nothing', () => {
  // The statuses are tried without a message, which matters for 500.
  const unanswered = [0, 200, 204, 400, 401, 404, 500, 504].filter(
    (status) => relayFailure(status).isUnanswered,
  )
  expect(unanswered).toEqual([0, 200, 204, 500, 504])
  // A message with 500 proves that there was a reply; with 504 it proves nothing about the
  // registry.
  expect(relayFailure(500, 'Реестр занят').isUnanswered).toBe(false)
  expect(relayFailure(504, 'Реестр не ответил').isUnanswered).toBe(true)
})
