import { type Fields, multipart } from '../fields.ts'
import { parsed, type Reply } from '../request.ts'
import { type Transfer, transfer } from './transfer.ts'

export interface Upload extends Pick<Transfer, 'onSent' | 'signal'> {
  /** Sent along with the file. */
  fields?: Fields
}

/** Sends one file and gives the server's reply; nothing when that cannot be read. */
export async function uploadFile(
  path: string,
  file: File,
  { fields = {}, ...rest }: Upload = {},
): Promise<Reply | undefined> {
  const { data } = await transfer(path, { body: multipart({ ...fields, file }), ...rest })
  return parsed(await data.text())
}

/** Runs pieces of work side by side, no more than so many at once. */
export function sideBySide(most: number) {
  const queue: (() => void)[] = []
  let running = 0
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (running === most) await new Promise<void>((go) => queue.push(go))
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

const extension = (name: string) => /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? ''

/** Whether a file is of a kind that a list such as `image/*,application/pdf,.zip` accepts. */
export const isAccepted = ({ name, type }: Pick<File, 'name' | 'type'>, accepted: string): boolean =>
  accepted.split(',').some((kind) => {
    const wanted = kind.trim().toLowerCase()
    if (wanted.startsWith('.')) return extension(name) === wanted
    return wanted.endsWith('/*') ? type.startsWith(wanted.slice(0, -1)) : type === wanted
  })
