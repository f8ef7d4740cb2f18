/*
 * Checks titles and words of failures row by row. Each body goes through the real `parsed`, so the
 * rows also fix how JSON, plain text and error pages are told apart.
 */
import { expect, test } from '@playwright/test'
import { failureTitle, serverMessage, whatHappened } from './failure-words.ts'
import { parsed } from './request.ts'

test('every failure has a title and words: those of the server, or a sentence of ours', () => {
  const cases: [status: number, body: string, title: string, words: RegExp, isChange?: boolean][] = [
    [500, 'сбой <b>базы</b>', '500 Ошибка на сервере!', /^сбой <b>базы<\/b>$/],
    [500, '{"title":"Сбой","mess":"нет диска"}', 'Сбой', /^нет диска$/],
    [500, '{}', 'Ошибка', /произошёл сбой/],
    [500, 'null', '500 Ошибка на сервере!', /произошёл сбой/],
    [403, '{}', 'Ошибка', /нет прав/],
    [400, '{"title":"Нельзя","mess":" "}', 'Нельзя', /отклонил/],
    [502, '<html>\r\n<head><title>502</title></head></html>', 'Ошибка на сервере!', /недоступен/],
    [200, '<!DOCTYPE html><p>Войдите в сеть', 'Ошибка на сервере!', /непонятный ответ/],
    [0, '', 'Ошибка на сервере!', /Нет связи.*повторите/],
    [0, '', 'Ошибка на сервере!', /Возможно, изменения уже записаны/, true],
    [504, 'upstream timed out', 'Ошибка на сервере!', /Возможно, изменения уже записаны/, true],
    [502, '<html><title>502</title></html>', 'Ошибка на сервере!', /Возможно, изменения уже записаны/, true],
    [503, '{"title":"Занят"}', 'Занят', /Возможно, изменения уже записаны/, true],
    [503, '{"mess":"Идёт обновление"}', 'Ошибка', /^Идёт обновление$/, true],
    [200, '', 'Ошибка на сервере!', /не подтвердил.*проверьте/, true],
    [403, '{}', 'Ошибка', /нет прав/, true],
    [200, '{"error":"Лифт списан"}', 'Ошибка', /^Лифт списан$/],
    [200, '{"error":"1"}', 'Ошибка', /отклонил/],
  ]
  for (const [status, text, title, words, isChange] of cases) {
    const failure = { status, text, reply: parsed(text), isChange }
    expect(failureTitle(failure), text).toBe(title)
    // An empty server message falls through to the general sentence.
    expect(serverMessage(failure) || whatHappened(failure), text).toMatch(words)
  }
})
