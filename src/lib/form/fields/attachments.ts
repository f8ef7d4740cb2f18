import { html } from 'lit-html'
import { AttachmentList } from '../attachments/attachment-list.ts'
import type { AttachmentOptions, StoredFile } from '../attachments/files.ts'
import type { FormContext, Part } from './part.ts'

export interface AttachmentsOptions extends AttachmentOptions {
  only?: Part['only']
  /** The record's field that lists its files. */
  name?: string
}

/** The files of a record: those it has, and new ones that go with the form. */
export const attachments = ({ only, name = 'ufiles', ...options }: AttachmentsOptions = {}): Part => ({
  only,
  draw: () =>
    html`<div class="col-12 dZonePreloadFiles dzLoaded" data-part=${name}><div class="dZoneData"></div></div>`,
  start(form, context: FormContext) {
    const element = form.element.querySelector<HTMLElement>(`[data-part="${name}"]`)!
    const list = new AttachmentList(element, { download: context.files, ...options })
    form.visit.onEnd(() => list.end())
    form.visit.on(form.element, 'filled', ({ detail }) => {
      const { id = '', [name]: files } = detail as { id?: number; [name: string]: unknown }
      if (!Array.isArray(files)) return
      list.added = []
      list.show(files as StoredFile[], context.recordId || id)
    })
  },
})
