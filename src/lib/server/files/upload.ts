import { extensionOf } from '../../text/file-names.ts'
import { holdWindow } from '../../unsaved.ts'
import { type Fields, multipart } from '../fields.ts'
import { isRefusal, ofChange, parsed, type Reply, RequestFailure } from '../request.ts'
import { type Transfer, transfer } from './transfer.ts'

export interface Upload extends Pick<Transfer, 'onSent' | 'signal'> {
  /** The name of the field that holds the file. */
  name?: string
  /** Sent along with the file. */
  fields?: Fields
}

/**
 * Uploads one file and returns the server's reply. Throws for a refusal or an unreadable reply. Closing the window
 * asks meanwhile.
 */
export async function uploadFile<T = Reply>(
  path: string,
  file: File,
  { name = 'file', fields = {}, ...rest }: Upload = {},
): Promise<T> {
  const sending = transfer(path, { body: multipart({ ...fields, [name]: file }), ...rest })
  holdWindow(sending)
  const { data } = await sending.catch((failure) => Promise.reject(ofChange(failure)))
  const text = await data.text()
  const reply = parsed(text)
  if (!reply || isRefusal(reply)) throw ofChange(new RequestFailure(200, text, reply ?? undefined))
  return reply as T
}

/** Limits how many tasks run at once. */
export function sideBySide(limit: number) {
  const queue: (() => void)[] = []
  let running = 0
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (running === limit) await new Promise<void>((go) => queue.push(go))
    else running++
    try {
      return await work()
    } finally {
      const next = queue.shift()
      if (next) next()
      else running--
    }
  }
}

/** Whether a list of accepted types, such as `image/*,application/pdf,.zip`, includes a file. */
export const isAccepted = ({ name, type }: Pick<File, 'name' | 'type'>, accepted: string): boolean =>
  accepted.split(',').some((kind) => {
    const wanted = kind.trim().toLowerCase()
    if (wanted.startsWith('.')) return extensionOf(name) === wanted
    return wanted.endsWith('/*') ? type.startsWith(wanted.slice(0, -1)) : type === wanted
  })
