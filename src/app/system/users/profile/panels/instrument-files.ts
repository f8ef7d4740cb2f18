import { html, nothing } from 'lit-html'
import { inventoryNumber } from '#app/laboratory/instruments/public.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { parsed } from '#lib/server/request.ts'
import { isAdministrator } from '#lib/session/session.ts'
import type { Instrument } from './instruments.ts'

interface InstrumentFile {
  name: string
  file: string
  share?: number | boolean
}

function downloadsOf({ id, files, vfile, vid }: Instrument) {
  const listed = parsed(files ?? '')
  const entries: InstrumentFile[] = Array.isArray(listed) ? listed.filter((entry) => entry?.file) : []
  const shared = entries
    .filter(({ share }) => Number(share) >= 1)
    .map(({ name, file }) => ({ name, file, path: withQuery('laboratory/measuring/download', { id, file }) }))
  if (!vfile || !vid) return shared
  return [
    ...shared,
    { name: 'Поверка', file: vfile, path: withQuery('laboratory/measuring/verif/download', { id: vid }) },
  ]
}

/** Offers the files of an instrument. */
export function showFiles(instrument: Instrument) {
  const buttons = downloadsOf(instrument).map(({ name, file, path }) => {
    const save = ({ currentTarget }: Event) =>
      download(path, { name: `${name}.${file.split('.').at(-1)}`, button: currentTarget as Element })
    return html`<button type="button" class="btn btn-secondary" @click=${save}>
      <i class="d-status fas fa-download" aria-hidden="true"></i> ${name}
    </button>`
  })
  return openFor(
    {
      area: 'dashboard',
      id: 'FormMeasFileList',
      title: 'Файлы к прибору',
      submit: false,
      view: () => html`<p>${inventoryNumber(instrument.invn)} ${instrument.title}</p>
        <div class="d-grid gap-2">${buttons.length ? buttons : html`<h4 class="content-state">Файлы пока отсутствуют</h4>`}</div>`,
      buttons: () =>
        html`${isAdministrator() ? html`<a class="me-auto" href="#/laboratory/measuring/${instrument.id}">Карточка СИ</a>` : nothing}`,
    },
    0,
  )
}
