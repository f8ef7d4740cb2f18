/*
 * Shows one protocol's document in a frame, with a download link below it. `show` asks the server
 * for the document's address, checks it and picks a way to display it; a failure gives a message
 * with a retry. Each document has a visit of its own, which ends when another is shown or the
 * preview is cleared, and its resources go with it.
 */
import { html, nothing, render } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { outside } from '#lib/config.ts'
import { emptyState, failedState } from '#lib/page/states.ts'
import { transfer } from '#lib/server/files/transfer.ts'
import { connection, longWork, post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { protocols } from '../record.ts'
import { asPdf } from './signature.ts'

const loading = html`<p id="previewFrameLoading" class="signing-placeholder" role="status">
  <span class="spinner-border spinner-border-sm" aria-hidden="true"></span> Загрузка...
</p>`

const invitation = emptyState('Нажмите на протокол в списке, чтобы его просмотреть')

const notFramed = emptyState('Этот документ нельзя показать здесь. Скачайте его, чтобы просмотреть')

/** The place that shows one protocol's document at a time. */
export function preview(dialog: Visit) {
  const element = document.createElement('div')
  element.className = 'signing-preview'
  // The visit of the document now shown. Ending it before the next one starts releases the blob
  // address made by `fetched`.
  let shown: Visit | undefined

  function clear(): void {
    shown?.end()
    render(invitation, element)
  }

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
      const reply = await post<{ href?: string }>(`${protocols}/sign/preview`, { id }, { visit, ...longWork })
      const href = webAddress(reply?.href)
      if (!href) return void failed()
      await showDocument(href, visit)
    } catch (failure) {
      // Draws the retry here and still passes the failure on to the caller.
      failed()
      throw failure
    }
  }

  async function showDocument(href: string, visit: Visit): Promise<void> {
    const viewer = outside('documentViewer')
    // With a viewer, the address becomes part of the viewer's own and is encoded: "?id=5" turns
    // into "%3Fid%3D5". Without one, a document of the API is fetched into a blob, and other
    // addresses are framed as they are.
    const own = !viewer && href.startsWith(connection.apiurl) ? await fetched(href, visit) : undefined
    const draw = (view: unknown) => render(html`${view}${downloadLink(own ?? href)}`, element)
    // Listens before the frame is drawn, since setting its address may set off the violation. The
    // download link stays when the page's policy forbids the frame.
    visit.on<'securitypolicyviolation'>(document, 'securitypolicyviolation', ({ effectiveDirective }) => {
      if (effectiveDirective === 'frame-src') draw(notFramed)
    })
    draw(frame(viewer ? viewer + encodeURIComponent(href) : pageOnly(own ?? href)))
  }

  clear()
  return { element, show, clear }
}

/**
 * Relative addresses are resolved against the server's. Schemes other than http and https, such as
 * "javascript:", give undefined, which `show` treats as a failure.
 */
function webAddress(text: string | undefined): string | undefined {
  if (!text || !URL.canParse(text, connection.url)) return undefined
  const { protocol, href } = new URL(text, connection.url)
  return ['http:', 'https:'].includes(protocol) ? href : undefined
}

/** A frame can't send the session's headers, so a document of the API is fetched first. */
async function fetched(href: string, visit: Visit): Promise<string> {
  const { data } = await visit.keep(transfer(href.slice(connection.apiurl.length)))
  const address = URL.createObjectURL(await visit.keep(asPdf(data)))
  // The frame and the download link both use this address, so it has to last as long as the
  // document is shown.
  visit.onEnd(() => URL.revokeObjectURL(address))
  return address
}

/** Asks the browser's PDF view to give the page the whole width. */
const pageOnly = (address: string) => (address.includes('#') ? address : `${address}#navpanes=0&view=FitH`)

// A frame of its own for each document: a changed address would be a step in the browser's history.
const frame = (source: string) =>
  keyed(source, html`<iframe id="previewFrame" title="Протокол" src=${source}></iframe>`)

/**
 * A blob address carries no file name, so one is given here.
 */
const downloadLink = (address: string) =>
  html`<a class="btn btn-secondary btn-sm" href=${address} download=${address.startsWith('blob:') ? 'Protocol.pdf' : nothing} target="_blank" rel="noopener">
    <i class="fas fa-download" aria-hidden="true"></i> Скачать
  </a>`
