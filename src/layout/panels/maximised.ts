const spared = 2
const belowContent = 100

export interface Heights {
  window: number
  /** The page's main content. */
  page: number
  header: number
  content: number
}

/** Height of a maximised panel's column. */
export function columnHeight({ window, page, header, content }: Heights): number {
  const needed = header + content + belowContent
  if (window - spared > needed) return window - spared
  return Math.max(page, needed)
}

const heightOf = (root: ParentNode, selector: string) =>
  root.querySelector<HTMLElement>(selector)?.offsetHeight ?? 0

/** Sizes the panel that fills the screen, if there is one. */
export function maximizePanel(): void {
  const panel = document.querySelector<HTMLElement>('.panel.maximized')
  if (!panel?.parentElement) return
  const height = columnHeight({
    window: window.innerHeight,
    page: heightOf(document, '.main-content'),
    header: heightOf(panel, '.panel-header'),
    content: heightOf(panel, '.panel-content'),
  })
  panel.parentElement.style.height = `${height}px`
}
