import { tell } from '../../dialog/question.ts'
import { ajaxError } from '../../server/failure.ts'
import { RequestFailure } from '../../server/request.ts'

const tryAgain = 'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл'

export const tellNotUploaded = (reason = tryAgain) => tell('error', 'Не удалось загрузить этот файл!', reason)

export const isSessionEnd = (failure: unknown): failure is RequestFailure =>
  failure instanceof RequestFailure && [401, 419].includes(failure.status)

/** Tells of a failed upload, in the server's words where it has any. */
export function tellUploadFailure(failure: unknown): void {
  const hasWords = failure instanceof RequestFailure && Boolean(failure.reply?.title || failure.reply?.mess)
  if (hasWords || isSessionEnd(failure)) ajaxError(failure)
  else tellNotUploaded()
}
