import { html } from 'lit-html'
import { AttachmentList } from '../form/attachments/attachment-list.ts'
import type { AttachmentOptions, StoredFile } from '../form/attachments/files.ts'
import type { Block } from '../page/panel.ts'
import type { Card } from './record-page.ts'

interface WithFiles {
  id: number | string
  ufiles?: StoredFile[]
}

/** The attached files of the page's record. */
export const recordFiles = <R extends WithFiles>(card: Card<R>, options: AttachmentOptions): Block =>
  card.embed({
    id: 'files',
    view: () => html`<div class="record-files"></div>`,
    enter(visit, element) {
      const list = new AttachmentList(element.querySelector<HTMLElement>('.record-files')!, options)
      const show = ({ id, ufiles }: R) => list.show(ufiles || [], id)
      if (card.record) show(card.record)
      card.reloaded.on(({ record }) => {
        // Files that were sent to the record at once are in its own list after a reload.
        if (options.isDirect) list.added = list.added.filter(({ state }) => state !== 'taken')
        show(record)
      }, visit)
    },
  })
