/*
 * Offers both scan functions without importing their modules up front.
 */
import { lazy } from '#lib/lazy.ts'

export const { LabProtScanDownloadSetts } = lazy(() => import('./archive.ts'), 'LabProtScanDownloadSetts')
export const { importScans } = lazy(() => import('./import.ts'), 'importScans')
