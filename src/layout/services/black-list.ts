import { lazy } from '#lib/lazy.ts'
import type { Row } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'

/** The black list has new or changed entries. */
export const numbersBlocked = signal<Row[]>()

export const { blackListNumber } = lazy(() => import('./block-number.ts'), 'blackListNumber')
