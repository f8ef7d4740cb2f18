import { tell } from '../../dialog/question.ts'
import { ajaxError } from '../../server/failure.ts'
import { isWithoutAnswer, whatHappened } from '../../server/failure-words.ts'
import { isSessionEnd, RequestFailure } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'

const tryAgain = 'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл'

export const tellNotUploaded = (reason = tryAgain) => tell('error', 'Не удалось загрузить этот файл!', reason)

/** Waits until the user is back, because nothing else on his page will show the failure then. */
export const tellBrokenOff = ({ name }: File) =>
  tellNotUploaded(`${name}: сеанс прервался. Загрузите файл ещё раз`)

/**
 * Reports a failed upload, in the server's words if it gave any. If the answer was lost the user should look first,
 * unless the file only waits for its form.
 */
export function tellUploadFailure(failure: unknown, file: File, waitsForForm = false): void {
  if (!(failure instanceof RequestFailure)) throw failure
  const isUnknown = isWithoutAnswer(failure) && !waitsForForm
  if (isSessionEnd(failure)) {
    ajaxError(failure)
    tellBrokenOff(file)
  } else if (failure.reply?.title || failure.reply?.mess || isUnknown) ajaxError(failure)
  else tellNotUploaded()
}

/** The file is only to blame if the server has seen it. */
export const tellBroken = (failure?: unknown) =>
  tell(
    'error',
    'Что-то сломалось!',
    failure instanceof RequestFailure && isWithoutAnswer(failure)
      ? whatHappened(failure)
      : 'Возможно не корректный файл',
  )

/** Reports the answer to a file that the server could not work with, also when it is no proper refusal. */
export function tellUploadReply(failure?: unknown): void {
  const { reply, status, text }: Partial<RequestFailure> = failure instanceof RequestFailure ? failure : {}
  if (reply?.error) tell('error', reply.title ?? 'Ошибка', sanitised(reply.mess))
  else if (reply || status === 200) tell('error', 'Ошибка на сервере!', text)
  else tellBroken(failure)
}
