/*
 * Shows the scans of the protocol and of its act. Each has either a box, to download or remove
 * what is there, or a zone to upload it. The record's `scan_…` field decides which: an upload
 * writes the file's name into it and a removal writes null, so the panel changes over when it is
 * next drawn.
 */
import { html } from 'lit-html'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { dropArea } from '#lib/form/attachments/drop-zone.ts'
import { embed } from '#lib/page/embed.ts'
import { iconButton, panel } from '#lib/page/panel.ts'
import { ajaxError } from '#lib/server/failure.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post, RequestFailure } from '#lib/server/request.ts'
import { contextMenu } from '#lib/widgets/popup-menu.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'

const documents = 'image/*,application/pdf,.psd'

/**
 * `tp` also names the record's field: 'prot' stands for `scan_prot` and 'act' for `scan_act`.
 */
const scans = [
  { tp: 'prot', id: 'ProtocolFileScan', of: 'протокола', accepted: `${documents},.zip` },
  { tp: 'act', id: 'ActFileScan', of: 'акта', accepted: documents },
] as const

type Scan = (typeof scans)[number]

/**
 * A name needs at least three characters. The 'signed' that signatures.ts writes passes; null, an
 * empty text or 'ab' doesn't.
 */
const isPresent = (name: unknown) => typeof name === 'string' && name.length > 2

export const scansPanel = (protocol: OpenProtocol) =>
  panel(
    { title: 'Сканы', icon: 'fas fa-file-image' },
    html`<div class="scans">
      ${scans.map((scan) => (isPresent(protocol.record[`scan_${scan.tp}`]) ? box(protocol, scan) : zone(protocol, scan)))}
    </div>`,
  )

function box(protocol: OpenProtocol, scan: Scan) {
  const downfile = () => download(withQuery(`${protocols}/scandown`, { id: protocol.id, tp: scan.tp }))
  // The same entries serve the context menu and the buttons, so both offer the same actions.
  const entries = [
    { name: 'Скачать', icon: 'fas fa-download', action: downfile },
    { name: 'Удалить', icon: 'fas fa-trash', action: () => remove(protocol, scan) },
  ]
  return html`<div class="scan" id="${scan.id}D" @contextmenu=${(event: MouseEvent) => contextMenu(event, entries)}>
    <i class="fas fa-circle-check text-success" aria-hidden="true"></i>
    <span>Скан ${scan.of}</span>
    ${entries.map(({ name, icon, action }) => iconButton({ hint: name, icon, action }))}
  </div>`
}

/**
 * A reply without a usable name counts as a failure even though the request itself went through. A
 * scan that arrives after the visit has ended is not written into the record.
 */
const zone = (protocol: OpenProtocol, { tp, id, of, accepted }: Scan) =>
  html`${embed(
    {
      id,
      view: () => html`<div id=${id}></div>`,
      enter: (_visit, element) =>
        dropArea(element.querySelector<HTMLElement>(`#${id}`)!, {
          path: `${protocols}/addscan`,
          text: `Загрузить скан ${of}`,
          accepted,
          fields: () => ({ id: protocol.id, tp }),
          done({ scan }) {
            if (!isPresent(scan)) throw new RequestFailure(200, '')
            if (protocol.visit.alive) protocol.take({ [`scan_${tp}`]: scan })
          },
          failed,
          refused: failed,
        }),
    },
    protocol.visit,
  )}`

/**
 * The server's own words are shown when it has sent a title; everything else gets the general
 * advice.
 */
function failed(failure: unknown): void {
  if (failure instanceof RequestFailure && failure.reply?.title) ajaxError(failure)
  else
    tell(
      'error',
      'Не удалось загрузить протокол!',
      'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл',
    )
}

async function remove(protocol: OpenProtocol, { tp, of }: Scan): Promise<void> {
  const { id, visit } = protocol
  const title = `Вы действительно хотите удалить скан ${of}?`
  if (!(await visit.keep(confirmed({ title, yes: 'Да, Удалить', danger: true, no: 'Отмена' })))) return
  // Removal names the record's field, such as 'scan_prot', while download and upload send the bare
  // 'prot'.
  await post(`${protocols}/removefile`, { id, tp: `scan_${tp}` }, { visit })
  protocol.take({ [`scan_${tp}`]: null })
}
