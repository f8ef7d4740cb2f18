/*
 * Has the server build an archive of scans, then fetches it with the token from the first reply. A
 * single id is sent as it is; of a list, only the selected rows flagged as having such a scan.
 */
import { tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/list/face.ts'
import { requireToken } from '#lib/server/files/download.ts'
import { longWork, post } from '#lib/server/request.ts'
import { deliver, underNotice } from '../printing/delivery.ts'
import { protocols } from '../record.ts'

/**
 * The key is sent as `tp`; `flag` names the row's field that tells whether the scan exists.
 */
const kinds = {
  a: { flag: 'has_act', name: 'Сканы актов.zip' },
  p: { flag: 'has_prot', name: 'Сканы протоколов.zip' },
}

const path = `${protocols}/scandowngrp`

/** Downloads the scans of acts or of protocols as one archive: those of one protocol, or of a list's selected rows. */
export async function LabProtScanDownloadSetts(
  tp: keyof typeof kinds,
  from: number | Pick<ListFace, 'selected'>,
): Promise<void> {
  const { flag, name } = kinds[tp]
  const list =
    typeof from === 'number' ? [from] : from.selected().flatMap((row) => (hasScan(row[flag]) ? row.id : []))
  if (!list.length) return void tell('error', 'Ошибка', 'Не выбраны протоколы или отсутствуют сканы')
  await underNotice('Идет формирование архива', async (notice) => {
    const getId = requireToken((await post(path, { tp, list }, longWork))?.res)
    await deliver(notice, path, { name, data: { download: true, getId } })
  })
}

/**
 * The string '0' is truthy, so it is ruled out separately.
 */
const hasScan = (flag: unknown) => Boolean(flag) && flag !== '0'
