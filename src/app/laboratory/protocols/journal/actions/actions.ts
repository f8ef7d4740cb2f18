/*
 * Defines the actions that the journal offers on its protocols: printing, signing, scans,
 * downloads and opening in windows. Those made with rowsAction state which rows they take and what
 * to say when none is left, while the plain ones get the list and read its selection themselves.
 * The work itself is done in other modules, and signing shares one follow-up that clears the
 * selection and reloads the list.
 */
import { tell } from '#lib/dialog/question.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import type { ListFace, ListItem } from '#lib/grid/screen.ts'
import { lazy } from '#lib/lazy.ts'
import { Status } from '../../../codes.ts'
import { importScans, LabProtScanDownloadSetts } from '../../scans/public.ts'
import { isSignable, sign, signProt } from '../../signing/signable.ts'
import { type JournalRow, protocolPage } from '../row.ts'

type Action = ListItem<JournalRow>

/**
 * The import stands inside a function, so the module is not loaded before lazy calls it.
 */
const { openPrinting } = lazy(() => import('../../printing/dialog.ts'), 'openPrinting')
const downloads = lazy(() => import('./downloads.ts'), 'groupedReport', 'actEntries', 'technicalRecords')

export const print = rowsAction<JournalRow>({
  name: 'Печать',
  icon: 'fas fa-print',
  takes: ({ status }) => Number(status) !== Status.new,
  none: 'Не выбраны протоколы',
  // The dialog gets all the rows taken, and apart from them those with an mname as the printable
  // ones.
  open: (rows) => openPrinting(rows, { printable: rows.filter(({ mname }) => mname) }),
})

const afterSigning = (list: ListFace<JournalRow>) => () => {
  list.deselect()
  list.reload()
}

const signing = { name: 'Подписать ЭЦП', icon: 'fas fa-signature' }

export const openList = rowsAction<JournalRow>({
  ...signing,
  takes: isSignable,
  none: 'Не выбраны утвержденные протоколы',
  open: (rows, list) => sign(rows, afterSigning(list)),
})

/** For rows that the user has not ticked himself: they don't stay ticked when the dialog is closed. */
export const signAll = (list: ListFace<JournalRow>) =>
  sign(list.selected().filter(isSignable), afterSigning(list), () => list.deselect())

/**
 * Bound to the given row, whatever is ticked; the list serves only for the follow-up.
 */
export const signProtFL = (row: JournalRow): Action => ({
  ...signing,
  action: (list) => signProt(row, afterSigning(list)),
})

export const scans = (kind: 'a' | 'p', name: string): Action => ({
  name,
  icon: 'fas fa-file-zipper',
  action: (list) => LabProtScanDownloadSetts(kind, list),
})

export const scanPackage: Action = {
  name: 'Загрузить пакет сканов',
  icon: 'fas fa-file-import',
  action: (list) => importScans(list.reload),
}

export const notes = (name: string): Action => ({
  name,
  icon: 'fas fa-note-sticky',
  action: (list) => downloads.actEntries(list.selected()),
})

export const report: Action = {
  name: 'Сформировать отчет',
  icon: 'fas fa-table-list',
  action: (list) => downloads.groupedReport(list.selected()),
}

export const drafts = rowsAction<JournalRow>({
  name: 'Скачать тех.запись',
  icon: 'fas fa-clipboard-list',
  none: {
    title: 'Не выбраны протоколы',
    text: 'Выберите протоколы, по которым хотите получить технические записи',
  },
  open: (rows) => downloads.technicalRecords(rows),
})

const maxWindows = 40

export const openInWindows = rowsAction<JournalRow>({
  name: 'Открыть в новом окне',
  icon: 'fas fa-arrow-up-right-from-square',
  open(rows) {
    // Beyond the limit nothing is opened, not even the first 40: 41 rows give only the message.
    // Its text holds the number too, so both have to change together.
    if (rows.length > maxWindows) tell('error', 'Ошибка!', 'Открыть можно до 40 протоколов одновременно')
    else for (const row of rows) window.open(protocolPage(row), '_blank')
  },
})
