import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { protocols, struct } from '../record.ts'

const notPrinted = ['status', 'outId']
const printed = [...Object.keys(struct), 'uni_address', 'modid'].filter((name) => !notPrinted.includes(name))

/**
 * What a protocol says at present, as a text to compare. Its files can't be compared: the server makes the preview
 * and the document to be signed separately.
 */
export async function contentOf(id: string, visit: Visit): Promise<string> {
  const { res } = await post<{ res?: Record<string, unknown> }>(`${protocols}/info`, { id }, { visit })
  return JSON.stringify(printed.map((name) => res?.[name]))
}

export class ChangedSinceViewed extends Error {
  override message = 'Протокол изменен после просмотра. Просмотрите его еще раз'
}
