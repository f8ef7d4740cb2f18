import { tell } from '../../dialog/question.ts'
import { ajaxError } from '../../server/failure.ts'
import { isWithoutAnswer, whatHappened } from '../../server/failure-words.ts'
import { isSessionEnd, RequestFailure } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'

const tryAgain = 'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл'

export const tellNotUploaded = (reason = tryAgain) => tell('error', 'Не удалось загрузить этот файл!', reason)

/** The user hears of it when he is back: by then nothing else on his page may tell. */
export const tellBrokenOff = ({ name }: File) =>
  tellNotUploaded(`${name}: сеанс прервался. Загрузите файл ещё раз`)

/**
 * Tells of a failed upload, in the server's words where it has any. After a lost answer the user is told to look first,
 * unless the file was only to wait for its form.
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

/** The file is to blame only when the server has seen it. */
export const tellBroken = (failure?: unknown) =>
  tell(
    'error',
    'Что-то сломалось!',
    failure instanceof RequestFailure && isWithoutAnswer(failure)
      ? whatHappened(failure)
      : 'Возможно не корректный файл',
  )

/** Tells what the server answered to a file that it was to work on, also when that is no proper refusal. */
export function tellUploadReply(failure?: unknown): void {
  const { reply, status, text }: Partial<RequestFailure> = failure instanceof RequestFailure ? failure : {}
  if (reply?.error) tell('error', reply.title ?? 'Ошибка', sanitised(reply.mess))
  else if (reply || status === 200) tell('error', 'Ошибка на сервере!', text)
  else tellBroken(failure)
}
