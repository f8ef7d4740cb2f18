/*
 * Draws the contract's documents: its scan, the files attached to it and its own form of act. The
 * scan has separate buttons and a drop area, while the attached files go through the shared file
 * list with the options of `directFiles`. Adding or removing the scan reloads the card, and the
 * new value of `scan` then decides what is drawn.
 */
import { html } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import { dropArea } from '#lib/form/attachments/drop-zone.ts'
import type { AttachmentOptions } from '#lib/form/attachments/files.ts'
import { wordTemplate } from '#lib/form/attachments/word-template.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { recordFiles } from '#lib/record/files.ts'
import type { Card } from '#lib/record/record-page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post } from '#lib/server/request.ts'
import { covers } from '#lib/session/session.ts'
import { type Contract, contractsPath } from '../contract.ts'

const scanPath = `${contractsPath}/scan`
const actFormPath = `${contractsPath}/actForm`

/** Files that are added, renamed and removed at once, without a form. */
export const directFiles = (path: string, id: number, title: string): AttachmentOptions => ({
  title,
  isDirect: true,
  isReadOnly: !covers(`${path}/edit`),
  url: `${path}/addFile`,
  fields: () => ({ id }),
  download: `${path}/download`,
  remove: `${path}/removeFile`,
  autosave: `${path}/editFile`,
})

/**
 * Rights act differently on the parts. Without the right to edit, the attached files stay visible
 * but read-only, whereas the act form is left out altogether without the right to `actFormPath`.
 */
export const filesPanel = (contract: Contract, card: Card<Contract>) =>
  panel(
    { title: 'Документы', icon: 'fas fa-paperclip' },
    html`<div class="contract-files">
      ${contract.scan === null || contract.scan === undefined ? '' : scanButtons(contract, card)}
      ${card.embed(scanUpload(contract, card))}
      ${recordFiles(card, directFiles(contractsPath, contract.id, 'Файлы договора'))}
      ${covers(actFormPath) ? card.embed(actForm(contract)) : ''}
    </div>`,
  )

/**
 * The download handler passes `currentTarget`, which is the button even when the click lands on
 * the icon inside it; `target` would then be the icon.
 */
const scanButtons = ({ id, cnum }: Contract, card: Card<Contract>) =>
  html`<div class="d-flex flex-wrap gap-2">
    <button
      type="button"
      id="DownloadScanContract"
      class="btn btn-secondary"
      @click=${(event: Event) => download(withQuery(`${scanPath}/download`, { id }), { name: `Договор ${cnum}`, button: event.currentTarget as Element })}
    ><i class="d-status fas fa-download" aria-hidden="true"></i> Скачать скан</button>
    <button type="button" id="RemoveScanContract" class="btn btn-secondary" gac="${scanPath}/remove" @click=${() => removeScan(id, card)}>
      <i class="fas fa-trash" aria-hidden="true"></i> Удалить скан
    </button>
  </div>`

const scanUpload = ({ id, scan }: Contract, card: Card<Contract>): Embeddable => ({
  // Starts again when the scan is added or removed, so that it never shows a file that is gone.
  id: `AddScanContract-${Boolean(scan)}`,
  // Only an empty host is drawn here. `dropArea` needs a real element, so `enter` looks the host
  // up by this id and fills it; the two ids must stay equal.
  view: () => html`<div id="AddScanContract"></div>`,
  enter: (_visit, element) =>
    dropArea(element.querySelector<HTMLElement>('#AddScanContract')!, {
      path: `${scanPath}/upload`,
      fields: () => ({ id }),
      accepted: 'image/*,application/pdf,.zip,.rar,.doc,.docx',
      text: `${scan ? 'Заменить' : 'Загрузить'} скан договора: переместите файл сюда или нажмите`,
      done: () => void card.reload(),
    }),
})

/**
 * Runs strictly in order: question, removal, reload. A refusal ends it before anything is sent,
 * and if the removal rejects, the reload is not reached, so the card keeps showing the scan.
 */
async function removeScan(id: number, card: Card<Contract>): Promise<void> {
  if (
    !(await confirmed({
      icon: 'question',
      title: 'Удалить скан договора?',
      yes: 'Да, удалить',
      danger: true,
      no: 'Отмена',
    }))
  )
    return
  await post(`${scanPath}/remove`, { id })
  await card.reload()
}

/**
 * One path serves both uses, told apart by `tp`: 'd' goes with the download and 'u' with the
 * fields handed to `wordTemplate`.
 */
const actForm = ({ id }: Contract) =>
  wordTemplate({
    id: 'actForm',
    label: 'Форма акта',
    tip: 'Своя форма акта для этого договора',
    path: actFormPath,
    fields: { id, tp: 'u' },
    download: () => download(withQuery(actFormPath, { tp: 'd', id })),
  })
