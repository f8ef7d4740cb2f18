/*
 * Exports editManufacturer through lazy, with the form behind a dynamic import.
 */
import { lazy } from '#lib/lazy.ts'

export const { editManufacturer } = lazy(() => import('./form.ts'), 'editManufacturer')
