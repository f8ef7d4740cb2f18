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
  // A page that opens in a named window could replace the client's.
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

/** Classes to which the client reacts anywhere in the page. */
const markClasses = new Set(
  words(`FDownload like addNewComment copyTo sethide linkInModal nav-tabs noty_close NightMode toggle_fullscreen
    toggle-reload-korvim builder-toggle sys-settings-toggle korvim-fgis-sync portlets sortable md-panel-controls`),
)

/** Classes of uploads, badges and grids, and those that would place an element outside its box. */
const reservedClasses = /^(?:dz-|dZone|badge_|ag-|position-|fixed-|sticky-|modal|offcanvas|(?:min-)?v[wh]-)/

/** The marks in answers to complaints. Any other id could be one of the client's own. */
const keptIds = ['answerList', 'answerOne', 'onControlData']

export interface MarkupOptions {
  /** Allows pictures from other hosts, as in news, tasks and help pages. */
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

/** Works in the parser's own document, in which no pictures are loaded. */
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
 * Every piece of markup from outside must pass this function. Formatting, tables, links and classes stay. Form
 * controls and the client's own marks are removed, and nothing is visible outside its box.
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

/** The same rules for markup in an editor, which serves as the box. */
export const sanitisedSource = (markup: unknown): string => editedSource(markup, () => {})

/** Sanitises markup, lets `edit` read or change its elements, and returns it. */
export function editedSource(markup: unknown, edit: (holder: HTMLElement) => unknown): string {
  const content = cleaned(markup, { pictures: true })
  const holder = content.ownerDocument.createElement('div')
  holder.append(content)
  edit(holder)
  return holder.innerHTML
}

/** Markup written by the client or a deployment's script. Buttons and marks work; scripts don't run. */
export const ownMarkup = (markup: unknown): DocumentFragment =>
  purified(markup, {
    ADD_ATTR: ['target', 'copyTo', 'gac'],
    FORBID_TAGS: ['style', 'form', 'iframe', 'object', 'embed'],
  })

/** The plain text of markup. */
export const plainText = (markup: unknown): string => cleaned(markup, { pictures: true }).textContent
