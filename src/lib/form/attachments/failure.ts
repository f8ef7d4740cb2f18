import { tell } from '../../dialog/question.ts'
import { ajaxError } from '../../server/failure.ts'
import { isSessionEnd, RequestFailure } from '../../server/request.ts'

const tryAgain = 'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл'

export const tellNotUploaded = (reason = tryAgain) => tell('error', 'Не удалось загрузить этот файл!', reason)

/** Tells of a failed upload, in the server's words where it has any. */
export function tellUploadFailure(failure: unknown): void {
  if (!(failure instanceof RequestFailure)) throw failure
  if (failure.reply?.title || failure.reply?.mess || isSessionEnd(failure)) ajaxError(failure)
  else tellNotUploaded()
}
