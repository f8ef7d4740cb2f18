import { askAndSend, type SendingQuestion } from '#lib/form/ask.ts'
import { tellOutdated } from '#lib/outdated.ts'
import { isInDoubt } from '#lib/server/failure-words.ts'
import type { Fields } from '#lib/server/fields.ts'
import { isSessionEnd, ofChange, post, RequestFailure } from '#lib/server/request.ts'
import { plainText } from '#lib/text/sanitised.ts'
import type { Visit } from '#lib/visit.ts'
import { protocols } from '../record.ts'

const unreadable = 'Ошибка: не корректный ответ от сервера'

/** A question that sends its answer before it closes. Its caller goes on only while the page is open. */
export const prompt = <T>(visit: Visit, question: SendingQuestion<T>) => visit.keep(askAndSend(question))

/** Sends a prompt's answer as JSON; what it throws is the text that the prompt shows. */
export async function ftch<T extends object>(action: string, fields: Fields): Promise<T> {
  const reply = await post<T>(`${protocols}/${action}`, fields, { as: 'json' }).catch((failure) => {
    if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
    if (isInDoubt(ofChange(failure))) tellOutdated()
    const lines = [failure.reply?.title, failure.reply?.mess].flatMap((line) => (line ? plainText(line) : []))
    throw new Error(lines.join('\n') || unreadable)
  })
  if (!reply) throw new Error(unreadable)
  return reply
}
