/*
 * Turns data attributes in the page's markup into options and first files for attachment lists.
 * Each matching element gets a list, which is then filled by show().
 */
import { getValue } from '../../registry.ts'
import type { Fields } from '../../server/fields.ts'
import { fromJson } from '../../text/json.ts'
import { AttachmentList } from './attachment-list.ts'
import type { AttachmentOptions, StoredFile } from './files.ts'

function optionsOf({ dataset }: HTMLElement): AttachmentOptions {
  const named = () => getValue(dataset.vars ?? '')
  const button = dataset.btn ? document.querySelector<HTMLElement>(dataset.btn) : undefined
  // For notpre and notitle only presence counts, so an empty attribute switches them on.
  return {
    download: dataset.filesdownload,
    remove: dataset.remove,
    url: dataset.url,
    isDirect: dataset.notpre !== undefined,
    // Both sources are read anew on each call, and keys from data win over those from vars.
    fields: () => ({ ...(named() as Fields | undefined), ...fromJson<Fields>(dataset.data) }),
    title: dataset.notitle === undefined ? dataset.title : false,
    autosave: dataset.autosave,
    button: button ?? undefined,
  }
}

/** Builds the attachment lists that markup has marked, each once. */
export function filePreload({ canEdit = true }: { canEdit?: boolean } = {}): void {
  // The list's constructor adds dzLoaded, so a repeated call passes over finished elements.
  for (const element of document.querySelectorAll<HTMLElement>('.dZonePreloadFiles:not(.dzLoaded)')) {
    const list = new AttachmentList(element, { ...optionsOf(element), canEdit })
    list.show(fromJson<StoredFile[]>(element.dataset.files) ?? [], element.dataset.fid ?? '')
  }
}
