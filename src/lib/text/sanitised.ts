import DOMPurify, { type Config } from 'dompurify'

const allowedLinks =
  /^(?:(?:https?|mailto|tel|whatsapp|onlinechat|ftp|blob|chrome-extension):|[#/]|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

function purified(markup: unknown, rules: Config): DocumentFragment {
  const content =
    DOMPurify.sanitize(String(markup ?? ''), {
      ...rules,
      ALLOWED_URI_REGEXP: allowedLinks,
      RETURN_DOM_FRAGMENT: true,
    }) ?? document.createDocumentFragment()
  // A page that is opened by name could put another one in the client's place.
  for (const link of content.querySelectorAll('a[href]'))
    if (!isLocal(link.getAttribute('href') ?? '')) link.setAttribute('rel', 'noopener noreferrer')
  return content
}

const words = (text: string) => text.split(/\s+/)

const formatting = {
  ALLOWED_TAGS:
    words(`a abbr b big blockquote br caption center cite code col colgroup dd del details div dl dt em
    figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins kbd li mark ol p pre q s small span strike strong sub summary
    sup table tbody td tfoot th thead time tr tt u ul`),
  ALLOWED_ATTR:
    words(`align alt bgcolor border cellpadding cellspacing class color colspan dir face height href id
    lang open reversed rowspan scope size span src start style target title type valign width`),
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
}

const formattingStyles =
  /^(?:(?:font|text|padding|margin|white-space|border(?!-image))(?:-.+)?|(?:min-|max-)?(?:width|height)|(?:background-)?color|line-height|letter-spacing|vertical-align|list-style-type|table-layout|float|clear|display)$/

/** Classes that the client acts on wherever they stand. */
const markClasses = new Set(
  words(`FDownload like addNewComment copyTo sethide linkInModal nav-tabs noty_close NightMode toggle_fullscreen
    toggle-reload-korvim builder-toggle sys-settings-toggle korvim-fgis-sync portlets sortable md-panel-controls`),
)

/** Classes of uploads, badges and grids, and those that place an element outside its box. */
const reservedClasses = /^(?:dz-|dZone|badge_|ag-|position-|fixed-|sticky-|modal|offcanvas|(?:min-)?v[wh]-)/

/** An answer to a complaint is stored with these marks. Any other id could stand in for one of the client's. */
const keptIds = ['answerList', 'answerOne', 'onControlData']

export interface MarkupOptions {
  /** Keeps pictures from other hosts, as news, tasks and help pages do. */
  pictures?: boolean
}

function isLocal(address: string): boolean {
  try {
    const { protocol, origin } = new URL(address, location.href)
    return protocol === 'data:' || origin === location.origin
  } catch {
    return false
  }
}

function keepFormatting({ style }: HTMLElement): void {
  for (const property of [...style]) {
    const pullsOut =
      /^(?:margin|text-indent)/.test(property) && style.getPropertyValue(property).includes('-')
    if (pullsOut || !formattingStyles.test(property)) style.removeProperty(property)
  }
}

/** Works in the parser's own document, where no picture loads. */
function cleaned(markup: unknown, { pictures = false }: MarkupOptions): DocumentFragment {
  const content = purified(markup, formatting)
  for (const element of content.querySelectorAll<HTMLElement>('*')) {
    keepFormatting(element)
    for (const name of [...element.classList])
      if (markClasses.has(name) || reservedClasses.test(name)) element.classList.remove(name)
    if (!keptIds.includes(element.id)) element.removeAttribute('id')
  }
  for (const picture of content.querySelectorAll('img'))
    if (!pictures && !isLocal(picture.getAttribute('src') ?? '')) picture.replaceWith(picture.alt)
  return content
}

/**
 * The only way to show markup from outside. Formatting, tables, links and classes stay; it has no form controls,
 * triggers none of the client's marks and stands in a box that it can't leave.
 */
export function sanitised(markup: unknown, options: MarkupOptions = {}): DocumentFragment {
  const content = cleaned(markup, options)
  if (!content.querySelector('*')) return content
  const box = content.ownerDocument.createElement('span')
  box.className = 'outside-markup'
  box.append(...content.childNodes)
  content.append(box)
  return content
}

/** The same rules for markup that goes into an editor, which is its box. */
export const sanitisedSource = (markup: unknown): string => editedSource(markup, () => {})

/** Cleans such markup, lets `edit` read or change its elements, and gives it back. */
export function editedSource(markup: unknown, edit: (holder: HTMLElement) => unknown): string {
  const content = cleaned(markup, { pictures: true })
  const holder = content.ownerDocument.createElement('div')
  holder.append(content)
  edit(holder)
  return holder.innerHTML
}

/** Markup that the client or a deployment's script has written: buttons and marks work, scripts don't. */
export const ownMarkup = (markup: unknown): DocumentFragment =>
  purified(markup, {
    ADD_ATTR: ['target', 'copyTo', 'gac'],
    FORBID_TAGS: ['style', 'form', 'iframe', 'object', 'embed'],
  })

/** The text of a piece of markup, for places that show no formatting. */
export const plainText = (markup: unknown): string => cleaned(markup, { pictures: true }).textContent
