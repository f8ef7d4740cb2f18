/*
 * Draws an empty place for a record's files and, once it is rendered, puts an attachment list
 * there that ends with the form's visit. Each `filled` event that brings stored files hands them
 * to the list.
 */
import { html } from 'lit-html'
import { AttachmentList } from '../attachments/attachment-list.ts'
import type { AttachmentOptions, StoredFile } from '../attachments/files.ts'
import type { FormContext, Part } from './part.ts'

export interface AttachmentsOptions extends AttachmentOptions {
  only?: Part['only']
}

/** The files of a record: those it has, and new ones that go with the form. */
export const attachments = ({ only, ...options }: AttachmentsOptions = {}): Part => ({
  only,
  draw: () =>
    html`<div class="col-12 dZonePreloadFiles dzLoaded" data-part="ufiles"><div class="dZoneData"></div></div>`,
  start(form, context: FormContext) {
    const element = form.element.querySelector<HTMLElement>('[data-part=ufiles]')!
    const list = new AttachmentList(element, { download: context.files, ...options })
    form.visit.onEnd(() => list.end())
    form.visit.on(form.element, 'filled', ({ detail }) => {
      const { id = '', ufiles } = detail as { id?: number; ufiles?: StoredFile[] }
      // A fill without a `ufiles` array leaves the list as it is, with the files the user has
      // added.
      if (!Array.isArray(ufiles)) return
      list.added = []
      list.show(ufiles, context.recordId || id)
    })
  },
})
