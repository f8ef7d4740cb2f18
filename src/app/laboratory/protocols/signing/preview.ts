import { html, nothing, render } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { outside } from '../../../../lib/config.ts'
import { emptyState, failedState } from '../../../../lib/page/states.ts'
import { transfer } from '../../../../lib/server/files/transfer.ts'
import { connection, post } from '../../../../lib/server/request.ts'
import type { Visit } from '../../../../lib/visit.ts'
import { protocols } from '../record.ts'
import { asPdf } from './signature.ts'

const loading = html`<p id="previewFrameLoading" class="signing-placeholder" role="status">
  <span class="spinner-border spinner-border-sm" aria-hidden="true"></span> Загрузка...
</p>`

/** The place that shows one protocol's document at a time. */
export function preview(dialog: Visit) {
  const element = document.createElement('div')
  element.className = 'signing-preview'
  render(emptyState('Нажмите на протокол в списке, чтобы его просмотреть'), element)
  let shown: Visit | undefined

  async function show(id: string): Promise<void> {
    shown?.end()
    const visit = dialog.inner()
    shown = visit
    const failed = () =>
      render(
        failedState('Не удалось показать документ', () => show(id)),
        element,
      )
    render(loading, element)
    try {
      const reply = await post<{ href?: string }>(`${protocols}/sign/preview`, { id }, { visit })
      const href = webAddress(reply?.href)
      if (href) render(frame(await frameAddress(href, visit), href), element)
      else failed()
    } catch (failure) {
      failed()
      throw failure
    }
  }

  return { element, show }
}

function webAddress(text: string | undefined): string | undefined {
  if (!text || !URL.canParse(text, connection.url)) return undefined
  const { protocol, href } = new URL(text, connection.url)
  return ['http:', 'https:'].includes(protocol) ? href : undefined
}

/** A frame can't send the session's headers, so a document of the API is fetched first. */
async function frameAddress(href: string, visit: Visit): Promise<string> {
  const viewer = outside('documentViewer')
  if (viewer) return viewer + encodeURIComponent(href)
  if (!href.startsWith(connection.apiurl)) return href
  const { data } = await visit.keep(transfer(href.slice(connection.apiurl.length)))
  const address = URL.createObjectURL(await visit.keep(asPdf(data)))
  visit.onEnd(() => URL.revokeObjectURL(address))
  return address
}

/** Asks the browser's PDF view to give the page the whole width. */
const pageOnly = '#navpanes=0&view=FitH'

// A frame of its own for each document: a changed address would be a step in the browser's history.
const frame = (source: string, href: string) =>
  html`${keyed(source, html`<iframe id="previewFrame" title="Протокол" src="${source}${source.includes('#') ? '' : pageOnly}"></iframe>`)}
    <a class="btn btn-secondary btn-sm" href=${source.startsWith('blob:') ? source : href} download=${source.startsWith('blob:') ? 'Protocol.pdf' : nothing} target="_blank" rel="noopener">
      <i class="fas fa-download" aria-hidden="true"></i> Скачать
    </a>`
