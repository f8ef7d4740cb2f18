/*
 * Decides by status whether a protocol may be signed, and loads the signing dialog only when it is
 * needed.
 */
import { tell } from '#lib/dialog/question.ts'
import { lazy } from '#lib/lazy.ts'
import { Status } from '../../codes.ts'

export interface Signable {
  id: number | string
  status: number | string
  prnum?: string | null
  pdate?: string | null
  address_txt?: string | null
}

const firstWithdrawn = 80

/**
 * The upper bound is excluded: 79 can be signed, 80 can't. A status that isn't a number fails both
 * comparisons.
 */
export const isSignable = ({ status }: Signable) =>
  Number(status) >= Status.approved && Number(status) < firstWithdrawn

export const { sign } = lazy(() => import('./dialog.ts'), 'sign')

export const signProt = (protocol: Signable, afterRun: () => unknown) =>
  isSignable(protocol)
    ? sign([protocol], afterRun)
    : tell('error', 'Протокол не готов', 'Подписать протокол возможно только после согласования')
